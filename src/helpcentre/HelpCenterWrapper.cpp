#include "helpcentre/HelpCenterWrapper.h"

#include "helpcentre/HelpCenterMainViewController.h"
#include "helpcentre/Localisation.h"
#include "helpcentre/NavigationController.h"

REGISTER_COMPONENT(ZelCenterTool::HelpCenterWrapper)

namespace ZelCenterTool {

void HelpCenterWrapper::Open()
{
    AbstractViewWrapper::Open();
    if (const Language language = Localisation::GetCurrentLanguage(); _language != language) {
        _navigation->ClearViewCache();
        _language = language;
    }
    _navigation->SetRootView(nullptr); // the page that is pushed next becomes the root view
    _navigation->Push<HelpCenterMainViewController>({.Name = "Help Center"}); // the name is reported, but never shown
}

std::string HelpCenterWrapper::GetTopicIcon(int64_t categoryId) const
{
    const bool hasIcon = categoryId >= 1 && categoryId <= static_cast<int64_t>(_topicIcons.size());
    return hasIcon ? _topicIcons[categoryId - 1] : "";
}

} // namespace ZelCenterTool
