#pragma once

#include "helpcentre/HelpDeskRequests.h"
#include "helpcentre/MemoryPersistence.h"

namespace ZelCenterTool {

// The help desk's answers in the game's language. Each is requested only once.
class RequestManager {
public:
    // The current world's.
    static RequestManager& Instance();

    HelpDeskAnswer<GetCategoriesResponse> GetCategories();
    HelpDeskAnswer<GetSectionsResponse> GetSections(int64_t categoryId);
    HelpDeskAnswer<GetArticlesResponse> GetArticles(int64_t sectionId);

private:
    template <class T, class Download>
    HelpDeskAnswer<T> Get(std::string name, Download download);

    const Object m_self; // listens as long as there is a cache
    MemoryPersistence _memoryPersistence;
};

} // namespace ZelCenterTool
