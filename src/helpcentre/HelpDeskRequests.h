#pragma once

#include "helpcentre/Future.h"
#include "helpcentre/HelpDeskAnswers.h"

namespace ZelCenterTool {

template <class T>
using HelpDeskAnswer = std::shared_ptr<Future<T>>;

// Asks the help desk, in the game's language. What can't be read is an error.
namespace HelpDeskRequests {

HelpDeskAnswer<GetCategoriesResponse> GetCategories();
HelpDeskAnswer<GetSectionsResponse> GetSections(int64_t categoryId);
// Their bodies are ready for a text mesh.
HelpDeskAnswer<GetArticlesResponse> GetArticles(int64_t sectionId);

} // namespace HelpDeskRequests
} // namespace ZelCenterTool
