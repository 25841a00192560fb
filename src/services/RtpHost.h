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

// The kind of match that is being played. The menus and the match ask for it; the connection doesn't depend on it.
enum class GameType { None = 0, Classic = 1, Tournament = 2, Friend = 3 };
ENUMERATORS(GameType, None, Classic, Tournament, Friend)

// Looks for opponents and keeps the connection to them. A life cycle is one search for an opponent, and the match that
// follows. The host owns one life cycle at most, drives it every frame and reports its progress. Outlives scenes.
class RtpHost : public Singleton<RtpHost> {
public:
    using MatchingParameters = std::map<std::string, std::string>;

    // Raised once a frame at most, if the life cycle's state has changed since the last time. States that begin and end
    // in between are skipped.
    Event<RtpLifeCycleHandler&> OnProcessStateChanged;
    GameType CurrentGameType = GameType::None; // set by the screens that start a match

    static bool IsTournamentMatch();

    // Each ends the current life cycle first, without raising `OnProcessStateChanged` for that. Challenges need the
    // parameter "language".
    void StartNewMatchingLifecycle(MatchingParameters matchingParameters);
    void StartNewMatchingLifecycleChallengeFriend(MatchingParameters matchingParameters, int64_t friendUserId);
    void StartNewMatchingLifecycleAcceptChallenge(MatchingParameters matchingParameters, int64_t challengerUserId);
    void StartNewMatchingLifecycleDeclineChallenge(MatchingParameters matchingParameters, int64_t challengerUserId);
    void AbortActiveLifeCycleHandler();

    // Null if no life cycle has been started, or the last one was aborted.
    const std::shared_ptr<RtpLifeCycleHandler>& GetActiveLifeCycleHandler() const { return m_activeLifeCycleHandler; }

protected:
    void OnUpdate() override;
    void OnPause(bool paused) override;
    void OnDestroy() override;

private:
    RtpLifeCycleHandler& StartLifeCycle(MatchingParameters matchingParameters);
    void LogLatency() const;

    std::string m_gameType;     // what the backend calls this game
    std::string m_tag;          // what the backend calls this deployment of it
    float m_lastLatencyLog = 0; // seconds until the latency is logged again
    std::optional<ProcessState> m_previousProcessState;
    std::shared_ptr<RtpLifeCycleHandler> m_activeLifeCycleHandler;
    PUBLISH(RtpHost, Singleton<RtpHost>, m_gameType, m_tag)
};

} // namespace OstrelRTP
