#pragma once

#include "helpcentre/ApiViewController.h"
#include "helpcentre/HelpDeskAnswers.h"

namespace ZelCenterTool {

// The page with the sections of a topic.
class HelpCenterSectionsViewController : public ApiViewController<GetSectionsResponse> {
protected:
    std::shared_ptr<Future<GetSectionsResponse>> PerformRequest() override;
    void ReceivedContent(const GetSectionsResponse& answer) override;

private:
    PUBLISH(HelpCenterSectionsViewController, ViewController)
};

} // namespace ZelCenterTool
