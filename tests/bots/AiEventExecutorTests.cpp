/*
 * Runs small bot scripts in a real match and checks how their events are queued, counted, stopped
 * and evaluated. `StartMatch` gives the events to a bot and advances to the player's first turn,
 * after which `TriggerEvents` starts them and `Run` lets match time pass. The scripts leave traces
 * through `Add`, whose stored numbers `Value` reads back, and `Wait` keeps an event busy for a
 * known time. Turn 0 is the player's and turn 1 the bot's, so tests that need the bot's turn let
 * the player lay a word first.
 */
#include "bots/events/AiEventExecutor.h"
#include "platform/log/Log.h"
#include "tests/bots/BotMatch.h"

#include <gtest/gtest.h>

namespace {

using Condition = AIScript::Condition;
using Actions = AIScript::Actions;

// A match against a bot with a script, in which the player does nothing by itself. The test starts the script's events
// by `TestTrigger`, which the match itself doesn't raise. An event runs once, unless it has `m_maxExecutions`.
class Script : public testing::Test {
protected:
    static constexpr auto TestTrigger = AIScript::Trigger::OnBuffTargetSelected;

    // Must come first in a test, since the other helpers use the match and the executor that it
    // sets.
    void StartMatch(std::vector<AIEvent> events)
    {
        AIBehaviour bot;
        // Fixes who begins, so that the turn with index 1 is the bot's in each of these tests.
        bot.m_startOrder = AIBehaviour::StartOrder::PlayerStarts;
        bot.m_AiEvents = std::move(events);
        match.emplace(bot, /*seed=*/1);
        // Replaces the client's own reaction to its turn, so that the turn goes on until a test
        // calls `PlayWord`.
        match->client.onOwnTurn = [] {};
        RunUntilTurn(0);
        // The executor is looked up after the match has been entered and its first turn has begun,
        // as it is a component of the match's scene.
        executor = Scenes::FindComponent<AiEventExecutor>();
    }
    // Steps until the turn with this index has begun and its player can still act. It gives up
    // after 2000 steps, which are 100 seconds of match time, so a turn that never comes can't hang
    // the test.
    void RunUntilTurn(int index)
    {
        const GameFlow& flow = *match->client.flow;
        for (int i = 0; i < 2000 && !(flow.GetCurrentTurn() && flow.GetCurrentTurn()->m_index == index &&
                                      !flow.GetCurrentTurn()->GetPlayer()->IsTurnFinished());
             ++i)
            match->client.Step(0.05);
    }
    void TriggerEvents()
    {
        match->client.Do([&] { executor->TriggerCondition(TestTrigger); });
    }
    // Advances the match in steps of 0.05 seconds, so `Run(1)` takes about 20 steps. Tests leave a
    // margin around the waits of their scripts instead of relying on an exact frame.
    void Run(double seconds)
    {
        for (double time = 0; time < seconds; time += 0.05)
            match->client.Step(0.05);
    }
    // Returns the number that the script has stored under this name: how often `Add` was performed.
    int Value(const std::string& name) const { return executor->GetDictionaryValue(name); }

    static AIAction Wait(float seconds) { return {.m_actionType = Actions::Delay, .m_floatValue = seconds}; }
    // Adds to a number stored under a name. With the default amount of 1, the number tells how
    // often the action was performed.
    static AIAction Add(const std::string& name, int amount = 1)
    {
        return {.m_actionType = Actions::AddValue, .m_intValue = amount, .m_stringValue = name};
    }

    // Declared before `match`, so it records from before the match is created until after it is
    // destroyed.
    Log::Capture log;
    // Optional, because the match needs the bot's script in its constructor, and the script is
    // known only when a test calls `StartMatch`.
    std::optional<BotMatch> match;
    // Belongs to the scene of the match and is not owned here.
    AiEventExecutor* executor = nullptr;
};

} // namespace

// "first" waits a second, and "second" queues behind it, while "unqueued" runs within the trigger
// itself. The limit of 0 keeps "never" from running at all.
TEST_F(Script, RunsQueuedEventsOneAfterTheOtherAndOthersAtOnce)
{
    StartMatch({{.m_trigger = TestTrigger, .m_maxExecutions = 2, .m_actions = {Wait(1), Add("first")}},
                {.m_trigger = TestTrigger, .m_actions = {Add("second")}},
                {.m_queueEvent = false, .m_trigger = TestTrigger, .m_maxExecutions = 9, .m_actions = {Add("unqueued")}},
                {.m_trigger = TestTrigger, .m_maxExecutions = 0, .m_actions = {Add("never")}}});
    TriggerEvents();
    EXPECT_TRUE(executor->IsEventExecuting());
    EXPECT_EQ(Value("unqueued"), 1);
    // Half a second into the wait of one second, the second event must still be held back. After
    // 1.5 seconds both have run and the queue is empty.
    Run(0.5);
    EXPECT_EQ(Value("second"), 0);
    Run(1);
    EXPECT_EQ(Value("first"), 1);
    EXPECT_EQ(Value("second"), 1);
    EXPECT_FALSE(executor->IsEventExecuting());
    // Three more triggers, each with enough time for the wait to end. "first" stops at its limit
    // of 2, and "second" stays at the default limit of 1.
    for (int i = 0; i < 3; ++i) {
        TriggerEvents();
        Run(1.5);
    }
    EXPECT_EQ(Value("first"), 2);
    EXPECT_EQ(Value("second"), 1);
    EXPECT_EQ(Value("never"), 0);
}

// An event counts as executed as soon as it is queued. If it were counted when it starts, the five
// triggers during the first event's wait could queue it five times, and the value would be 5.
TEST_F(Script, CountsRunsThatStillWaitInTheQueue)
{
    StartMatch(
        {{.m_trigger = TestTrigger, .m_actions = {Wait(1)}}, {.m_trigger = TestTrigger, .m_actions = {Add("runs")}}});
    for (int i = 0; i < 5; ++i)
        TriggerEvents();
    Run(2);
    EXPECT_EQ(Value("runs"), 1);
}

// The stopping event is not queued, since it would otherwise wait behind the very event that it
// must stop. Its own actions go on after the stop, as "stopper" shows.
TEST_F(Script, CanStopTheRunningEvents)
{
    StartMatch({{.m_trigger = TestTrigger, .m_actions = {Wait(1), Add("stopped")}},
                {.m_trigger = TestTrigger, .m_actions = {Add("waiting")}},
                {.m_queueEvent = false,
                 .m_trigger = AIScript::Trigger::OnPlayerEmote,
                 .m_actions = {{.m_actionType = Actions::StopCurrentRunningAction}, Add("stopper")}}});
    TriggerEvents();
    // Raised by another trigger than the first two events, so that they are already running and
    // waiting when the stop arrives.
    match->client.Do([&] { executor->TriggerCondition(AIScript::Trigger::OnPlayerEmote, "emote.hello"); });
    Run(2);
    EXPECT_EQ(Value("stopped"), 0);
    EXPECT_EQ(Value("stopper"), 1);
    EXPECT_EQ(Value("waiting"), 0) << "the queue goes on before another event is added";
}

// Actions that can't be performed must not end or block their event. `Add("end")` comes last and
// shows that the script has got past the three before it.
TEST_F(Script, SkipsActionsThatCannotBePerformed)
{
    // There is no placement for the language, no such card and no such step.
    StartMatch({{.m_trigger = TestTrigger,
                 .m_actions = {{.m_actionType = Actions::PlaceTilesOnBoard},
                               {.m_actionType = Actions::RevealBooster, .m_stringValue = "none"},
                               {.m_actionType = Actions::SendTrackingEvent, .m_stringValue = "Step_99"},
                               Add("end")}}});
    TriggerEvents();
    Run(0.2);
    EXPECT_TRUE(log.Contains("Content not translated"));
    EXPECT_EQ(Value("end"), 1);
    EXPECT_FALSE(executor->IsEventExecuting());
}

// The wait of 50 seconds outlasts the 45 seconds that the test lets pass, so the event is still
// running when the board is checked. An empty board then means that the bot was held back.
TEST_F(Script, HoldsBackTheBotsMoveWhileAQueuedEventRuns)
{
    StartMatch({{.m_trigger = AIScript::Trigger::OnTurnStart,
                 .m_conditions = {{.m_condition = Condition::AITurn}},
                 .m_actions = {Wait(50)}}});
    // The player's word ends turn 0, and the start of the bot's turn then triggers the event.
    match->client.Do([&] { match->client.PlayWord(); });
    RunUntilTurn(1);
    Run(45);
    EXPECT_TRUE(match->client.flow->GetGameBoard().FindPlayedTiles().empty()) << "the bot has laid tiles";
    EXPECT_TRUE(executor->IsEventExecuting());
}

// The match has no script, so `CheckCondition` is called directly. The values are chosen for the
// bot's first turn, which has index 1 and number 2.
TEST_F(Script, ChecksConditionsOnTheMatch)
{
    StartMatch(/*events=*/{});
    match->client.Do([&] { match->client.PlayWord(); });
    RunUntilTurn(1);
    const GameFlow& flow = *match->client.flow;
    // The bot leads by 52 - 40 = 12, the limit that the cases for the score difference are built
    // around.
    flow.GetLocalPlayer().SetScore(40);
    flow.GetOpponentPlayer().SetScore(52);

    using enum AIScript::Condition;
    // Each case holds a condition, its value and the expected result. Where a condition compares
    // numbers, cases on both sides of the limit show whether the limit itself counts. For example,
    // a difference of 12 is "below" 12 but not "above" 12.
    const std::tuple<Condition, int, bool> cases[] = {
        {AITurn, 0, true},
        {PlayerTurn, 0, false},
        {TurnNumber, 2, true},      // counts from 1, unlike the turn's index
        {TurnNumberAbove, 2, true}, // despite its name, also holds in this turn itself
        {TurnNumberAbove, 3, false},
        {TurnFilter, 0b010, true}, // a bit for each turn, and this is the second one
        {TurnFilter, 0b101, false},
        {AIAhead, 0, true},
        {PlayerAhead, 0, false},
        {AIStarted, 0, false},
        {PlayerStarted, 0, true},
        {ScoreDiffBetweenPlayersBelow, 12, true}, // despite its name, also holds for this difference itself
        {ScoreDiffBetweenPlayersBelow, 11, false},
        {ScoreDiffBetweenPlayersAbove, 11, true},
        {ScoreDiffBetweenPlayersAbove, 12, false},
        {AIScript::Condition::Random, 0, false}, // percent
        {AIScript::Condition::Random, 100, true},
        {TimeAbove, 30, true}, // seconds that are left
        {TimeBelow, 30, false},
        {NoValidWordOnBoard, 0, true},
        {ValidWordOnBoard, 0, false},
        {CurrentWordScoreBelow, 1, true},           // no word lies on the board
        {ValueEquals, 0, true},                     // as long as the script has stored no value
        {CurrentRunningActionHasEventId, 1, false}, // no event is running
        {static_cast<Condition>(30), 0, false},     // unknown
    };
    match->client.Do([&] {
        for (const auto& [condition, value, expected] : cases)
            EXPECT_EQ(executor->CheckCondition({.m_condition = condition, .m_value = value}), expected)
                << EnumeratorName(condition) << " " << value;
        // The emote arrives as the second argument of the check, as it would from a trigger.
        // Without that argument the condition must fail.
        const AICondition greeting{.m_condition = EmoteEquals, .m_stringValue = "emote.hello"};
        EXPECT_TRUE(executor->CheckCondition(greeting, "emote.hello"));
        EXPECT_FALSE(executor->CheckCondition(greeting));
        EXPECT_FALSE(executor->CheckCondition({.m_condition = EmoteEquals}))
            << "the condition names no emote, but holds when there is none";
    });
}

// The first event performs its five actions in one go, and the second makes the bot give up its
// turn without a word.
TEST_F(Script, PerformsActionsThatNoBotOfTheGameUses)
{
    // Letters with the x and y of their squares, of which only the first has a bonus.
    const LocalicedTilePlacement placement{Language::en, {{"C", 1, 0}, {"A", 4, 4}, {"B", 5, 4}}};
    StartMatch({{.m_trigger = TestTrigger,
                 .m_actions = {{.m_actionType = Actions::ShuffleTiles},
                               {.m_actionType = Actions::SetFirstAidWord, .m_localicedTiles = {placement}},
                               {.m_actionType = Actions::HighlightEmote},
                               {.m_actionType = Actions::HighlightBonusSquares},
                               {.m_actionType = Actions::RemoveHighlightOnBonusSquaresExcept,
                                .m_localicedTiles = {placement}}}},
                {.m_trigger = AIScript::Trigger::OnTurnStart,
                 .m_conditions = {{.m_condition = Condition::AITurn}},
                 .m_actions = {Wait(1), {.m_actionType = Actions::SkipSolutionPlacement}}}});
    GameFlow& flow = *match->client.flow;
    // `const auto` keeps a copy of the bot's tiles in their old order, to compare with the order
    // after the shuffle. The fixed seed of the match makes the new order the same in each run.
    const auto before = flow.GetOpponentPlayer().GetPlayerHand().GetAllTiles();
    TriggerEvents();
    Run(1);
    EXPECT_NE(flow.GetOpponentPlayer().GetPlayerHand().GetAllTiles(), before);
    EXPECT_EQ(flow.GetWordOveride(), "CAB");
    const auto isHighlighted = [](const Ref<BoardSquare>& square) {
        return square->GetObject().GetLayer() == "_MaskedUI";
    };
    // The bonus squares are highlighted first, and then the highlight is removed except on the
    // squares of the placement. Of these, just (1, 0) has a bonus, so one remains.
    EXPECT_EQ(std::ranges::count_if(flow.GetGameBoard().FindAllBonusSquares(), isHighlighted), 1);

    match->client.Do([&] { match->client.PlayWord(); });
    RunUntilTurn(2);
    // Moves are recorded when a turn ends, so entry 1 is the bot's turn. `at` throws if that turn
    // hasn't ended.
    EXPECT_EQ(match->moves.at(1).word, "") << "the bot has laid a word though the script skips it";
}
