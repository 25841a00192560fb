/*
 * Checks the arithmetic of time and counting behind a connection, without sockets or real waiting.
 * The server clock gets fixed times, the recoverer gets numbered messages and the server's counts,
 * and the time-out contexts get expressions with a fixed latency. Expected values can therefore be
 * worked out by hand. Faulty counts and expressions must leave the objects usable, with a log
 * entry or the default in their place.
 */
#include "platform/log/Log.h"
#include "realtime/connection/ConnectionContext.h"
#include "realtime/connection/MessageRecoverer.h"
#include "realtime/connection/ServerClock.h"
#include "realtime/states/TimeoutContext.h"

#include <gtest/gtest.h>

using namespace OstrelRTP;

TEST(ServerClock, AssumesThatTheServerReadItHalfwayThroughTheRoundTrip)
{
    ServerClock clock;
    clock.Update(1000, 50'000, 1100); // sent at 1000, answered at 1100; the server's clock showed 50,000
    EXPECT_EQ(clock.GetLatency(), 100);
    // Halfway between 1000 and 1100 is 1050, so the server's clock is ahead by 50,000 - 1050 =
    // 48,950.
    EXPECT_EQ(clock.GetOffset(), 50'000 - 1050);
    clock.Update(2000, 51'000, 2000); // answered in the same millisecond
    EXPECT_EQ(clock.GetLatency(), 100) << "a round trip that took no time has changed the latency";
    // The offset is still updated, to 51,000 - 2000, though the latency keeps its old value.
    EXPECT_EQ(clock.GetOffset(), 49'000);
}

namespace {

// The number must fit into one byte, so 0 to 255.
Message Numbered(int number) { return {MessageType::Broadcast, {static_cast<uint8_t>(number)}}; }

std::vector<int> Numbers(const std::vector<Message>& messages)
{
    std::vector<int> numbers;
    for (const Message& message : messages)
        numbers.push_back(message.content[0]);
    return numbers;
}

} // namespace

TEST(MessageRecoverer, ReturnsMessagesThatTheServerLacks)
{
    Log::Capture log;
    MessageRecoverer recoverer;
    for (int i = 1; i <= 10; ++i)
        recoverer.PutMessage(Numbered(i));
    // The count equals the number of messages put in: nothing is missing, and this normal case
    // leaves no line in the log.
    EXPECT_TRUE(recoverer.RecoverAfterDisconnect(10).empty());
    EXPECT_TRUE(log.Lines().empty());

    // Drops messages 1 to 7, which the server has confirmed, and keeps 3.
    recoverer.UpdateServerMessageCounter(7);
    EXPECT_TRUE(log.Contains("Removed Received Messages - 7 - 3"));
    // Counts run from the first message ever put in, not from the start of what is still kept. So
    // 7 now means that 8, 9 and 10 are missing.
    const std::vector<Message> missing = recoverer.RecoverAfterDisconnect(7);
    EXPECT_EQ(Numbers(missing), (std::vector{8, 9, 10}));
    for (const Message& message : missing)
        recoverer.PutMessage(message);
    EXPECT_TRUE(recoverer.RecoverAfterDisconnect(10).empty()) << "messages were returned though the server has all";
    EXPECT_EQ(Numbers(recoverer.RecoverAfterDisconnect(9)), std::vector{10}); // the server lacks one after all
}

TEST(MessageRecoverer, SurvivesImpossibleCounts)
{
    constexpr int Lowest = std::numeric_limits<int>::min();
    // Two messages are put in, so 3 is the lowest count that is too high. The extremes of int
    // would show a subtraction that overflows.
    for (const int count : {Lowest, -1, 3, std::numeric_limits<int>::max()}) {
        // A new log for each count, so that the line of an earlier one can't satisfy the check.
        Log::Capture log;
        MessageRecoverer recoverer;
        recoverer.PutMessage(Numbered(1));
        recoverer.PutMessage(Numbered(2));
        EXPECT_TRUE(recoverer.RecoverAfterDisconnect(count).empty()) << count;
        EXPECT_TRUE(log.Contains("THIS SHOULD NEVER HAPPEN")) << count;
        recoverer.UpdateServerMessageCounter(Lowest);
        recoverer.UpdateServerMessageCounter(std::numeric_limits<int>::max());
    }
}

namespace {

// Returns the time-out in seconds after so many tries. `latency` is in milliseconds. In the expression, [T] and [TT]
// are the numbers of the current and of all tries, and [L] is the latency in seconds.
float Evaluate(const std::string& expression, int latency, int tries)
{
    // Without a configured expression the default is used, which here is the one under test. Its
    // 100 tries lie above the number that the tests make.
    TimeoutContext context([latency] { return latency; }, /*configured=*/{},
                           {.maxTries = 100, .timeoutExpression = expression});
    for (int i = 0; i < tries; ++i)
        context.AddTry();
    return context.GetCurrentTimeoutTimeInSec();
}

} // namespace

TEST(Expression, GivesSeconds)
{
    struct Case {
        const char* expression;
        int latency; // milliseconds
        int tries;
        float seconds;
    };
    // Latency is converted first: 1234 ms give 1.234 * 4 = 4.936, so 5 is larger, while 1400 ms
    // give 5.6 and thus 6. With 0.5 as the first argument, 0.7 keeps its decimals and 0.7 * 4
    // gives 2.8.
    for (const Case& c : {Case{"15", 0, 0, 15},
                          {"1 + 2 * 3", 0, 0, 7},
                          {"(1 + 2) * 3 + [TT]", 0, 2, 11},
                          {"Max(5, [L] * 4)", 1234, 0, 5},
                          {"Max(5, [L] * 4)", 1400, 0, 6}, // 5.6 is rounded, as the first argument is whole
                          {"Max(5, [L] * 4) + ([T] * 5)", 0, 2, 15},
                          {"Max(0.5, [L]) * 4", 700, 0, 2.8f},
                          {"0.125 + 0.0", 0, 0, 0.12f},            // the result has two decimals
                          {"Min(2, 2.5) + Min(9, 3.5)", 0, 0, 6}}) // 3.5 is rounded to 4, as 9 is whole
        EXPECT_FLOAT_EQ(Evaluate(c.expression, c.latency, c.tries), c.seconds) << c.expression;
}

TEST(Expression, IsReplacedByTheDefaultIfItCantBeEvaluated)
{
    Log::Capture log;
    for (const char* faulty :
         {"", "5 +", "Max(5)", "[X]", "[L]", "5 5", "99999999999", "99999999999.0", "65536 * 65536", "1.2.3", "-1"}) {
        // "[L]" can be read, but with a latency of 0 it gives 0, which isn't accepted as a
        // time-out. "65536 * 65536" is 2 to the power of 32 and doesn't fit into 32 bits.
        TimeoutContext context([] { return 0; },
                               TimeoutConfiguration{.maxTries = 7, .maxTotalTries = 3, .timeoutExpression = faulty},
                               {.maxTries = 1, .timeoutExpression = "4"});
        // Read before the first evaluation, when the faulty expression hasn't been noticed yet.
        // Asking for the time-out then replaces the whole configuration, so the tries change from
        // 7 to 1.
        EXPECT_EQ(context.GetMaxTries(), 7);
        EXPECT_EQ(context.GetCurrentTimeoutTimeInSec(), 4) << faulty;
        EXPECT_EQ(context.GetMaxTries(), 1) << "the rest of the faulty configuration is still used";
    }
    // A parser that calls itself for each bracket would exhaust the stack here, unless it limits
    // the depth.
    TimeoutContext nested([] { return 0; },
                          TimeoutConfiguration{.maxTries = 1, .timeoutExpression = std::string(100'000, '(')},
                          {.maxTries = 1, .timeoutExpression = "4"});
    EXPECT_EQ(nested.GetCurrentTimeoutTimeInSec(), 4);
}

TEST(TimeoutContext, DefaultTimeoutsGrowWithEachTry)
{
    std::vector<float> firstConnection;
    for (int tries = 0; tries < 4; ++tries)
        firstConnection.push_back(Evaluate("Min(Max(5, [L] * 4) + ([T] * 5), 20)", /*latency=*/0, tries));
    // Without latency, Max gives 5 and each try adds 5, up to the limit of 20.
    EXPECT_EQ(firstConnection, (std::vector<float>{5, 10, 15, 20}));
    float reconnection = 0;
    for (int tries = 0; tries < 33; ++tries) // as often as the game tries it
        reconnection += Evaluate("Min((Max(0.5, [L]) * 4) + ([T] * 3), 20)", /*latency=*/0, tries);
    EXPECT_EQ(reconnection, 597) << "players no longer have just under ten minutes to come back to a match";
}

TEST(ConnectionContext, TimeoutGrowsEachTimeItIsReached)
{
    // [RT] is the number of time-outs so far.
    ConnectionContext context([] { return 0; }, /*configured=*/{}, {"Max(Min(5 * [RT], 15), 5)"});
    std::vector<float> seconds;
    // The time-out is added after each reading, so [RT] runs from 0 to 4. Max lifts the first
    // value from 0 to 5, and Min holds the last, 20, at 15.
    for (int i = 0; i < 5; ++i, context.AddReceiveTimeout())
        seconds.push_back(context.GetCurrentReceiveTimeoutTimeInSec());
    EXPECT_EQ(seconds, (std::vector<float>{5, 5, 10, 15, 15}));
}
