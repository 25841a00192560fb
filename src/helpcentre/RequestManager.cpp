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
    return Get<GetCategoriesResponse>("Categories", &HelpDeskRequests::GetCategories);
}

HelpDeskAnswer<GetSectionsResponse> RequestManager::GetSections(int64_t categoryId)
{
    return Get<GetSectionsResponse>("Sections" + std::to_string(categoryId),
                                    [&] { return HelpDeskRequests::GetSections(categoryId); });
}

HelpDeskAnswer<GetArticlesResponse> RequestManager::GetArticles(int64_t sectionId)
{
    return Get<GetArticlesResponse>("Articles" + std::to_string(sectionId),
                                    [&] { return HelpDeskRequests::GetArticles(sectionId); });
}

template <class T, class Download>
HelpDeskAnswer<T> RequestManager::Get(std::string name, Download download)
{
    name += Localisation::GetCurrentCultureName();
    if (const T* known = _memoryPersistence.Get<T>(name)) {
        const auto answer = std::make_shared<Future<T>>();
        answer->Assign(*known);
        return answer;
    }
    const HelpDeskAnswer<T> answer = download();
    answer->OnSuccess(&m_self, [this, name](const Future<T>& done) { _memoryPersistence.Put(name, done.Value()); });
    return answer;
}

} // namespace ZelCenterTool
