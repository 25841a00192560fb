#include "social/challenges/FriendChallenge.h"

#include "platform/drawing/TextMesh.h"
#include "platform/files/Preferences.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/WhileAlive.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "profile/ProfileImage.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "services/boosters/Booster.h"
#include "services/friends/FriendsMethods.h"
#include "services/friends/ObserverHandler.h"
#include "services/friends/RtpFriendsMethods.h"
#include "services/player/UserMethods.h"
#include "ui/alerts/Alert.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/LanguageSelection.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <utility>

REGISTER_COMPONENT(FriendChallenge)

using OstrelRTP::ProcessState;
using OstrelRTP::RtpHost;

void FriendChallenge::OnStart()
{
    m_cancelUiItem->OnClick.Add(this, &FriendChallenge::OnCancelClicked);
    m_acceptUiItem->OnClick.Add(this, &FriendChallenge::OnAcceptClicked);
    m_declineUiItem->OnClick.Add(this, &FriendChallenge::OnDeclineClicked);
    m_view->OnShown.Add(this, &FriendChallenge::OnShown);
    m_view->OnBackPressed.Add(this, &FriendChallenge::OnBackPressed);
}

void FriendChallenge::OnShown() { m_cancelButtonDisplay->SetInteractable(true); }

// Does nothing once the challenge is accepted: then there are no buttons any more.
void FriendChallenge::OnBackPressed()
{
    if (m_cancelButton->IsActiveSelf()) OnCancelClicked();
    if (m_acceptDeclinContent->IsActiveSelf()) OnDeclineClicked();
}

void FriendChallenge::OnDisable()
{
    if (ObserverHandler* observer = ObserverHandler::Instance())
        observer->RemoveActiveChallenge(); // the next challenge can be shown
    StopListening();
}

// `title` is the key of a text.
void FriendChallenge::SetUp(const char* title, const std::string& language, int64_t friendUserId)
{
    m_language = language;
    m_friendUserId = friendUserId;
    m_playerResignedOrCanceled = false;
    m_title->SetText(ToUpperCase(Text(title)));
    m_localPlayerProfile->SetProfileImage(UserMethods::Player());
}

// ---- challenging a friend ----

void FriendChallenge::SendChallenge(const std::shared_ptr<TarnwickUser>& user)
{
    SetUp("ui.friend_challenge.title", std::string(EnumeratorName(LanguageSelection::GetAppLanguage())), user->userId);
    m_opponentProfile->SetProfileImage(user);
    m_light->SetActive(false);
    m_description->SetText(Text("ui.friend_challenge.waiting_for_reply", user->GetUsernameTruncated()));
    m_cancelButton->SetActive(true);
    m_cancelButtonDisplay->SetInteractable(false); // until the popup is in place: see `OnShown`
    m_acceptDeclinContent->SetActive(false);
    RtpHost::Instance()->StartNewMatchingLifecycleChallengeFriend(GetMatchingParameters(), m_friendUserId);
    Listen();
}

void FriendChallenge::OnCancelClicked()
{
    if (!m_cancelButtonDisplay->IsInteractable()) return;
    m_playerResignedOrCanceled = true;
    RtpFriendsMethods::RequestWithdrawChallenge(m_friendUserId, m_language);
    RtpHost::Instance()->AbortActiveLifeCycleHandler();
    HideView();
}

// ---- being challenged ----

void FriendChallenge::ReceivedChallenge(const OstrelRTP::Challenge& challenge)
{
    SetUp("ui.friend_challenge.recieved.title", challenge.language, challenge.challengerUserId);
    m_light->SetActive(true); // behind the portrait of the challenger
    m_cancelButton->SetActive(false);
    m_acceptDeclinContent->SetActive(true);
    if (const auto user = FriendsMethods::GetUserFromFriendList(m_friendUserId)) return ShowChallenger(user);
    m_description->SetText("");
    m_opponentProfile->SetDefaultImage();
    // The answer counts only while the player is still asked about the same challenger.
    UserMethods::GetUser(m_friendUserId, WhileAlive(this, [this](const auto& user, const auto&) {
                             if (user && user->userId == m_friendUserId && m_acceptDeclinContent->IsActiveSelf())
                                 ShowChallenger(user);
                         }));
}

bool FriendChallenge::IsPlayerAsked() const { return m_acceptDeclinContent->IsActiveSelf(); }

void FriendChallenge::ShowChallenger(const std::shared_ptr<TarnwickUser>& user)
{
    // English may also be sent as "en_US".
    const std::string language = m_language == "en_US" ? "en" : m_language;
    m_opponentProfile->SetProfileImage(user);
    m_description->SetText(
        Text("ui.friend_challenge_invitation", user->GetUsernameTruncated(), Text("ui.language." + language)));
}

// Stops looking for challenges first: an accepted one disappears from the backend's list, and would be reported as
// withdrawn.
void FriendChallenge::OnAcceptClicked()
{
    if (m_playerResignedOrCanceled) return;
    if (ObserverHandler* observer = ObserverHandler::Instance()) {
        observer->RemoveActiveChallenge();
        observer->StopAllUpdating();
    }
    m_acceptDeclinContent->SetActive(false);
    m_description->SetText(Text("ui.friend_challenge.loading_game"));
    RtpHost::Instance()->StartNewMatchingLifecycleAcceptChallenge(GetMatchingParameters(), m_friendUserId);
    Listen();
}

void FriendChallenge::OnDeclineClicked()
{
    // The buttons stay while the popup closes, so they may be clicked again.
    if (std::exchange(m_playerResignedOrCanceled, true)) return;
    RtpHost::Instance()->StartNewMatchingLifecycleDeclineChallenge(GetMatchingParameters(), m_friendUserId);
    HideView();
}

// ---- preparing the match ----

RtpHost::MatchingParameters FriendChallenge::GetMatchingParameters() const
{
    std::string boosters;
    for (const auto& booster : UserMethods::PlayerState().ConvertedSelectedBoosters())
        if (booster) boosters += (boosters.empty() ? "" : ",") + booster->boosterInternalName;
    return {{"language", m_language},
            {"boosters", boosters},
            {"tileBackId", std::to_string(UserMethods::PlayerState().TileBackId)},
            {"doNotGiveWinRewardCoins", "true"}};
}

void FriendChallenge::Listen()
{
    StopListening();
    RtpHost::Instance()->OnProcessStateChanged.Add(this, &FriendChallenge::OnProcessStateChanged);
}

void FriendChallenge::StopListening()
{
    if (RtpHost* host = RtpHost::Instance())
        host->OnProcessStateChanged.Remove(this, &FriendChallenge::OnProcessStateChanged);
}

void FriendChallenge::OnProcessStateChanged(OstrelRTP::RtpLifeCycleHandler& lifeCycle)
{
    const ProcessState state = lifeCycle.GetProcessState();
    if (state == ProcessState::ConnectedToRoom) return LoadScene();
    if (state == ProcessState::ChallengeDeclined || IsWithdrawn(lifeCycle)) return OpponentDeclinedAlert();
    if (!m_playerResignedOrCanceled && (state == ProcessState::Ended || state == ProcessState::Error))
        HideWithAlert("alert.server_error_title", "alert.server_error_description");
}

// The player may have accepted a moment too late. Then the backend no longer knows the challenge, and refuses, which
// the life cycle reports as `ServiceDown`.
bool FriendChallenge::IsWithdrawn(const OstrelRTP::RtpLifeCycleHandler& lifeCycle) const
{
    const auto error = lifeCycle.GetStateErrorDescription();
    // The cancel button is only shown for a challenge that the player has sent.
    return error && error->type == OstrelRTP::StateErrorType::ServiceDown && !m_cancelButton->IsActiveSelf();
}

void FriendChallenge::LoadScene()
{
    StopListening();
    RtpHost::Instance()->CurrentGameType = OstrelRTP::GameType::Friend;
    Preferences::Current().Set("friendGame", "true"); // this version of the game never reads it
    Scenes::Load(m_boardScene);
}

// ---- closing ----

// The friend has declined the player's challenge, or withdrawn their own.
void FriendChallenge::OpponentDeclinedAlert()
{
    if (m_playerResignedOrCanceled) return;
    HideWithAlert("alert.friend_challenge.opponent_decline.title",
                  "alert.friend_challenge.opponent_decline.description");
}

void FriendChallenge::HideWithAlert(const char* title, const char* description)
{
    HideView();
    Alert::Instance()->ShowSimpleError(Text(title), Text(description), /*shadeDismissal=*/false);
}

void FriendChallenge::HideView()
{
    StopListening();
    // The observer was stopped if the player has accepted the challenge.
    if (ObserverHandler* observer = ObserverHandler::Instance()) observer->StartCheckOnlineStatus();
    NavigationManager::Instance()->PopWhenIdle(*m_view);
}
