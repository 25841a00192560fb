#pragma once

#include "realtime/states/State.h"
#include "realtime/states/StateErrorDescription.h"

namespace OstrelRTP {

// The life cycle has failed. Nothing leaves this state.
class SxErrorState : public State {
public:
    // For an error that the server has given no name.
    SxErrorState(StateErrorType type, std::string message)
        : m_description{type, std::move(message), /*stateErrorReference=*/{}}
    {
    }
    // For a message that ends the life cycle, because it says so or because it was unexpected.
    explicit SxErrorState(const Message& message);

    void EnterState(StateContext& context) override;
    ProcessState GetProcessState() const override { return ProcessState::Error; }
    std::string_view GetClassName() const override { return "SxErrorState"; }
    const StateErrorDescription& ToDescription() const { return m_description; }

private:
    StateErrorDescription m_description;
};

} // namespace OstrelRTP
