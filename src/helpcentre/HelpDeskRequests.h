#pragma once

#include "helpcentre/Future.h"
#include "helpcentre/HelpDeskAnswers.h"

namespace ZelCenterTool {

template <class T>
using HelpDeskAnswer = std::shared_ptr<Future<T>>;

// Requests to the help desk, in the game's language. A future fails if the answer doesn't come, or can't be read.
namespace HelpDeskRequests {

HelpDeskAnswer<GetCategoriesResponse> GetCategories();
HelpDeskAnswer<GetSectionsResponse> GetSections(int64_t categoryId);
// The articles' bodies are already converted for a text mesh.
HelpDeskAnswer<GetArticlesResponse> GetArticles(int64_t sectionId);

} // namespace HelpDeskRequests
} // namespace ZelCenterTool
