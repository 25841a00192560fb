#pragma once

#include "platform/objects/Singleton.h"
#include "realtime/states/RtpRequests.h"
#include "services/friends/ChatMethods.h"
#include "services/friends/FriendsMethods.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

// Asks the backend regularly while the menus run: which friends are online, their messages and invitations, and whether
// one of them challenges the player. A challenge is reported once, and again when it is withdrawn.
class ObserverHandler : public Singleton<ObserverHandler> {
public:
    using OnlineStatuses = std::vector<OstrelConnector::OnlineStatus>;

    Event<const OnlineStatuses&> OnOnlineStatusChanged;
    Event<const OstrelRTP::Challenge&> OnChallenged;
    Event<> OnChallengeWithdrawn;

    // Asks for statuses at once, and regularly from then on. While a friend is online, also asks for challenges.
    void StartCheckOnlineStatus();
    // Stops asking for statuses and challenges.
    void StopAllUpdating();
    // Asks for statuses once more, immediately.
    void CheckOnlineStatuses();
    // The latest answer; none before the first one.
    const std::optional<OnlineStatuses>& GetOnlineStatus() const { return m_onlineStatus; }

    // The challenge that was reported and still waits for the player's answer.
    const std::optional<OstrelRTP::Challenge>& GetActiveChallenge() const { return m_activeChallenge; }
    // Call it when the player has answered the challenge, so that the next one can be reported.
    void RemoveActiveChallenge();

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void OnFocus(bool hasFocus) override;

private:
    using StatusObserver =
        OstrelConnector::RequestObservableHandler<OstrelConnector::FriendRequests::RequestCheckOnlineStatusForUsers>;
    using ChallengeObserver = OstrelConnector::RequestObservableHandler<OstrelRTP::RequestListChallenges>;

    void InitObservableHandlers();
    void StartWhenFriendsAreKnown();
    void OnLogin(TarnwickUser& user);
    void OnFriendsListUpdate();

    static OstrelConnector::FriendRequests::RequestCheckOnlineStatusForUsers CreateRequestForCheckOnlineStatuses();
    void OnlineStatusRecieved(const std::shared_ptr<OstrelConnector::OnlineStatusResponse>& answer);
    void StartCheckingForChallenges();
    void PauseLookingForChallenges();
    void RecievedChallengeUpdate(const std::shared_ptr<OstrelRTP::ResponseChallengeList>& answer);

    std::optional<OnlineStatuses> m_onlineStatus;
    bool m_friendIsOnline = false;
    bool m_checkingForChallenges = false;
    std::optional<OstrelRTP::Challenge> m_activeChallenge;
    double m_challengesAskedAt = 0;           // when the backend was last asked for challenges, on the game's clock
    double m_challengeAnsweredAt = 0;         // when the player last accepted or declined a challenge
    std::optional<int64_t> m_putInBackgorund; // when the game last lost the focus, by the device's clock

    std::unique_ptr<StatusObserver> m_onlineStatusObservableHandler;
    std::unique_ptr<ChallengeObserver> m_challengeObservableHandler;
    std::unique_ptr<ChatMethods::OverviewObserver> m_chatViewOverviewList;
    std::unique_ptr<FriendsMethods::Observer> m_friendsViewOverviewList;
    PUBLISH(ObserverHandler, Singleton<ObserverHandler>)
};
