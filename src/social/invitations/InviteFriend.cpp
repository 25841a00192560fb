#include "social/invitations/InviteFriend.h"

#include "platform/device/Device.h"
#include "platform/files/Preferences.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "platform/touch/ClickableItem.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/friends/KinlinkMethods.h"
#include "services/player/UserMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/alerts/Alert.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(InviteFriend)

using SceneObjectExtensions::CustomActivate;

namespace {

// If the message could be copied, an alert tells the player so.
void CopyToClipboard(const std::string& message)
{
    if (Device::Current().CopyText(message))
        Alert::Instance()->ShowSimpleError(Text("alert.invitation_copied.title"),
                                           Text("alert.invitation_copied.description"));
}

} // namespace

void InviteFriend::OnStart() { m_shareClicked->OnClick.Add(this, &InviteFriend::OnClick); }

void InviteFriend::OnClick()
{
    const std::string key = "shareLink_" + std::to_string(UserMethods::Player()->userId);
    if (Preferences::Current().Has(key)) return OpenShareDialog(Preferences::Current().Get(key, ""));
    if (std::exchange(m_isWaiting, true)) return;
    CustomActivate(*m_spinner, true);
    KinlinkMethods::RequestCreateShareLink(WhileAlive(this, [this, key](const auto& reply, const auto&) {
        m_isWaiting = false;
        CustomActivate(*m_spinner, false);
        if (!reply) return;
        Preferences::Current().Set(key, reply->link);
        OpenShareDialog(reply->link);
    }));
}

void InviteFriend::OpenShareDialog(const std::string& link)
{
    constexpr const char* UnknownMethod = ""; // the device doesn't tell how the player has shared the link

    const auto player = UserMethods::Player();
    std::string name = player->userNameForTag.value_or(player->username.value_or(""));
    // A name with a "#" already ends with the tag.
    if (name.find('#') == name.npos) name += player->GetTag();
    const std::string message = Text("ui.invite_friend.share.message", name) + " " + link;
    Device::Current().Share(Text("ui.invite_friend.share.title"), message,
                            [button = Ref<InviteFriend>(this), message](bool shown) {
                                if (shown) return AnalyticsManager::TrackInviteFriend(UnknownMethod);
                                // There is no app to share with. The alert mustn't appear once the player has left the
                                // page.
                                if (button && button->IsActiveAndEnabled()) CopyToClipboard(message);
                            });
}
