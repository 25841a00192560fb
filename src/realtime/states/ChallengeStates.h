#pragma once

#include "realtime/states/TimeoutState.h"

#include <cstdint>

// The states of a match with a friend, until the friend is found: issue, accept or decline a challenge, then meet on
// the match server that the backend names. In the time-outs, [T] is the number of earlier tries.
namespace OstrelRTP {

// Tells the backend what the player does about a challenge with a friend.
class ChallengeRequestState : public TimeoutState {
public:
    explicit ChallengeRequestState(int64_t friendUserId) : m_friendUserId(friendUserId) {}
    ProcessState GetProcessState() const override { return ProcessState::Challenging; }
    TimeoutConfiguration GetDefaultTimeoutConfiguration() const override
    {
        return {.maxTries = 1, .timeoutExpression = "20"};
    }
    void OnMaxTriesReached(StateContext& context) override;

protected:
    // Returns a handler for the backend's answer. It notes the match server on which the two meet, and enters `Next`.
    template <class Next>
    auto ThenEnter() const;

    const int64_t m_friendUserId;
};

class S1SendChallengeState : public ChallengeRequestState {
public:
    using ChallengeRequestState::ChallengeRequestState;
    std::string_view GetClassName() const override { return "S1SendChallengeState"; }
    void EnterStateWithTimeout(StateContext& context) override;
    void OnTimeout(StateContext& context) override;
};

class S1AcceptChallengeState : public ChallengeRequestState {
public:
    using ChallengeRequestState::ChallengeRequestState;
    std::string_view GetClassName() const override { return "S1AcceptChallengeState"; }
    void EnterStateWithTimeout(StateContext& context) override;
    void OnTimeout(StateContext& context) override;
};

class S1DeclineChallengeState : public ChallengeRequestState {
public:
    using ChallengeRequestState::ChallengeRequestState;
    std::string_view GetClassName() const override { return "S1DeclineChallengeState"; }
    void EnterStateWithTimeout(StateContext& context) override;
    void OnTimeout(StateContext& context) override;
};

class S2ConnectToMatchServerForChallengeState : public TimeoutState {
public:
    ProcessState GetProcessState() const override { return ProcessState::Challenging; }
    std::string_view GetClassName() const override { return "S2ConnectToMatchServerForChallengeState"; }
    TimeoutConfiguration GetDefaultTimeoutConfiguration() const override
    {
        return {.maxTries = 2, .timeoutExpression = "5 + ([T] * 5)"};
    }
    void EnterStateWithTimeout(StateContext& context) override;
    void OnConnectionStateChange(StateContext& context, ConnectionState connectionState) override;
    void OnTimeout(StateContext& context) override;
};

class S3WaitingForOtherPartyInChallenge : public State {
public:
    ProcessState GetProcessState() const override { return ProcessState::Challenging; }
    std::string_view GetClassName() const override { return "S3WaitingForOtherPartyInChallenge"; }
    void EnterState(StateContext& context) override {}
    void OnConnectionReceivedMessage(StateContext& context, const Message& message) override;
    void OnConnectionStateChange(StateContext& context, ConnectionState connectionState) override;
    void OnPauseChanged(StateContext& context, bool paused) override;
};

// Only connects: that tells the match server that the challenge is declined.
class S2ConnectToMatchServerToDeclineChallengeState : public TimeoutState {
public:
    ProcessState GetProcessState() const override { return ProcessState::Challenging; }
    std::string_view GetClassName() const override { return "S2ConnectToMatchServerToDeclineChallengeState"; }
    TimeoutConfiguration GetDefaultTimeoutConfiguration() const override
    {
        return {.maxTries = 2, .timeoutExpression = "5 + ([T] * 5)"};
    }
    void EnterStateWithTimeout(StateContext& context) override;
    void OnConnectionStateChange(StateContext& context, ConnectionState connectionState) override;
    void OnTimeout(StateContext& context) override;
};

// One of the two has declined. The owner of the life cycle ends it.
class S4ChallengeDeclinedState : public State {
public:
    ProcessState GetProcessState() const override { return ProcessState::ChallengeDeclined; }
    std::string_view GetClassName() const override { return "S4ChallengeDeclinedState"; }
    void EnterState(StateContext& context) override;
};

} // namespace OstrelRTP
