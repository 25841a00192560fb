#pragma once

#include "helpcentre/Future.h"
#include "helpcentre/HelpDeskAnswers.h"

#include <map>
#include <string>

namespace ZelCenterTool {

// Reads the help desk in the game's language. What has come once is kept until the game ends.
class RequestManager {
public:
    template <class T>
    using Answer = std::shared_ptr<Future<T>>;

    // The current world's.
    static RequestManager& Instance();

    Answer<GetCategoriesResponse> GetCategories();
    Answer<GetSectionsResponse> GetSections(int64_t categoryId);
    // Their bodies are ready for a text mesh.
    Answer<GetArticlesResponse> GetArticles(int64_t sectionId);

private:
    template <class T>
    Answer<T> Get(const std::string& path, T (*read)(const std::string& text));

    const Object m_self;                                          // listens as long as there is a cache
    std::map<std::string, std::shared_ptr<const void>> m_answers; // by address
};

} // namespace ZelCenterTool
