#pragma once

#include "helpcentre/HelpDeskRequests.h"
#include "helpcentre/MemoryPersistence.h"

namespace ZelCenterTool {

// Gets the help desk's answers, in the game's language. A successful answer is cached until the game ends.
class RequestManager {
public:
    // Returns the instance of the current world.
    static RequestManager& Instance();

    HelpDeskAnswer<GetCategoriesResponse> GetCategories();
    HelpDeskAnswer<GetSectionsResponse> GetSections(int64_t categoryId);
    HelpDeskAnswer<GetArticlesResponse> GetArticles(int64_t sectionId);

private:
    template <class T, class Download>
    HelpDeskAnswer<T> GetOrDownload(std::string name, Download download);

    const Object m_callbackOwner; // ends the callbacks together with the cache
    MemoryPersistence _memoryPersistence;
};

} // namespace ZelCenterTool
