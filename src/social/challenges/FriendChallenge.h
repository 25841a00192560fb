#pragma once

#include "platform/objects/Component.h"
#include "services/RtpHost.h"
#include "services/player/TarnwickUser.h"

#include <cstdint>
#include <memory>
#include <string>

class ButtonStateDisplay;
class ClickableItem;
class ProfileImage;
class SceneObject;
class TextMesh;
class ViewController;
namespace OstrelRTP {
struct Challenge;
}

// The popup for a match between friends. Either challenges a friend and waits for their answer, or asks the player
// whether they accept a friend's challenge. The caller pushes the view.
class FriendChallenge : public Component {
public:
    void SendChallenge(const std::shared_ptr<TarnwickUser>& user);
    void ReceivedChallenge(const OstrelRTP::Challenge& challenge);
    // Closes the popup, and says that the friend has declined or withdrawn the challenge.
    void OpponentDeclinedAlert();
    bool IsPlayerAsked() const; // true until the player has answered a friend's challenge

protected:
    void OnStart() override;
    void OnDisable() override;

private:
    void OnShown();
    void OnBackPressed();
    void OnCancelClicked();
    void OnAcceptClicked();
    void OnDeclineClicked();

    void SetUp(const char* title, const std::string& language, int64_t friendUserId);
    void ShowChallenger(const std::shared_ptr<TarnwickUser>& user);
    OstrelRTP::RtpHost::MatchingParameters GetMatchingParameters() const;
    void Listen(); // to the connection with the match server
    void StopListening();
    void OnProcessStateChanged(OstrelRTP::RtpLifeCycleHandler& lifeCycle);
    bool IsWithdrawn(const OstrelRTP::RtpLifeCycleHandler& lifeCycle) const;
    void LoadScene();
    void HideView();
    void HideWithAlert(const char* title, const char* description);

    Ref<ProfileImage> m_opponentProfile;
    Ref<ProfileImage> m_localPlayerProfile;
    Ref<SceneObject> m_light; // behind the portrait of a friend who has sent the challenge
    Ref<TextMesh> m_title;
    Ref<TextMesh> m_description;
    Ref<SceneObject> m_cancelButton;
    Ref<ClickableItem> m_cancelUiItem;
    Ref<ButtonStateDisplay> m_cancelButtonDisplay;
    Ref<SceneObject> m_acceptDeclinContent; // the two buttons for the player's answer
    Ref<ClickableItem> m_acceptUiItem;
    Ref<ClickableItem> m_declineUiItem;
    Ref<ViewController> m_view;
    std::string m_boardScene = "Board";
    std::string m_language; // of the match: the challenger's
    int64_t m_friendUserId = 0;
    bool m_playerResignedOrCanceled = false; // or declined; what the match server reports is then ignored
    PUBLISH(FriendChallenge, Component, m_opponentProfile, m_localPlayerProfile, m_light, m_title, m_description,
            m_cancelButton, m_cancelUiItem, m_cancelButtonDisplay, m_acceptDeclinContent, m_acceptUiItem,
            m_declineUiItem, m_view, m_boardScene)
};
