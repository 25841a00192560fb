#pragma once

#include "helpcentre/ApiViewController.h"
#include "helpcentre/HelpDeskAnswers.h"

namespace ZelCenterTool {

// The topics of the help desk.
class HelpCenterMainViewController : public ApiViewController<GetCategoriesResponse> {
protected:
    std::shared_ptr<Future<GetCategoriesResponse>> PerformRequest() override;
    void ReceivedContent(const GetCategoriesResponse& answer) override;
    std::string GetTitle() const override;

private:
    void ShowSections(const HelpCenterViewModel& model, bool setAsRootView);
    PUBLISH(HelpCenterMainViewController, ViewController)
};

} // namespace ZelCenterTool
