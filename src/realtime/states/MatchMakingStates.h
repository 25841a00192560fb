#pragma once

#include "realtime/states/TimeoutState.h"

// The states of a match with an opponent whom the match server chooses, until the opponent is found: ask the backend
// for a match server, connect to it, wait to be paired, read the opponent's data. In the time-outs, [T] is the number
// of earlier tries, and [L] the latency in seconds.
namespace OstrelRTP {

class S1GetMatchServerState : public TimeoutState {
public:
    ProcessState GetProcessState() const override { return ProcessState::Matching; }
    std::string_view GetClassName() const override { return "S1GetMatchServerState"; }
    TimeoutConfiguration GetDefaultTimeoutConfiguration() const override
    {
        return {.maxTries = 1, .timeoutExpression = "15"};
    }
    void EnterStateWithTimeout(StateContext& context) override;
    void OnTimeout(StateContext& context) override;
    void OnMaxTriesReached(StateContext& context) override;
};

class S2ConnectToMatchServerState : public TimeoutState {
public:
    ProcessState GetProcessState() const override { return ProcessState::Matching; }
    std::string_view GetClassName() const override { return "S2ConnectToMatchServerState"; }
    TimeoutConfiguration GetDefaultTimeoutConfiguration() const override
    {
        return {.maxTries = 2, .timeoutExpression = "Max(5, [L] * 4) + ([T] * 5)"};
    }
    void EnterStateWithTimeout(StateContext& context) override;
    void OnConnectionStateChange(StateContext& context, ConnectionState connectionState) override;
    void OnTimeout(StateContext& context) override;
};

// The match server pairs all players that are connected to it; there is nothing to send.
class S3MatchRequestState : public State {
public:
    ProcessState GetProcessState() const override { return ProcessState::Matching; }
    std::string_view GetClassName() const override { return "S3MatchRequestState"; }
    void EnterState(StateContext& context) override {}
    void OnConnectionReceivedMessage(StateContext& context, const Message& message) override;
    void OnConnectionStateChange(StateContext& context, ConnectionState connectionState) override;
};

class S4GetOpponentDataState : public TimeoutState {
public:
    // Enters this state after the match server's message that names the opponent and the room.
    static void EnterWith(StateContext& context, const Message& matchFound);

    ProcessState GetProcessState() const override { return ProcessState::Matched; }
    std::string_view GetClassName() const override { return "S4GetOpponentDataState"; }
    TimeoutConfiguration GetDefaultTimeoutConfiguration() const override
    {
        return {.maxTries = 1, .timeoutExpression = "10"};
    }
    void EnterStateWithTimeout(StateContext& context) override;
    void OnTimeout(StateContext& context) override;
};

} // namespace OstrelRTP
