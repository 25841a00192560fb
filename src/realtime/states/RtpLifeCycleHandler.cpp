/*
 * Passes the game's calls on to one `StateContext`, which is created in the constructor and holds
 * the current state along with the data that the states gather. Starting, pumping, pausing and
 * aborting drive that context; the getters work out their answers from it at each call, so nothing
 * is cached here that could fall out of step.
 */
#include "realtime/states/RtpLifeCycleHandler.h"

#include "realtime/states/StateContext.h"
#include "realtime/states/SxErrorState.h"

namespace OstrelRTP {

RtpLifeCycleHandler::RtpLifeCycleHandler(Component& host, OstrelConnector::QueueExecutor& queueExecutor,
                                         std::string gameType, std::string deploymentTag,
                                         std::map<std::string, std::string> matchingParameters,
                                         RtpConfiguration configuration)
    : m_context(std::make_shared<StateContext>(host, queueExecutor, std::move(gameType), std::move(deploymentTag),
                                               std::move(matchingParameters), std::move(configuration)))
{
}

void RtpLifeCycleHandler::StartMatching() { m_context->StartMatching(); }
void RtpLifeCycleHandler::ChallengeFriend(int64_t userId) { m_context->ChallengeFriend(userId); }
void RtpLifeCycleHandler::AcceptChallenge(int64_t userId) { m_context->AcceptChallenge(userId); }
void RtpLifeCycleHandler::DeclineChallenge(int64_t userId) { m_context->DeclineChallenge(userId); }
void RtpLifeCycleHandler::Pump() { m_context->Pump(); }
void RtpLifeCycleHandler::OnPauseChanged(bool paused) { m_context->OnPauseChanged(paused); }
void RtpLifeCycleHandler::Abort() { m_context->Abort(); }

ProcessState RtpLifeCycleHandler::GetProcessState() const { return m_context->GetProcessState(); }

std::optional<StateErrorDescription> RtpLifeCycleHandler::GetStateErrorDescription() const
{
    // Failure is not stored as a flag: it is recognised by the type of the current state, and the
    // cast gives null for any other state. The shared pointer keeps the state alive while it is
    // described.
    const auto error = std::dynamic_pointer_cast<const SxErrorState>(m_context->GetCurrentState());
    if (!error) return {};
    return error->ToDescription();
}

int RtpLifeCycleHandler::GetCurrentLatency() const
{
    return static_cast<int>(m_context->GetCurrentConnection().GetLatency());
}

std::shared_ptr<IRoomHandler> RtpLifeCycleHandler::GetRoomHandler() const
{
    return {m_context, &m_context->GetRoomHandler()}; // also keeps the context alive, which owns the room handler
}

std::shared_ptr<OstrelConnector::User> RtpLifeCycleHandler::GetOpponent() const { return m_context->opponent; }
// Writes the same field that `S4GetOpponentDataState` fills from the backend's answer, so
// whichever comes later wins.
void RtpLifeCycleHandler::SetOpponent(std::shared_ptr<OstrelConnector::User> opponent)
{
    m_context->opponent = std::move(opponent);
}

std::optional<std::string> RtpLifeCycleHandler::GetOpponentId() const
{
    // Unset until the match server's message about a found match has been parsed.
    if (!m_context->roomServerInfo) return {};
    return m_context->roomServerInfo->opponentId;
}

std::optional<std::string> RtpLifeCycleHandler::GetRoomId() const
{
    if (!m_context->roomServerInfo) return {};
    return m_context->roomServerInfo->roomId;
}

std::optional<std::string_view> RtpLifeCycleHandler::GetPreviousState() const
{
    const auto previous = m_context->GetPreviousState();
    if (!previous) return {};
    // The returned view must outlive `previous`, so `GetClassName` has to return a string literal,
    // as the match making and room states do.
    return previous->GetClassName();
}

} // namespace OstrelRTP
