/*
 * Builds the description of a failure from the message that caused it, and drops the connection on
 * entry.
 */
#include "realtime/states/SxErrorState.h"

#include "realtime/states/StateContext.h"

namespace OstrelRTP {

SxErrorState::SxErrorState(const Message& message)
{
    if (message.type == MessageType::GeneralErrorTerminate) {
        // The whole content is the server's name for the error, taken byte for byte. It goes both
        // into the text and, alone, into stateErrorReference.
        const std::string reference(message.content.begin(), message.content.end());
        m_description = {StateErrorType::ServerError, "server sent general error with reference '" + reference + "'",
                         reference};
    } else {
        m_description = {StateErrorType::StateError,
                         "server sent '" + EnumeratorName(message.type) + "' and caused the state error",
                         /*stateErrorReference=*/{}};
    }
}

void SxErrorState::EnterState(StateContext& context)
{
    LogWarning("Entered error state (" + EnumeratorName(m_description.type) + "): " + m_description.message);
    context.CloseCurrentConnection();
}

} // namespace OstrelRTP
