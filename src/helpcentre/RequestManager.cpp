/*
 * Answers each question from the cache if it can, and otherwise downloads the answer and stores it
 * once it succeeds. The public methods differ only in the name under which they store and in the
 * download that they pass to `GetOrDownload`.
 */
#include "helpcentre/RequestManager.h"

#include "helpcentre/Localisation.h"
#include "platform/objects/WorldValue.h"

namespace ZelCenterTool {

namespace {

const WorldValue<RequestManager> s_instance;

} // namespace

RequestManager& RequestManager::Instance() { return *s_instance; }

HelpDeskAnswer<GetCategoriesResponse> RequestManager::GetCategories()
{
    return GetOrDownload<GetCategoriesResponse>("Categories", &HelpDeskRequests::GetCategories);
}

HelpDeskAnswer<GetSectionsResponse> RequestManager::GetSections(int64_t categoryId)
{
    return GetOrDownload<GetSectionsResponse>("Sections" + std::to_string(categoryId),
                                              [&] { return HelpDeskRequests::GetSections(categoryId); });
}

HelpDeskAnswer<GetArticlesResponse> RequestManager::GetArticles(int64_t sectionId)
{
    return GetOrDownload<GetArticlesResponse>("Articles" + std::to_string(sectionId),
                                              [&] { return HelpDeskRequests::GetArticles(sectionId); });
}

template <class T, class Download>
HelpDeskAnswer<T> RequestManager::GetOrDownload(std::string name, Download download)
{
    // Category 42 with the culture name "en" gives "Sections42en", so each language has its own
    // entry.
    name += Localisation::GetCurrentCultureName();
    if (const T* known = _memoryPersistence.Get<T>(name)) {
        // A known answer comes as a future that is already complete, so callers treat both cases
        // alike.
        const auto answer = std::make_shared<Future<T>>();
        answer->Assign(*known);
        return answer;
    }
    const HelpDeskAnswer<T> answer = download();
    // Failures aren't stored, so the next call downloads again. So does a call made before the
    // first download has finished.
    answer->OnSuccess(&m_callbackOwner,
                      [this, name](const Future<T>& done) { _memoryPersistence.Put(name, done.Value()); });
    return answer;
}

} // namespace ZelCenterTool
