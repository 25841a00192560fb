/*
 * Plays boosters written as short JSON stages in a simulated match and checks what becomes of
 * tiles, scores, squares, the clock and effects. The fixture wraps the stages in an
 * ExecutableBooster and hands it to the match's BoosterExecutor; the run then advances as the test
 * runs the match's world, so waits are simulated time. Many of these times fall just before or
 * just after an expected moment, so changing one shifts what the next check sees. Two tests go
 * round the executor: one asks a target step directly for its picks, the other sets up an effect
 * by hand.
 */
#include "boosters/BoosterExecutor.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "boosters/effects/BaseEffect.h"
#include "boosters/steps/BoosterAutomaticTargetStep.h"
#include "boosters/steps/BoosterUserSelectedTargetStep.h"
#include "match/board/BoardEffectLoader.h"
#include "match/clock/TurnTimer.h"
#include "match/state/ExecutableBooster.h"
#include "match/tiles/ActiveLetterTileModifier.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"
#include "tests/support/AuthoredFiles.h"
#include "tests/support/MatchOfTest.h"
#include "words/solver/FoundSolution.h"

#include <gtest/gtest.h>

// An effect that does nothing. Boosters can set its properties "height" and "number".
class EffectOfTest : public BaseEffect {
    // The effect takes the discarded tiles as its targets, which is why a booster with DiscardTile
    // gets one instance per tile when it asks for OneForEachEffectTarget.
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::DiscardedTile; }

public:
    float height = 1;
    int count = 1;
    PUBLISH(EffectOfTest, BaseEffect)
    SET_BY_BOOSTERS(EffectOfTest, height, ("number", count))
};
REGISTER_COMPONENT(EffectOfTest)

namespace {

// Adds the template "TestEffect" to those of the game.
struct FilesOfTest {
    // Runs after both members are set, when Resources::Folder() must already be another folder
    // than gameResources. The game's templates and clips are linked in as the subfolder "game",
    // beside the template of the test.
    FilesOfTest()
    {
        for (const char* folder : {"templates", "clips"}) {
            std::filesystem::create_directories(Resources::Folder() / folder);
            std::filesystem::create_directory_symlink(gameResources / folder, Resources::Folder() / folder / "game");
        }
    }
    // Must stay above `files`, as members are initialised in the order of their declaration. The
    // canonical path is absolute, which the links need: a relative target would be looked up from
    // the folder of the link.
    std::filesystem::path gameResources = std::filesystem::canonical(Resources::Folder());
    AuthoredFiles files{{"templates/TestEffect.json", R"({"components": [{"type": "EffectOfTest"}]})"}};
};

// The members depend on those above them: the files are in place before the match is built, and
// the executor is that of the match's flow. Destruction goes the other way.
struct BoosterRunTest : testing::Test {
    FilesOfTest files;
    MatchOfTest match{{"CAT", "CATS", "SCAT", "AT", "TA", "CABBAGE"}};
    BoosterExecutor& executor = BoosterExecutor::Of(match.flow);

    // Returns a booster that runs these stages when it is played.
    static std::shared_ptr<ExecutableBooster> Make(std::string_view stages)
    {
        std::string error;
        // The stages go into a single event without an eventType. It runs for OnActivete, which
        // Start and Play ask for, but not for OnTurnEnd. The text may hold several stages,
        // separated by commas.
        const auto booster = ReadJson<Booster>(
            R"({"boosterInternalName": "test", "boosterEvents": [{"eventStages": [)" + std::string(stages) + "]}]}",
            &error);
        EXPECT_EQ(error, "");
        const auto record = std::make_shared<ExecutableBooster>();
        // The record gets a mutable copy of its own, so a test can still change the definition
        // through GetBooster(), for example its animationDuration.
        record->SetBooster(std::make_shared<Booster>(*booster));
        record->m_seed = 7; // any
        return record;
    }
    void Start(const std::shared_ptr<ExecutableBooster>& record)
    {
        // The result isn't checked and no time is run here, so the caller must run the world
        // before it looks at the outcome.
        executor.ExecuteBooster(record, BoosterEventType::OnActivete, /*executedByLocalPlayer=*/true,
                                /*executedByBot=*/false);
    }
    // Runs the stages, and waits until the booster's animation is over.
    std::shared_ptr<ExecutableBooster> Play(std::string_view stages, bool byLocalPlayer = true)
    {
        const auto record = Make(stages);
        EXPECT_TRUE(
            executor.ExecuteBooster(record, BoosterEventType::OnActivete, byLocalPlayer, /*executedByBot=*/false));
        // Waits for the executor alone. Delayed effects may still be to come, so the tests of
        // effects run the world further after this.
        EXPECT_TRUE(match.world.RunUntil([&] { return !executor.IsBoosterExecuting(); }));
        return record;
    }
    std::shared_ptr<ExecutableBooster> PlayAsOpponent(std::string_view stages)
    {
        return Play(stages, /*byLocalPlayer=*/false);
    }
    std::string ScoresOfHand() const
    {
        std::string scores;
        for (const auto& tile : match.hand.GetAllTiles())
            scores += (scores.empty() ? "" : " ") + std::to_string(tile->m_score);
        return scores;
    }
    // Searches the scene, so effects of earlier plays are counted too until they are destroyed.
    static std::vector<EffectOfTest*> Effects() { return Scenes::FindComponents<EffectOfTest>(); }
};

} // namespace

TEST_F(BoosterRunTest, PicksTargetsByTheRulesOfAStage)
{
    // Ids rise as tiles are dealt, so by id the order is B, A, G, E, T. The shuffle changes the
    // slots but not the ids, which tells the two orders apart.
    for (const char16_t letter : std::u16string_view(u"BAGET"))
        match.Deal(letter);
    match.hand.Shuffle(/*raiseTile=*/false);
    match.LayLocked(0, 0, 'O');
    match.LayLocked(1, 0, 'N');
    // Returns the letters of the tiles that a stage with this target picks.
    const auto pick = [&](std::string_view target) {
        // Nothing is played here: the step is only asked for its targets, so the tiles stay as
        // they are between calls.
        const auto record = Make(R"({"target": )" + std::string(target) + "}");
        const BoosterExecutionWrapper wrapper{.executableBooster = record, .executedByLocalPlayer = true};
        std::string letters;
        for (const auto& picked :
             BoosterAutomaticTargetStep(record->GetBooster()->boosterEvents[0].eventStages[0].target, wrapper)
                 .GetBoosterTargets(record->m_seed))
            letters += static_cast<char>(std::get<Ref<ActiveLetterTile>>(picked)->GetTile()->m_letter);
        return letters;
    };
    EXPECT_EQ(pick(R"({"targetMask": "PlayerHand", "targetCount": 2})"), "BA")
        << "the tiles with the lowest ids must come first, whatever their slots";
    EXPECT_EQ(pick(R"({"targetMask": "PlayerHand", "targetFilter": "Vowel", "targetCount": 1})"), "E")
        << "a filter must reverse the order";
    EXPECT_EQ(pick(R"({"targetMask": "PlayerHand", "targetFilter": "Consonant", "automaticTargetType": "All"})"),
              "TGB");
    // The full order is O, N, B, A, G, E, T, although the mask names the hand first. Reversed and
    // cut to six, this gives T, E, G, A, B, N and leaves out O.
    EXPECT_EQ(pick(R"({"targetMask": ["PlayerHand", "BoardTile"], "automaticTargetType": "Last", "targetCount": 6})"),
              "TEGABN")
        << "the board's tiles must come before those of the hand, all in reverse order";
    // With "And" the count applies to each part of the mask, so a count of 1 gives two tiles here.
    EXPECT_EQ(pick(R"({"targetMask": ["PlayerHand", "BoardTile"], "targetOptions": "And", "targetCount": 1})"), "OB")
        << "one tile must come from the board, and one from the hand";
    EXPECT_EQ(pick(R"({"targetMask": "PlayerHand", "automaticTargetType": "Next", "targetCount": 1})"), "")
        << "this type must pick nothing: no booster uses it";
    // Asks for more tiles than the hand has. The order is random, so the set checks which tiles
    // were picked, and the length that none came twice.
    const std::string all = pick(R"({"targetMask": "PlayerHand", "automaticTargetType": "Random", "targetCount": 9})");
    EXPECT_EQ(std::set(all.begin(), all.end()), (std::set{'A', 'B', 'E', 'G', 'T'}));
    EXPECT_EQ(all.size(), 5u);
}

TEST_F(BoosterRunTest, ChangesScores)
{
    // Returns the scores of the hand after the action. Before, they are 5, -5 and 1.
    const auto after = [&](std::string_view action) {
        // Each call starts from a new hand, so the result of one action doesn't carry over into
        // the next.
        for (const auto& tile : match.hand.GetAllActiveLetterTiles())
            tile->DiscardTile(ActiveLetterTile::AnimationOptions::Destroy);
        for (const int score : {5, -5, 1})
            match.Deal('X', score);
        Play(R"({"target": {"targetMask": "PlayerHand", "automaticTargetType": "All"}, "actions": {"actionType": )" +
             std::string(action) + "}}");
        return ScoresOfHand();
    };
    EXPECT_EQ(after(R"("SetScore", "amount": 3)"), "3 3 3");
    EXPECT_EQ(after(R"("AddScore", "amount": 3)"), "8 -2 4");
    EXPECT_EQ(after(R"("MultiplyScore", "amount": 3)"), "15 -15 3");
    // Division rounds towards zero: -5 / 2 gives -2, and 1 / 2 gives 0.
    EXPECT_EQ(after(R"("DivideScore", "amount": 2)"), "2 -2 0");
    EXPECT_EQ(after(R"("DivideScore", "amount": 0)"), "5 -5 1");
    EXPECT_EQ(after(R"("SetScoreRandom", "amount": 2)"), "2 2 2");
    // The first tile gets 5 - 5 + 1 = 1, the second 1 - 5 + 1 = -3 and the third 1 - 3 + 1 = -1.
    // The sum includes the old score of the tile itself.
    EXPECT_EQ(after(R"("SetScoreToSumOfHand")"), "1 -3 -1") << "each tile must count the new scores of those before it";
    EXPECT_EQ(after(R"("StealTile")"), "5 -5 1") << "this action must do nothing";
    // "PlayerHand" means the hand of whoever plays the booster. The local player still has three
    // tiles here, but the opponent has none.
    PlayAsOpponent(R"({"target": {"targetMask": "PlayerHand", "automaticTargetType": "All"},
                       "actions": {"actionType": "PlayerScoreRemoveScore", "amount": 4}})");
    EXPECT_EQ(match.opponent.GetScore(), 0) << "the opponent has lost points for tiles that they don't have";
}

TEST_F(BoosterRunTest, BoostersWaitForEachOther)
{
    match.Deal('A');
    std::vector<std::string> finished;
    executor.FinishedExecutingBoosterSteps.Add(
        &match.table, [&](BoosterExecutionWrapper& run) { finished.push_back(run.executableBooster->m_boosterName); });
    const auto first = Make(R"({"target": {"targetMask": "PlayerHand", "automaticTargetType": "All"},
                                "actions": {"actionType": "CopyTile"}})");
    const auto second = Make(R"({"target": {"targetMask": "PlayerHand", "automaticTargetType": "All"},
                                 "actions": {"actionType": "AddScore", "amount": 1}})");
    first->m_boosterName = "first";
    // The queue is held until this animation is over, so its two seconds decide when the second
    // booster may begin.
    first->GetBooster()->animationDuration = 2;
    second->m_boosterName = "second";
    Start(first);
    Start(second);
    EXPECT_FALSE(executor.ExecuteBooster(first, BoosterEventType::OnTurnEnd, /*executedByLocalPlayer=*/true,
                                         /*executedByBot=*/false))
        << "a booster that does nothing at the end of turns was queued";
    // At 1.9 seconds the first booster has copied the tile and finished its steps, but its
    // animation still holds back the second.
    match.world.Run(1.9);
    EXPECT_EQ(finished, std::vector<std::string>{"first"});
    EXPECT_EQ(ScoresOfHand(), "1 1");
    // Now 2.4 seconds have passed. The copied tile has gained a point too, so the second booster
    // picks its targets when it runs and not when it is queued.
    match.world.Run(0.5);
    EXPECT_EQ(finished, (std::vector<std::string>{"first", "second"}));
    EXPECT_EQ(ScoresOfHand(), "2 2");
    EXPECT_FALSE(executor.IsBoosterExecuting());
}

// The end of a turn waits for the boosters, so the player must not be able to hold it up by choosing nothing.
TEST_F(BoosterRunTest, TheEndOfATurnEndsAllChoices)
{
    ActiveLetterTile& chosen = match.Deal('A');
    match.Deal('B');
    chosen.SetDraggable(true);
    const std::string stage =
        R"({"target": {"targetMask": "PlayerHand", "targetType": "UserSelected", "targetCount": 2},
                                  "actions": {"actionType": "AddScore", "amount": 1}})";
    // Three choices lie ahead: two stages of one booster, and one of a booster that waits behind
    // it.
    const auto record = Make(stage + ", " + stage), waiting = Make(stage);
    Start(record);
    Start(waiting);
    match.world.Run(1);
    // This is one of the two tiles asked for, so the choice stays open. Meanwhile the tile can't
    // be dragged.
    chosen.OnClick(chosen);
    EXPECT_FALSE(chosen.IsDraggable());
    match.world.Run(60);
    EXPECT_TRUE(executor.IsBoosterExecuting()) << "the choice of the second tile has ended by itself";

    // The match calls this function at the end of a turn. Despite its name, it ends only the choices.
    const RunningSequence cancelling = executor.StartSequence(executor.CancelAllExecutingBoosters());
    // All three choices must end within this second, also those that had not begun.
    match.world.Run(1);
    EXPECT_FALSE(cancelling.IsRunning());
    EXPECT_FALSE(executor.IsBoosterExecuting());
    // The first stage gave the chosen tile 1 + 1 = 2. The choices after it ended empty and added
    // nothing.
    EXPECT_EQ(ScoresOfHand(), "2 1") << "the tile that was chosen in time must count";
    EXPECT_TRUE(chosen.IsDraggable());
    EXPECT_FALSE(chosen.OnClick.HasSubscribers());
}

TEST_F(BoosterRunTest, ARunWithoutAChoiceIsAborted)
{
    ActiveLetterTile& tile = match.Deal('A');
    std::vector<bool> aborted;
    executor.FinishedExecutingBoosterSteps.Add(
        &executor, [&](const BoosterExecutionWrapper& wrapper) { aborted.push_back(wrapper.IsAborted()); });
    const auto record = Make(R"({"target": {"targetMask": "PlayerHand", "targetType": "UserSelected"},
                                 "actions": {"actionType": "DrawTile", "amount": 1}})");
    Start(record);
    for (int click = 0; click < 2; ++click) { // the second click deselects the tile, which completes an empty choice
        match.world.Run(0.5);
        // Checked before each click, so the first one, which selects the tile, must not end the
        // choice by itself.
        EXPECT_EQ(aborted, std::vector<bool>());
        tile.OnClick(tile);
    }
    match.world.Run(0.5);
    EXPECT_EQ(aborted, std::vector{true});
    // DrawTile would have made it two tiles: an aborted run must not perform its actions.
    EXPECT_EQ(match.hand.GetNumberOfTilesInHand(), 1);
}

TEST_F(BoosterRunTest, TwoFingersAtOnceChooseOnlyOneTarget)
{
    ActiveLetterTile &first = match.Deal('A'), &second = match.Deal('B');
    BoardSquare &square = match.board.GetSquare(2, 2), &next = match.board.GetSquare(3, 2);
    // Runs a stage without actions, as the chosen targets are the result. `touch` makes both
    // touches with no simulated time between them, so the second arrives before the world has
    // moved on from the first.
    const auto choose = [&](const std::string& mask, const auto& touch) {
        const auto record =
            Make(R"({"target": {"targetType": "UserSelected", "targetCount": 1, "targetMask": ")" + mask + R"("}})");
        Start(record);
        match.world.Run(0.5);
        touch();
        match.world.Run(0.5);
        EXPECT_FALSE(executor.IsBoosterExecuting()) << mask;
        return record->m_targets;
    };
    const auto press = [](BoardSquare& pressed) { pressed.GetObject().GetComponent<ClickableItem>()->OnDown(); };
    EXPECT_EQ(choose("PlayerHand", [&] { first.OnClick(first), second.OnClick(second); }),
              std::vector<BoosterTargetObject>{Ref(first)});
    EXPECT_EQ(choose("EmptyBoardSlot", [&] { press(square), press(next); }),
              std::vector<BoosterTargetObject>{Ref(square)});
}

TEST_F(BoosterRunTest, ThePlayerChoosesFromEachHand)
{
    ActiveLetterTile &own = match.Deal('A'), &ownToo = match.Deal('B');
    constexpr int32_t NoId = -1, NoOwner = 0; // the bag sets id and owner
    // Deal fills the hand of the local player, so the opponent's tile is made and added
    // separately.
    ActiveLetterTile& others =
        match.bag.InstantiateNewTile(match.opponent, std::make_shared<Tile>(u'C', /*score=*/1, NoId, NoOwner));
    match.opponent.GetPlayerHand().AddToHand(others);
    const auto record = Make(R"({"target": {"targetMask": ["PlayerHand", "OpponentHand"], "targetOptions": "And",
                                            "targetType": "UserSelected", "targetCount": 1}})");
    Start(record);
    // The selection goes from {A} to {A, B} to {B}. Two tiles of one hand don't complete it, as
    // "And" needs a tile from each hand.
    for (ActiveLetterTile* clicked : {&own, &ownToo, &own}) { // the third click deselects the first tile
        clicked->OnClick(*clicked);
        match.world.Run(0.5);
        ASSERT_TRUE(executor.IsBoosterExecuting());
    }
    others.OnClick(others);
    match.world.Run(0.5);
    EXPECT_FALSE(executor.IsBoosterExecuting());
    EXPECT_EQ(record->m_targets, (std::vector<BoosterTargetObject>{Ref(ownToo), Ref(others)}))
        << "the other device gets other targets";
}

TEST_F(BoosterRunTest, MovesBonusesToRowsAndColumnsOfTheirOwn)
{
    Play(
        R"({"target": {"targetMask": "BoardBonus", "targetCount": 5}, "actions": {"actionType": "RandomizeBonusPosition"}})");
    // The template still gives the original layout after the play, so comparing it with the live
    // squares shows where bonuses have gone.
    const auto before = match.board.GetBoardTemplate();
    std::set<int> columns, rows;
    int bonuses = 0, received = 0; // `received`: squares that had no bonus before
    for (const Ref<BoardSquare>& square : match.board.GetAllBoardSquares()) {
        const bool hasBonus = square->GetLetterMultiplier() > 1 || square->GetWordMultiplier() > 1;
        bonuses += hasBonus;
        // A bonus on a square that had one before may never have moved, so only squares that used
        // to be normal tell about moved bonuses.
        if (!hasBonus || before.GetSquareType(square->GetX(), square->GetY()) != BoardTemplate::SquareType::Normal)
            continue;
        columns.insert(square->GetX());
        rows.insert(square->GetY());
        ++received;
    }
    EXPECT_EQ(bonuses, 24) << "the board must have as many bonuses as before";
    EXPECT_GE(received, 3) << "of five bonuses, at most two may have moved to squares that had one before";
    // A set drops duplicates: bonuses in columns 1, 3, 3 and 5 would give size 3 instead of 4.
    EXPECT_EQ(columns.size(), received) << "two moved bonuses are in one column";
    EXPECT_EQ(rows.size(), received) << "two moved bonuses are in one row";
}

TEST_F(BoosterRunTest, RemovesStonesAndWordsWhoseBonusesThenCountAgain)
{
    BoardSquare& stone = match.board.GetSquare(0, 0);
    BoardEffectLoader::Instance()->InstantiateStone(stone);
    match.Lay(1, 0, 'A');
    // The move is put together by hand, so that the board has a played word consisting of this one
    // square.
    MoveResult move(/*isLocalPlayer=*/true, /*isValid=*/true, /*score=*/1);
    move.SetPlayedPositions({match.board.GetSquare(1, 0)});
    match.board.LockInSubmission(move);
    EXPECT_EQ(match.board.GetSquare(1, 0).GetWordMultiplier(), 1) << "the word must use up the bonus of its square";
    Play(
        R"({"target": {"targetMask": "BoardBlockers", "automaticTargetType": "All"}, "actions": {"actionType": "RemoveRock"}},
            {"target": {"targetMask": "BoardWord", "automaticTargetType": "All"}, "actions": {"actionType": "RemovePlayedWord"}})");
    EXPECT_FALSE(stone.IsBlocked());
    EXPECT_FALSE(match.board.GetSquare(1, 0).IsFilled());
    // The multiplier is 1 while the word is locked in, and 3 again once it is removed.
    EXPECT_EQ(match.board.GetSquare(1, 0).GetWordMultiplier(), 3) << "the square has lost its bonus";
    EXPECT_TRUE(match.board.GetAllMoveResults().empty());
}

TEST_F(BoosterRunTest, TimeIsTakenFromALaterTurn)
{
    constexpr double UntilClockHasChanged = 1.1; // seconds after the turn's beginning
    const TurnTimer& timer = match.flow.GetTurnTimer();
    // Together they ask for 80 seconds, more than the 65 that may be taken. The stage has no
    // target, as the action is aimed at a turn.
    for (const char* seconds : {"-50", "-30"})
        Play(R"({"actions": {"actionType": "ModifyTimeTurn", "turn": 1, "amount": )" + std::string(seconds) + "}}");
    // In milliseconds. Later turns are compared with this value, so the checks rely on BeginTurn
    // leaving the end time where it was.
    const int64_t end = timer.GetEndTime();
    match.world.Run(2);
    EXPECT_EQ(timer.GetEndTime(), end) << "the current turn has lost time";
    match.BeginTurn(1);
    match.world.Run(UntilClockHasChanged);
    EXPECT_EQ(timer.GetEndTime(), end - 65'000) << "only 65 seconds must be removed, the length of the longest turn";
    match.BeginTurn(2);
    match.world.Run(UntilClockHasChanged);
    EXPECT_EQ(timer.GetEndTime(), end - 65'000) << "time was removed a second time";
}

TEST_F(BoosterRunTest, SuggestsARequestedWordOnceOrElseTheBest)
{
    // Returns the word that the booster lays; "" if it finds none. The amount 0 asks for the requested word, and -1 for
    // the best.
    const auto suggest = [&](const char* amount) {
        // Tiles that an earlier suggestion laid must be back in the hand, or the next search would
        // lack them.
        match.board.ReturnTilesToHand();
        const auto record = Play(R"({"target": {"targetMask": "PlayerHand", "targetType": "AutomaticSendTargets",
            "automaticTargetType": "All"}, "actions": {"actionType": "SuggestWord", "amount": )" +
                                 std::string(amount) + "}}");
        // The booster leaves the solution as its first target; without targets, no word was found.
        return record->m_targets.empty() ? ""
                                         : std::get<std::shared_ptr<const FoundSolution>>(record->m_targets.at(0))
                                               ->GetExpectedMoveResult()
                                               ->GetWord();
    };
    EXPECT_EQ(suggest("-1"), ""); // the hand is empty
    for (const char16_t letter : std::u16string_view(u"CATS"))
        match.Deal(letter, /*score=*/2);
    // The request is in lower case and must still match "TA".
    match.flow.SetWordOveride("ta");
    EXPECT_EQ(suggest("0"), "TA");
    EXPECT_EQ(match.board.FindPlayedTiles().size(), 2u);
    EXPECT_EQ(match.flow.GetWordOveride(), "") << "the request was kept for the next booster";
    const std::string best = suggest("-1");
    EXPECT_TRUE(best == "CATS" || best == "SCAT") << best;

    // With its bonus for a long move, "CABBAGE" beats short words with the T on the board, which is worth 40.
    match.board.ReturnTilesToHand();
    for (const auto& tile : match.hand.GetAllActiveLetterTiles())
        tile->DiscardTile(ActiveLetterTile::AnimationOptions::Destroy);
    for (const char16_t letter : std::u16string_view(u"CABBAGE"))
        match.Deal(letter);
    match.LayLocked(4, 0, u'T', /*score=*/40);
    EXPECT_EQ(suggest("-1"), "CABBAGE");
}

TEST_F(BoosterRunTest, AWordThatIsFoundAfterTheTurnIsNotLaid)
{
    for (const char16_t letter : std::u16string_view(u"CATS"))
        match.Deal(letter);
    // Ends the turn as soon as a tile lands, which is after the word was found but before the
    // booster is done with it. Further placements would just set the same index.
    match.board.OnTilePlaced.Add(&match.player, [this](BoardSquare&, ActiveLetterTile&) {
        match.flow.GetGameState().m_currentTurnIndex = 1; // the room has ended the turn
    });
    const auto record = Play(R"({"target": {"targetMask": "PlayerHand", "targetType": "AutomaticSendTargets",
        "automaticTargetType": "All"}, "actions": {"actionType": "SuggestWord", "amount": -1}})");
    // Shows that a tile was placed at all. Without this, the checks below would also pass if the
    // search had found nothing.
    EXPECT_EQ(match.flow.GetGameState().m_currentTurnIndex, 1) << "no word was found";
    EXPECT_TRUE(match.board.FindPlayedTiles().empty());
    EXPECT_EQ(match.hand.GetNumberOfTilesInHand(), 4);
}

TEST_F(BoosterRunTest, PendingTilesReturnToTheHandAndCanBeChosen)
{
    const auto record = Make(R"({"target": {"targetMask": "PlayerHand", "targetType": "UserSelected", "targetCount": 3,
                                            "returnTilesToHand": true}, "actions": {"actionType": "CopyTile"}})");
    EXPECT_FALSE(executor.CanBoosterBeExecuted(record)) << "there is no tile to choose";
    // Lies on the board without being locked. Because of returnTilesToHand, it counts as a
    // candidate even before the booster has started.
    ActiveLetterTile& tile = match.Lay(0, 0, 'A');
    EXPECT_TRUE(executor.CanBoosterBeExecuted(record));
    Start(record);
    match.world.Run(1);
    EXPECT_TRUE(tile.IsInHand());
    tile.OnClick(tile); // the only candidate, so the choice is complete
    match.world.Run(1);
    EXPECT_FALSE(executor.IsBoosterExecuting());
    EXPECT_EQ(ScoresOfHand(), "1 1");
}

TEST_F(BoosterRunTest, CopiesOnlyAPlayedCardThatCouldBePlayed)
{
    const auto mirror = Make(R"({"target": {"targetMask": "OpponentBoosters", "automaticTargetType": "All"},
                                 "actions": {"actionType": "ActivateBoosterCopy"}})");
    // Gives the opponent a card for the record's booster. The card's own record gets the
    // definition directly, so no lookup by the name "test" is needed.
    const auto addCard = [&](const std::shared_ptr<ExecutableBooster>& record) -> BoosterCard& {
        BoosterCard& card = BoosterCardManager::Of(match.opponent).MaterializeBooster(record->GetBooster());
        card.GetExecutableBooster()->SetBooster(record->GetBooster());
        return card;
    };
    EXPECT_FALSE(executor.CanBoosterBeExecuted(mirror)) << "there is no card to copy";
    BoosterCard& copied = addCard(Make(R"({"target": {"targetMask": "PlayerHand", "automaticTargetType": "All"},
                                           "actions": {"actionType": "AddScore", "amount": 1}})"));
    // Gives the copied booster a target, so that the refusal below can only come from the card not
    // having been played.
    match.Deal('A');
    EXPECT_FALSE(executor.CanBoosterBeExecuted(mirror)) << "a card that wasn't played could be copied";
    copied.SetBoosterAsActivated();
    EXPECT_TRUE(executor.CanBoosterBeExecuted(mirror));
    addCard(mirror).SetBoosterAsActivated(); // a card that copies must not be copied itself
    Start(mirror);
    match.world.Run(1);
    EXPECT_FALSE(executor.IsBoosterExecuting());
    // The copy acts on the hand of the one who plays it, and adds its point once: 1 + 1 = 2.
    EXPECT_EQ(ScoresOfHand(), "2");
    match.hand.GetAtIndex(0)->DiscardTile(ActiveLetterTile::AnimationOptions::Destroy);
    EXPECT_FALSE(executor.CanBoosterBeExecuted(mirror)) << "the copied card has no targets";
}

TEST_F(BoosterRunTest, EffectsAppearInTimeWithTheirTargetsAndProperties)
{
    for (int i = 0; i < 3; ++i)
        match.Deal('A');
    // The first effect makes one instance per discarded tile, half a second apart. The second is
    // for plays by the opponent, and the third posts a sound.
    const std::string stage = R"({"target": {"targetMask": "PlayerHand", "automaticTargetType": "All"},
        "actions": [{"actionType": "DiscardTile"}], "effects": [
        {"effectTemplate": "TestEffect", "instaceCount": "OneForEachEffectTarget", "delayPerInstance": 0.5,
         "templateProperties": [{"propertyName": "height", "value": 3}, {"propertyName": "number", "value": "many"},
                                {"propertyName": "unknown", "value": 1}]},
        {"effectTemplate": "TestEffect", "playerFilter": "OpponentPlayer"},
        {"effectTemplate": "BoosterSoundEffect", "delay": 0.2,
         "templateProperties": [{"propertyName": "soundEffectKey", "value": "BOOSTER_GLOW"}]}]})";
    Play(stage);
    match.world.Run(0.3); // effects begin 0.4 seconds after the card was played
    EXPECT_TRUE(Effects().empty());
    match.world.Run(0.2);
    // The instances are due at 0.4, 0.9 and 1.4 seconds, so only the first is there after 0.5. The
    // sound is due at 0.4 + 0.2 = 0.6.
    ASSERT_EQ(Effects().size(), 1u);
    EXPECT_EQ(Effects()[0]->height, 3);
    // "many" doesn't fit the int, so the default stays. The property "unknown" has no field and
    // must not disturb the others.
    EXPECT_EQ(Effects()[0]->count, 1) << "a text has changed a number";
    EXPECT_EQ(Effects()[0]->targets.size(), 1u);
    EXPECT_TRUE(Effects()[0]->IsLocalPlayer());
    EXPECT_EQ(Audio::CountPosted("BOOSTER_GLOW"), 0);
    match.world.Run(1.1);
    EXPECT_EQ(Effects().size(), 3u) << "each discarded tile must have an effect";
    EXPECT_EQ(Audio::CountPosted("BOOSTER_GLOW"), 1);

    PlayAsOpponent(stage);
    match.world.Run(2.5);
    // The three effects of the first play are still in the scene, so the opponent's play takes the
    // count from 3 to 4.
    EXPECT_EQ(Effects().size(), 3u) << "an effect is shown before the opponent's card has flown in";
    match.world.Run(0.3);
    EXPECT_EQ(Effects().size(), 4u) << "only the effect for the opponent must appear, as they have no tiles";
}

TEST_F(BoosterRunTest, EffectGroupsDelayTheirEffectsByType)
{
    for (int i = 0; i < 4; ++i)
        match.Deal('A');
    // Returns when the effects of a group with this type of delay appear: in frames of 0.05 seconds since the first
    // one.
    const auto delays = [&](std::string_view type) {
        // The effects of the previous call must be gone, or they would be counted as found in the
        // first frame.
        for (EffectOfTest* effect : Effects())
            effect->GetObject().Destroy();
        Play(R"({"target": {"targetMask": "PlayerHand", "automaticTargetType": "All"}, "effectGroups": {"delay": 1,
             "delayPerInstance": 0.2, "dampening": 0.5, "totalTime": 4, "curve": [[0, 0], [1, 1]], "effects":
             {"effectTemplate": "TestEffect"}, "delayType": ")" +
             std::string(type) + "\"}}");
        match.world.Run(1.95); // the group begins after 2 seconds, of which its own delay is one
        std::vector<int> found;
        for (int frame = 0; frame < 90; ++frame) {
            match.world.Step(0.05);
            // Several effects can appear in one frame. Each gets its own entry, as in the two
            // zeros expected for "DelayCurve".
            while (found.size() < Effects().size())
                found.push_back(frame);
        }
        if (!found.empty()) found.front() = 0; // may be a few frames late
        return found;
    };
    const auto isNear = [](const std::vector<int>& found, std::vector<int> wanted) {
        if (found.size() != wanted.size()) return false;
        for (size_t i = 0; i < found.size(); ++i)
            if (std::abs(found[i] - wanted[i]) > 1) return false;
        return true;
    };
    EXPECT_TRUE(isNear(delays("Linear"), {0, 4, 8, 12}));
    // The gaps are 4, 2 and 1 frames, so the effects appear at 0, 4, 4 + 2 = 6 and 6 + 1 = 7.
    EXPECT_TRUE(isNear(delays("Dampen"), {0, 4, 6, 7}));       // each gap is half as long as the one before
    // For four effects the curve is read at 0, 1/4, 2/4 and 3/4. Times the totalTime of 4 seconds,
    // this gives 0, 1, 2 and 3 seconds, which are 0, 20, 40 and 60 frames.
    EXPECT_TRUE(isNear(delays("Curve"), {0, 20, 40, 60}));     // the curve gives the moment of each effect
    // Here the values 0, 1 and 2 seconds are gaps that add up: 0, 0 + 0, 0 + 20 and 20 + 40
    // frames.
    EXPECT_TRUE(isNear(delays("DelayCurve"), {0, 0, 20, 60})); // the curve gives the gaps
}

// On the blackboard, the steps of a booster leave values for its effects.
TEST_F(BoosterRunTest, EffectsReadPropertiesFromTheBlackboard)
{
    auto& effect = SceneObject::Create("effect").AddComponent<EffectOfTest>();
    constexpr int32_t AnySeed = 1;
    effect.executionState =
        std::make_shared<BoosterExecutionState>(AnySeed, /*executedByLocalPlayer=*/true, /*wrapper=*/nullptr);
    effect.instanceNumber = 2;
    // Both fields ask for the same entry, so one value meets an int and a float.
    effect.SetProperties({{.propertyName = "number", .blackboardOverwrite = true, .blackboardName = "bonus"},
                          {.propertyName = "height", .blackboardOverwrite = true, .blackboardName = "bonus"}});
    effect.executionState->blackboard["bonus"] = 5;
    // Stored for this instance's number, 2, beside the shared entry of the same name, which must
    // keep its 5.
    effect.WritePerInstanceBlackboardData("bonus", 6);
    effect.SetBlackboardOverrideFields();
    EXPECT_EQ(effect.count, 5) << "an effect for all targets must get the value that all share";
    // Blackboard values aren't converted, unlike the JSON number 3 that another test writes to
    // `height`.
    EXPECT_EQ(effect.height, 1) << "an integer was written to a float";
    effect.instanceType = EffectInstanceCount::OneForEachTarget;
    effect.SetBlackboardOverrideFields();
    EXPECT_EQ(effect.count, 6) << "an effect for one target must get the value for its own number";
}
