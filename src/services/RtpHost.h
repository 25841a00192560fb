#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Singleton.h"
#include "realtime/states/ProcessState.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace OstrelRTP {

class RtpLifeCycleHandler;

// What kind of match is played, for the rest of the game.
enum class GameType { None = 0, Classic = 1, Tournament = 2, Friend = 3 };
ENUMERATORS(GameType, None, Classic, Tournament, Friend)

// Owns the real-time client: at most one life cycle, which it drives, and whose progress it reports. Outlives scenes.
class RtpHost : public Singleton<RtpHost> {
public:
    using MatchingParameters = std::map<std::string, std::string>;

    // Raised in the frame after a change, with the life cycle. States that begin and end within a frame are skipped.
    Event<RtpLifeCycleHandler&> OnProcessStateChanged;
    GameType CurrentGameType = GameType::None; // set by the screens that start a match

    static bool IsTournamentMatch();

    // Each ends the current life cycle first, without raising the event. Challenges need the parameter "language".
    void StartNewMatchingLifecycle(MatchingParameters matchingParameters);
    void StartNewMatchingLifecycleChallengeFriend(MatchingParameters matchingParameters, int64_t friendUserId);
    void StartNewMatchingLifecycleAcceptChallenge(MatchingParameters matchingParameters, int64_t challengerUserId);
    void StartNewMatchingLifecycleDeclineChallenge(MatchingParameters matchingParameters, int64_t challengerUserId);
    void AbortActiveLifeCycleHandler();

    // May be null.
    const std::shared_ptr<RtpLifeCycleHandler>& GetActiveLifeCycleHandler() const { return m_activeLifeCycleHandler; }

protected:
    void OnUpdate() override;
    void OnPause(bool paused) override;
    void OnDestroy() override;

private:
    RtpLifeCycleHandler& StartLifeCycle(MatchingParameters matchingParameters);
    void LogLatency() const;

    std::string m_gameType; // what the backend calls this game and its deployment
    std::string m_tag;
    float m_lastLatencyLog = 0; // seconds until the next one
    std::optional<ProcessState> m_previousProcessState;
    std::shared_ptr<RtpLifeCycleHandler> m_activeLifeCycleHandler;
    PUBLISH(RtpHost, Singleton<RtpHost>, m_gameType, m_tag)
};

} // namespace OstrelRTP
