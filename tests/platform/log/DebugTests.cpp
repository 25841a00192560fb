/*
 * Captures the log while Debug and DebugLog write to it, and compares the captured lines. Both
 * switches are static, so each test that changes one sets it back.
 */
#include "platform/log/Debug.h"
#include "platform/log/Log.h"

#include <gtest/gtest.h>

#include <stdexcept>

TEST(Debug, ProductionBuildsWriteNothing)
{
    Log::Capture log;
    Debug::SetProduction(true);
    Debug::LogError("secret");
    Debug::LogException(std::runtime_error("secret"));
    DebugLog::LogError("secret"); // writes into the same log, but can be switched off
    // Left on, this would silence the messages that later tests in the same process expect.
    Debug::SetProduction(false);
    EXPECT_TRUE(log.Lines().empty());
}

TEST(Debug, FillsInPlaceholders)
{
    Log::Capture log;
    Debug::LogFormat("{1} before {0}, {2} stays", {"a", "b"});
    EXPECT_EQ(log.Lines(), std::vector<std::string>{"b before a, {2} stays"});
}

TEST(Debug, SwitchedOffDebugLogStillWritesErrors)
{
    Log::Capture log;
    DebugLog::SetLogging(false);
    DebugLog::Log("chatter");
    DebugLog::LogError("fault");
    DebugLog::SetLogging(true);
    EXPECT_EQ(log.Lines(), std::vector<std::string>{"error: fault"});
}
