#pragma once

#include "helpcentre/ApiViewController.h"
#include "helpcentre/HelpDeskAnswers.h"

namespace ZelCenterTool {

// The first page of the help centre, with the topics of the help desk. If there is only one topic, the page of its
// sections replaces this page.
class HelpCenterMainViewController : public ApiViewController<GetCategoriesResponse> {
protected:
    std::shared_ptr<Future<GetCategoriesResponse>> PerformRequest() override;
    void ReceivedContent(const GetCategoriesResponse& answer) override;
    std::string GetTitle() const override;

private:
    void ShowSections(const HelpCenterViewModel& model, bool setAsRootView = false);
    PUBLISH(HelpCenterMainViewController, ViewController)
};

} // namespace ZelCenterTool
