/*
 * Requests the sections of the topic in Model, and shows a button for each that leads to its
 * articles.
 */
#include "helpcentre/HelpCenterSectionsViewController.h"

#include "helpcentre/HelpCenterArticlesViewController.h"
#include "helpcentre/NavigationController.h"
#include "helpcentre/RequestManager.h"

REGISTER_COMPONENT(ZelCenterTool::HelpCenterSectionsViewController)

namespace ZelCenterTool {

std::shared_ptr<Future<GetSectionsResponse>> HelpCenterSectionsViewController::PerformRequest()
{
    return RequestManager::Instance().GetSections(Model.Id);
}

void HelpCenterSectionsViewController::ReceivedContent(const GetSectionsResponse& answer)
{
    AddElement<TitleElement>(Model.Name);
    for (const SectionModel& section : *answer.sections) {
        auto& button = AddElement<CategoryButtonElement>(section.name);
        button.SetIcon({}); // only topics have icons
        // The model is built while the answer is at hand and stored in the handler. Model.Id of
        // the next page is thus the section's id, not the topic's.
        button.OnClick().Add(this, [model = HelpCenterViewModel{section.id, section.name}] {
            Navigation().Push<HelpCenterArticlesViewController>(model);
        });
    }
}

} // namespace ZelCenterTool
