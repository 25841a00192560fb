#pragma once

#include "realtime/connection/RtpConfiguration.h"
#include "realtime/states/ProcessState.h"
#include "realtime/states/StateErrorDescription.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

class Component;

namespace OstrelConnector {
class QueueExecutor;
struct User;
} // namespace OstrelConnector

namespace OstrelRTP {

class IRoomHandler;
class StateContext;

// One life cycle, from match making to the end of the match, as the rest of the game sees it.
class RtpLifeCycleHandler {
public:
    RtpLifeCycleHandler(Component& host, OstrelConnector::QueueExecutor& queueExecutor, std::string gameType,
                        std::string deploymentTag, std::map<std::string, std::string> matchingParameters,
                        RtpConfiguration configuration);

    // One of these four begins the life cycle.
    void StartMatching();
    void ChallengeFriend(int64_t friendToChallengeUserId);
    void AcceptChallenge(int64_t friendWhoChallengedMeUserId);
    void DeclineChallenge(int64_t friendWhoChallengedMeUserId);
    // Called once a frame.
    void Pump();
    void OnPauseChanged(bool paused);
    void Abort(); // ends the life cycle, unless it is over already

    OstrelRTP::ProcessState GetProcessState() const;
    // Returns nothing unless the life cycle has failed.
    std::optional<StateErrorDescription> GetStateErrorDescription() const;
    int GetCurrentLatency() const; // milliseconds
    // Stays valid after the end of this object, too.
    std::shared_ptr<IRoomHandler> GetRoomHandler() const;

    // Null until the opponent is known. If it is a bot, the pre-game view sets it.
    std::shared_ptr<OstrelConnector::User> GetOpponent() const;
    void SetOpponent(std::shared_ptr<OstrelConnector::User> opponent);
    // Nothing before a match is found. The id of a bot is `RoomServerInfoModel::BotOpponentId`.
    std::optional<std::string> GetOpponentId() const;
    std::optional<std::string> GetRoomId() const;
    // Returns the class name of the previous state, or nothing before the first change of state.
    std::optional<std::string_view> GetPreviousState() const;

private:
    std::shared_ptr<StateContext> m_context;
};

} // namespace OstrelRTP
