/*
 * Starts, drives and ends the one active life cycle. The four public start methods differ only in
 * what they call on the new handler, which `StartLifeCycle` builds after ending the old one. Each
 * frame, `OnUpdate` pumps the handler, reports a changed state and now and then logs the latency.
 * Listeners may replace or abort the handler during these calls, so the code works on its own copy
 * of the pointer.
 */
#include "services/RtpHost.h"

#include "platform/log/Debug.h"
#include "platform/objects/Time.h"
#include "realtime/room/IRoomHandler.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "services/Methods.h"
#include "services/settings/CommonMethods.h"

REGISTER_COMPONENT(OstrelRTP::RtpHost)

namespace OstrelRTP {

constexpr float SecondsBetweenLatencyLogs = 15;

bool RtpHost::IsTournamentMatch()
{
    const RtpHost* host = Instance();
    return host && host->CurrentGameType == GameType::Tournament;
}

void RtpHost::StartNewMatchingLifecycle(MatchingParameters matchingParameters)
{
    StartLifeCycle(std::move(matchingParameters)).StartMatching();
}

void RtpHost::StartNewMatchingLifecycleChallengeFriend(MatchingParameters matchingParameters, int64_t friendUserId)
{
    StartLifeCycle(std::move(matchingParameters)).ChallengeFriend(friendUserId);
}

void RtpHost::StartNewMatchingLifecycleAcceptChallenge(MatchingParameters matchingParameters, int64_t challengerUserId)
{
    StartLifeCycle(std::move(matchingParameters)).AcceptChallenge(challengerUserId);
}

void RtpHost::StartNewMatchingLifecycleDeclineChallenge(MatchingParameters matchingParameters, int64_t challengerUserId)
{
    StartLifeCycle(std::move(matchingParameters)).DeclineChallenge(challengerUserId);
}

RtpLifeCycleHandler& RtpHost::StartLifeCycle(MatchingParameters matchingParameters)
{
    AbortActiveLifeCycleHandler();
    // Without this, a new life cycle that begins in the state where the old one ended wouldn't
    // have that state reported.
    m_previousProcessState.reset();
    // `m_gameType` is the backend's name for this game, not the kind of match.
    m_activeLifeCycleHandler = std::make_shared<RtpLifeCycleHandler>(
        *this, *Methods::QueueExecutor(), m_gameType, m_tag, std::move(matchingParameters),
        CommonMethods::GetClientProperty("RtpConfiguration", RtpConfiguration()));
    return *m_activeLifeCycleHandler;
}

void RtpHost::AbortActiveLifeCycleHandler()
{
    // The member is emptied before `Abort` runs, so code called from there finds no active
    // handler, while the local pointer keeps the old one alive until the call returns.
    if (const auto handler = std::exchange(m_activeLifeCycleHandler, nullptr)) handler->Abort();
}

void RtpHost::OnUpdate()
{
    const auto handler = m_activeLifeCycleHandler; // a copy of the pointer, as a listener may replace the handler
    if (!handler) return;
    handler->Pump();
    if (handler != m_activeLifeCycleHandler) return; // a listener has started another life cycle
    const ProcessState processState = handler->GetProcessState();
    // An empty optional differs from each state, so the first update of a life cycle raises the
    // event.
    if (m_previousProcessState != processState) {
        m_previousProcessState = processState;
        OnProcessStateChanged(*handler);
    }
    m_lastLatencyLog -= Time::Delta(); // counts down to the next log
    if (m_lastLatencyLog > 0) return;
    // The countdown restarts whether or not something was logged, so the first log after entering
    // a room can take up to 15 seconds.
    if (processState == ProcessState::ConnectedToRoom) LogLatency();
    m_lastLatencyLog = SecondsBetweenLatencyLogs;
}

void RtpHost::LogLatency() const
{
    // A listener of `OnProcessStateChanged` may have aborted the life cycle earlier in the same
    // frame.
    if (!m_activeLifeCycleHandler) return;
    Debug::Log("current room latency: " + std::to_string(m_activeLifeCycleHandler->GetCurrentLatency()) + " ms");
    const std::optional<RoomStatus> status = m_activeLifeCycleHandler->GetRoomHandler()->GetRoomStatus();
    // There may be no room status yet; then the latency above is all that is logged.
    if (!status) return;
    std::string text = "room status: \n  players: ";
    for (const PlayerStatus& player : status->playerStatuses)
        text += "\n   playerId=" + player.playerId + ", status=" + EnumeratorName(player.status) +
                ", latency=" + std::to_string(player.latency);
    Debug::Log(text);
}

void RtpHost::OnPause(bool paused)
{
    Debug::Log(paused ? "the application is paused" : "the application is resumed");
    if (const auto handler = m_activeLifeCycleHandler) handler->OnPauseChanged(paused);
}

void RtpHost::OnDestroy() { AbortActiveLifeCycleHandler(); }

} // namespace OstrelRTP
