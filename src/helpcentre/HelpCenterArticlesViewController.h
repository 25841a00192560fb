#pragma once

#include "helpcentre/ApiViewController.h"
#include "helpcentre/HelpDeskAnswers.h"

namespace ZelCenterTool {

// The page with the articles of a section.
class HelpCenterArticlesViewController : public ApiViewController<GetArticlesResponse> {
public:
    void Hide() override;

protected:
    std::shared_ptr<Future<GetArticlesResponse>> PerformRequest() override;
    void ReceivedContent(const GetArticlesResponse& answer) override;

private:
    PUBLISH(HelpCenterArticlesViewController, ViewController)
};

} // namespace ZelCenterTool
