/*
 * Declares the room part of the state machine. The states keep almost nothing themselves: they
 * work on the `StateContext` passed to each call and give way by setting another state on it.
 * Those that open a connection derive from `TimeoutState` and bring their own limits, while the
 * others derive from `State` and react only to messages, connection changes and pauses.
 */
#pragma once

#include "realtime/states/TimeoutState.h"

// The states of a match in its room: connect to the room, get its first states, follow the match, reconnect after every
// interruption, end. In the time-outs, [T] is the number of earlier tries, and [L] the latency in seconds.
namespace OstrelRTP {

// Covers only the way to an open connection; the wait for the room's first states is a state of
// its own, which comes back here if the connection is lost.
class S4FirstConnectToRoomServerState : public TimeoutState {
public:
    // `hasSucessfullyConnected`: whether the room was reached before, but had not sent its first states.
    explicit S4FirstConnectToRoomServerState(bool hasSucessfullyConnected = false)
        : m_hasSucessfullyConnected(hasSucessfullyConnected)
    {
    }

    ProcessState GetProcessState() const override { return ProcessState::Matched; }
    std::string_view GetClassName() const override { return "S4FirstConnectToRoomServerState"; }
    TimeoutConfiguration GetDefaultTimeoutConfiguration() const override
    {
        // With a latency of 0.1, the four tries get 5, 10, 15 and 20. With a latency of 2 they get
        // 8, 13, 18 and 20, as the last would be 23 without the cap.
        return {.maxTries = 4, .timeoutExpression = "Min(Max(5, [L] * 4) + ([T] * 5), 20)"};
    }
    void EnterStateWithTimeout(StateContext& context) override;
    void OnConnectionStateChange(StateContext& context, ConnectionState connectionState) override;
    void OnPauseChanged(StateContext& context, bool paused) override;
    void OnTimeout(StateContext& context) override;
    void OnMaxTriesReached(StateContext& context) override;

private:
    // Decides what happens when the tries run out: another match if true, an error if false.
    const bool m_hasSucessfullyConnected;
};

// Still reports `Matched`, like the state before it, so the rest of the game sees no change until
// the room has sent its first states.
class S5WaitingForRoomInit : public State {
public:
    ProcessState GetProcessState() const override { return ProcessState::Matched; }
    std::string_view GetClassName() const override { return "S5WaitingForRoomInit"; }
    void EnterState(StateContext& context) override {}
    void OnConnectionReceivedMessage(StateContext& context, const Message& message) override;
    void OnConnectionStateChange(StateContext& context, ConnectionState connectionState) override;
    void OnPauseChanged(StateContext& context, bool paused) override;
};

class S6RoomServerConnectedState : public State {
public:
    ProcessState GetProcessState() const override { return ProcessState::ConnectedToRoom; }
    std::string_view GetClassName() const override { return "S6RoomServerConnectedState"; }
    void EnterState(StateContext& context) override;
    void OnConnectionReceivedMessage(StateContext& context, const Message& message) override;
    void OnConnectionStateChange(StateContext& context, ConnectionState connectionState) override;
    void OnPauseChanged(StateContext& context, bool paused) override;
};

// Unlike the first connection, this one state covers both connecting and waiting for
// `RoomInitialize`, so its time-out spans the two together.
class S4ReconnectToRoomServerState : public TimeoutState {
public:
    ProcessState GetProcessState() const override { return ProcessState::ReconnectingToRoom; }
    std::string_view GetClassName() const override { return "S4ReconnectToRoomServerState"; }
    TimeoutConfiguration GetDefaultTimeoutConfiguration() const override
    {
        // With a latency of up to 0.5, the waits are 2, 5, 8, 11, 14 and 17, then 20 from the
        // seventh try on. All 33 together come to 57 + 27 * 20 = 597.
        return {.maxTries = 33, .timeoutExpression = "Min((Max(0.5, [L]) * 4) + ([T] * 3), 20)"};
    }
    void EnterStateWithTimeout(StateContext& context) override;
    void OnConnectionReceivedMessage(StateContext& context, const Message& message) override;
    void OnPauseChanged(StateContext& context, bool paused) override;
    void OnTimeout(StateContext& context) override;
};

// Nothing leaves this state.
class S7EndedState : public State {
public:
    ProcessState GetProcessState() const override { return ProcessState::Ended; }
    std::string_view GetClassName() const override { return "S7EndedState"; }
    void EnterState(StateContext& context) override;
};

} // namespace OstrelRTP
