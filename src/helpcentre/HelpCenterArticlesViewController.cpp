/*
 * Requests the articles of the section in Model, and turns each into a toggle with a title and a
 * body under the section's name.
 */
#include "helpcentre/HelpCenterArticlesViewController.h"

#include "helpcentre/RequestManager.h"

REGISTER_COMPONENT(ZelCenterTool::HelpCenterArticlesViewController)

namespace ZelCenterTool {

std::shared_ptr<Future<GetArticlesResponse>> HelpCenterArticlesViewController::PerformRequest()
{
    return RequestManager::Instance().GetArticles(Model.Id);
}

void HelpCenterArticlesViewController::ReceivedContent(const GetArticlesResponse& answer)
{
    AddElement<TitleElement>(Model.Name);
    for (const ArticleModel& article : *answer.articles) {
        auto& toggle = AddElement<ArticleToggleElement>(article.title);
        toggle.SetBodyText(article.body);
        // Unfolding a body changes the room that its toggle needs, so the elements are placed
        // again.
        toggle.OnToggle.Add(this, &HelpCenterArticlesViewController::PlaceElements);
    }
}

void HelpCenterArticlesViewController::Hide()
{
    // Folds the bodies before the page is hidden, so that none is still open afterwards.
    for (ArticleToggleElement* toggle : GetObject().GetComponentsInChildren<ArticleToggleElement>())
        toggle->HideBody();
    ApiViewController::Hide();
}

} // namespace ZelCenterTool
