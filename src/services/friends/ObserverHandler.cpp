/*
 * Polls the backend through four observers that `OnUpdate` ticks: statuses of friends, challenges,
 * chats and the friend list. Control runs as a chain: enabling builds the observers, a login and a
 * cached friend list start the status requests, and an answer with a friend online starts the
 * challenge requests. `m_activeChallenge` holds at most one challenge, from its report until it is
 * answered, withdrawn or dropped by `OnDisable`. Disabling only pauses the observers, so enabling
 * again continues with the same ones.
 */
#include "services/friends/ObserverHandler.h"

#include "connector/Times.h"
#include "platform/device/PushService.h"
#include "platform/log/Debug.h"
#include "platform/objects/Time.h"
#include "services/Methods.h"
#include "services/friends/FriendsHelper.h"
#include "services/player/UserMethods.h"
#include "services/settings/BuildEnvironment.h"
#include "services/settings/GameConfigMethods.h"

#include <algorithm>

REGISTER_COMPONENT(ObserverHandler)

using namespace OstrelConnector;
using OstrelRTP::Challenge;

namespace {

// The seconds between two requests for chats and friends. Nothing if the backend announces changes by push messages.
std::optional<float> IntervalWithoutPushMessages()
{
    constexpr float Interval = 15;
    // Read when an observer is created, so a later change of the push service's status doesn't
    // alter its interval.
    if (PushService::Current().GetStatus() == PushService::Status::Available) return {};
    return Interval;
}

// If the player was away for longer than `ShortestAbsence`, everything is requested at once. After `LongestAbsence`,
// the game restarts instead.
constexpr int64_t ShortestAbsence = 5 * Times::MillisecondsPerMinute;
constexpr int64_t LongestAbsence = 30 * Times::MillisecondsPerMinute;

// The direction counts: a challenge from A to B differs from one from B to A. Other fields are
// ignored, so two challenges in the same direction between the same players are the same here.
bool IsSame(const Challenge& a, const Challenge& b)
{
    return a.challengerUserId == b.challengerUserId && a.challengedUserId == b.challengedUserId;
}

} // namespace

void ObserverHandler::OnEnable()
{
    if (!Methods::QueueExecutor()) return; // a scene without a backend
    InitObservableHandlers();
    // If the player is logged in already, the login event has passed and waiting for it could
    // leave the requests paused.
    if (UserMethods::LoggedIn())
        StartWhenFriendsAreKnown();
    else
        UserMethods::OnLogin().Add(this, &ObserverHandler::OnLogin);
}

void ObserverHandler::InitObservableHandlers()
{
    // Runs once per object. This observer stands for all four: they are created together below, so
    // the other methods test only this pointer before they use the rest.
    if (m_onlineStatusObservableHandler) return;
    QueueExecutor& queue = *Methods::QueueExecutor();
    ClientPushHandler& pushes = *Methods::ClientPushHandler();
    const GameConfig& config = GameConfigMethods::GetGameConfig();
    const bool isAmazon = BuildEnvironment::IsForAmazon();

    // The request is built by a callback instead of being passed in, so that it can use the friend
    // list cached at the time of the call.
    m_onlineStatusObservableHandler = std::make_unique<StatusObserver>(
        queue, pushes, FriendOnlineStatusObservablePath(),
        [](const auto&) { return CreateRequestForCheckOnlineStatuses(); },
        [this](const auto&, const auto& answer) { OnlineStatusRecieved(answer); },
        static_cast<float>(isAmazon ? config.timeForCheckingOnlineStatsAmazon : config.timeForCheckingOnlineStats));
    m_onlineStatusObservableHandler->Pause(); // until the list of friends is there
    m_challengeObservableHandler = std::make_unique<ChallengeObserver>(
        queue, pushes, ChallengeObservablePath(),
        [this](const auto&) {
            // `RecievedChallengeUpdate` compares this time with the player's last answer to
            // recognise outdated lists.
            m_challengesAskedAt = Time::Now();
            return OstrelRTP::RequestListChallenges();
        },
        [this](const auto&, const auto& answer) { RecievedChallengeUpdate(answer); },
        static_cast<float>(isAmazon ? config.timeForCheckingChallengeAmazon : config.timeForCheckingChallenge));
    m_challengeObservableHandler->Pause(); // until a friend is online
    m_chatViewOverviewList =
        ChatMethods::CreateObservableHandlerForChatOverviewList(/*receiver=*/nullptr, IntervalWithoutPushMessages());
    m_chatViewOverviewList->Notify(); // asks the backend now, and not only after the interval
    m_friendsViewOverviewList =
        FriendsMethods::ObservableHandlerListFriends(/*receiver=*/nullptr, IntervalWithoutPushMessages());
    m_friendsViewOverviewList->Notify();
}

void ObserverHandler::StartWhenFriendsAreKnown()
{
    m_chatViewOverviewList->Unpause(); // `OnDisable` may have paused both
    m_friendsViewOverviewList->Unpause();
    if (FriendsMethods::GetCachedFriendList())
        StartCheckOnlineStatus();
    else
        FriendsMethods::OnFriendsListUpdate().Add(this, &ObserverHandler::OnFriendsListUpdate);
}

void ObserverHandler::OnLogin(TarnwickUser&)
{
    // Needed only once: from here on, the friend list decides when the status requests start.
    UserMethods::OnLogin().Remove(this, &ObserverHandler::OnLogin);
    StartWhenFriendsAreKnown();
}

void ObserverHandler::OnFriendsListUpdate()
{
    FriendsMethods::OnFriendsListUpdate().Remove(this, &ObserverHandler::OnFriendsListUpdate);
    if (FriendsMethods::GetCachedFriendList()) StartCheckOnlineStatus();
}

void ObserverHandler::OnDisable()
{
    // Either wait may still be open, depending on how far the start has come. Otherwise a login or
    // a friend list could start the requests while the component is disabled.
    UserMethods::OnLogin().Remove(this, &ObserverHandler::OnLogin);
    FriendsMethods::OnFriendsListUpdate().Remove(this, &ObserverHandler::OnFriendsListUpdate);
    // Dropped without `OnChallengeWithdrawn` and without noting an answer. If the backend still
    // lists the challenge after the next `OnEnable`, it is reported anew.
    m_activeChallenge.reset();
    if (m_onlineStatusObservableHandler) {
        StopAllUpdating();
        m_chatViewOverviewList->Pause();
        m_friendsViewOverviewList->Pause();
    }
}

void ObserverHandler::OnUpdate()
{
    // Without a backend, `OnEnable` has created no observers.
    if (!m_onlineStatusObservableHandler) return;
    m_challengeObservableHandler->Tick();
    m_onlineStatusObservableHandler->Tick();
    m_chatViewOverviewList->Tick();
    m_friendsViewOverviewList->Tick();
}

void ObserverHandler::OnFocus(bool hasFocus)
{
    Debug::Log(hasFocus ? "your app is NO LONGER in the background" : "your app is now in the background");
    if (!hasFocus) {
        m_putInBackgorund = Time::UtcNow();
        return;
    }
    if (!m_putInBackgorund || !m_onlineStatusObservableHandler) return;
    const int64_t absence = Time::UtcNow() - *m_putInBackgorund;
    // Both limits are excluded. After 10 minutes, 600,000 ms lie between 300,000 and 1,800,000, so
    // all four are requested; after 4 minutes, the regular intervals suffice. A device clock that
    // was set back gives a negative absence, which ends here too.
    if (absence <= ShortestAbsence || absence >= LongestAbsence) return;
    m_chatViewOverviewList->Notify();
    m_onlineStatusObservableHandler->Notify();
    m_challengeObservableHandler->Notify();
    m_friendsViewOverviewList->Notify();
}

// ---- online statuses ----

void ObserverHandler::StartCheckOnlineStatus()
{
    // Public, so it may be called before the observers exist.
    if (!m_onlineStatusObservableHandler) return;
    m_onlineStatusObservableHandler->Unpause();
    m_onlineStatusObservableHandler->Notify();
}

// Chats and the friend list go on; only `OnDisable` pauses those as well.
void ObserverHandler::StopAllUpdating()
{
    PauseLookingForChallenges();
    if (m_onlineStatusObservableHandler) m_onlineStatusObservableHandler->Pause();
}

void ObserverHandler::CheckOnlineStatuses()
{
    if (m_onlineStatusObservableHandler) m_onlineStatusObservableHandler->Notify();
}

// Asks for the friends who play this game.
FriendRequests::RequestCheckOnlineStatusForUsers ObserverHandler::CreateRequestForCheckOnlineStatuses()
{
    // Stays without users if no list is cached or no friend plays this game.
    FriendRequests::RequestCheckOnlineStatusForUsers request;
    const auto list = FriendsMethods::GetCachedFriendList();
    if (list)
        for (const auto& user : list->users)
            if (FriendsHelper::PlaysThisGame(*user)) request.FriendsToCheck.push_back(user->userId);
    return request;
}

void ObserverHandler::OnlineStatusRecieved(const std::shared_ptr<OnlineStatusResponse>& answer)
{
    // After a failed request, the last statuses stay valid and the challenge requests go on as
    // before.
    if (!answer) return;
    // Stored before the event is raised, so that listeners who call `GetOnlineStatus` get the new
    // statuses.
    m_onlineStatus = answer->onlineStatuses;
    // An empty answer leaves `m_friendIsOnline` as it is.
    if (!m_onlineStatus->empty()) m_friendIsOnline = std::ranges::any_of(*m_onlineStatus, &OnlineStatus::online);
    // The flag keeps each further status answer from asking for challenges at once again. Example:
    // the first answer with one of three friends online starts the requests, the next such answer
    // changes nothing, and one with all three offline pauses them below.
    if (m_friendIsOnline && !m_checkingForChallenges) StartCheckingForChallenges();
    // Listeners get a copy, which stays intact even if `m_onlineStatus` is replaced while they
    // run.
    OnOnlineStatusChanged(OnlineStatuses(*m_onlineStatus));
    if (!m_friendIsOnline) PauseLookingForChallenges();
}

// ---- challenges ----

void ObserverHandler::StartCheckingForChallenges()
{
    m_checkingForChallenges = true;
    m_challengeObservableHandler->Unpause();
    m_challengeObservableHandler->Notify();
}

void ObserverHandler::PauseLookingForChallenges()
{
    // Cleared so that the next answer with a friend online starts the requests again. An active
    // challenge is kept, but its withdrawal goes unnoticed during the pause.
    m_checkingForChallenges = false;
    if (m_challengeObservableHandler) m_challengeObservableHandler->Pause();
}

void ObserverHandler::RemoveActiveChallenge()
{
    // Only a real answer sets the time. Otherwise a call without an active challenge would make
    // the list that is under way look outdated.
    if (m_activeChallenge) m_challengeAnsweredAt = Time::Now();
    m_activeChallenge.reset();
}

// Does nothing if the request failed: the challenge may still stand. An answer that was requested before the player
// accepted or declined is ignored, because it still lists the challenge.
void ObserverHandler::RecievedChallengeUpdate(const std::shared_ptr<OstrelRTP::ResponseChallengeList>& answer)
{
    // Example: asked at 100.0 and declined at 100.4, the list is ignored; one asked for at 115.0
    // counts. Equal times count as outdated too.
    if (!answer || !IsActiveAndEnabled() || m_challengesAskedAt <= m_challengeAnsweredAt) return;
    const auto& challenges = answer->challenges;
    // While one challenge is active, others in the list aren't reported. After a withdrawal, they
    // wait for the next answer, as this branch reports nothing new.
    if (m_activeChallenge) {
        const bool isStillListed =
            std::ranges::any_of(challenges, [&](const Challenge& other) { return IsSame(other, *m_activeChallenge); });
        if (isStillListed) return;
        // Reset before the event, so that listeners already find no active challenge.
        m_activeChallenge.reset();
        OnChallengeWithdrawn();
    } else if (!challenges.empty()) {
        m_activeChallenge = challenges.front();
        OnChallenged(Challenge(*m_activeChallenge)); // a copy, as a listener may remove the active challenge
    }
}
