/*
 * Requests the topics of the help desk and shows a button for each, which leads to the sections of
 * that topic. A single topic gets no button, since the player would have nothing to choose.
 */
#include "helpcentre/HelpCenterMainViewController.h"

#include "helpcentre/HelpCenterSectionsViewController.h"
#include "helpcentre/HelpCenterWrapper.h"
#include "helpcentre/Localisation.h"
#include "helpcentre/NavigationController.h"
#include "helpcentre/RequestManager.h"
#include "helpcentre/ZelCenter.h"

REGISTER_COMPONENT(ZelCenterTool::HelpCenterMainViewController)

namespace ZelCenterTool {

std::shared_ptr<Future<GetCategoriesResponse>> HelpCenterMainViewController::PerformRequest()
{
    return RequestManager::Instance().GetCategories();
}

std::string HelpCenterMainViewController::GetTitle() const { return Localisation::GetString("topics"); }

void HelpCenterMainViewController::ReceivedContent(const GetCategoriesResponse& answer)
{
    // With one topic this returns before an element is added; with none, the page shows just its
    // title.
    if (answer.categories->size() == 1) {
        CacheId.reset(); // so that this page, when it is shown again, leads on to the sections again
        const CategoryModel& only = answer.categories->front();
        return ShowSections({only.id, only.name}, /*setAsRootView=*/true);
    }
    AddElement<TitleElement>(GetTitle());
    for (const CategoryModel& category : *answer.categories) {
        auto& button = AddElement<CategoryButtonElement>(category.name);
        button.SetIcon(ZelCenter::HelpCenter()->GetTopicIcon(category.id));
        // The button keeps its own copy of the id and name, because a click can come long after
        // the answer is gone.
        button.OnClick().Add(this,
                             [this, model = HelpCenterViewModel{category.id, category.name}] { ShowSections(model); });
    }
}

void HelpCenterMainViewController::ShowSections(const HelpCenterViewModel& model, bool setAsRootView)
{
    // The page has to be pushed first, as Push returns the view that then becomes the root.
    auto& sections = Navigation().Push<HelpCenterSectionsViewController>(model);
    if (setAsRootView) Navigation().SetRootView(&sections);
}

} // namespace ZelCenterTool
