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

// Shows where it was made, and when.
class EffectOfTest : public BaseEffect {
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::DiscardedTile; }

public:
    float height = 1;
    int count = 1;
    PUBLISH(EffectOfTest, BaseEffect)
    PROPERTIES(EffectOfTest, height, ("number", count))
};
REGISTER_COMPONENT(EffectOfTest)

namespace {

// An effect beside the game's own templates.
struct FilesOfTest {
    FilesOfTest()
    {
        for (const char* folder : {"templates", "clips"}) {
            std::filesystem::create_directories(Resources::Folder() / folder);
            std::filesystem::create_directory_symlink(game / folder, Resources::Folder() / folder / "game");
        }
    }
    std::filesystem::path game = std::filesystem::canonical(Resources::Folder());
    AuthoredFiles files{{"templates/TestEffect.json", R"({"components": [{"type": "EffectOfTest"}]})"}};
};

struct BoosterRunTest : testing::Test {
    FilesOfTest files;
    MatchOfTest match{{"CAT", "CATS", "SCAT", "AT", "TA", "CABBAGE"}};
    BoosterExecutor& executor = BoosterExecutor::Of(match.flow);

    // A booster that runs these stages when it is played.
    static std::shared_ptr<ExecutableBooster> Make(std::string_view stages)
    {
        std::string error;
        const auto booster = ReadJson<Booster>(
            R"({"boosterInternalName": "test", "boosterEvents": [{"eventStages": [)" + std::string(stages) + "]}]}",
            &error);
        EXPECT_EQ(error, "");
        const auto record = std::make_shared<ExecutableBooster>();
        record->SetBooster(std::make_shared<Booster>(*booster));
        record->m_seed = 7;
        return record;
    }
    std::shared_ptr<ExecutableBooster> Play(std::string_view stages, bool byLocalPlayer = true, bool byBot = false)
    {
        const auto record = Make(stages);
        EXPECT_TRUE(executor.ExecuteBooster(record, BoosterEventType::OnActivete, byLocalPlayer, byBot));
        EXPECT_TRUE(match.world.RunUntil([&] { return !executor.IsBoosterExecuting(); }));
        return record;
    }
    std::string ScoresOfHand() const
    {
        std::string scores;
        for (const auto& tile : match.hand.GetAllTiles())
            scores += (scores.empty() ? "" : " ") + std::to_string(tile->m_score);
        return scores;
    }
    static std::vector<EffectOfTest*> Effects() { return Scenes::FindComponents<EffectOfTest>(); }
};

} // namespace

TEST_F(BoosterRunTest, PicksTargetsByItsRules)
{
    for (const char16_t letter : std::u16string_view(u"BAGET"))
        match.Deal(letter);
    match.hand.Shuffle(false);
    match.LayForGood(0, 0, 'O');
    match.LayForGood(1, 0, 'N');
    const auto pick = [&](std::string_view target) {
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
        << "the oldest tiles, whatever their slots";
    EXPECT_EQ(pick(R"({"targetMask": "PlayerHand", "targetFilter": "Vowel", "targetCount": 1})"), "E");
    EXPECT_EQ(pick(R"({"targetMask": "PlayerHand", "targetFilter": "Consonant", "automaticTargetType": "All"})"),
              "TGB");
    EXPECT_EQ(pick(R"({"targetMask": ["PlayerHand", "BoardTile"], "automaticTargetType": "Last", "targetCount": 6})"),
              "TEGABN");
    EXPECT_EQ(pick(R"({"targetMask": ["PlayerHand", "BoardTile"], "targetOptions": "And", "targetCount": 1})"), "OB");
    EXPECT_EQ(pick(R"({"targetMask": "PlayerHand", "automaticTargetType": "Next", "targetCount": 1})"), "");
    const std::string all = pick(R"({"targetMask": "PlayerHand", "automaticTargetType": "Random", "targetCount": 9})");
    EXPECT_EQ(std::set(all.begin(), all.end()), (std::set{'A', 'B', 'E', 'G', 'T'}));
    EXPECT_EQ(all.size(), 5u);
}

TEST_F(BoosterRunTest, ChangesScores)
{
    const auto after = [&](std::string_view action) {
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
    EXPECT_EQ(after(R"("DivideScore", "amount": 2)"), "2 -2 0");
    EXPECT_EQ(after(R"("DivideScore", "amount": 0)"), "5 -5 1");
    EXPECT_EQ(after(R"("SetScoreRandom", "amount": 2)"), "2 2 2");
    EXPECT_EQ(after(R"("SetScoreToSumOfHand")"), "1 -3 -1") << "each sees what became of the one before";
    EXPECT_EQ(after(R"("StealTile")"), "5 -5 1") << "nothing is behind that name";
    Play(R"({"target": {"targetMask": "PlayerHand", "automaticTargetType": "All"},
             "actions": {"actionType": "PlayerScoreRemoveScore", "amount": 4}})",
         false);
    EXPECT_EQ(match.opponent.GetScore(), 0) << "the opponent's hand is empty";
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
    first->GetBooster()->animationDuration = 2;
    second->m_boosterName = "second";
    executor.ExecuteBooster(first, BoosterEventType::OnActivete, true, false);
    executor.ExecuteBooster(second, BoosterEventType::OnActivete, true, false);
    EXPECT_FALSE(executor.ExecuteBooster(first, BoosterEventType::OnTurnEnd, true, false));
    match.world.Run(1.9);
    EXPECT_EQ(finished, std::vector<std::string>{"first"});
    EXPECT_EQ(ScoresOfHand(), "1 1");
    match.world.Run(0.5);
    EXPECT_EQ(finished, (std::vector<std::string>{"first", "second"}));
    EXPECT_EQ(ScoresOfHand(), "2 2");
    EXPECT_FALSE(executor.IsBoosterExecuting());
}

// The end of a turn waits for the boosters, and the player can't hold it up, whatever is still to be chosen.
TEST_F(BoosterRunTest, TheEndOfATurnEndsEveryChoice)
{
    ActiveLetterTile& chosen = match.Deal('A');
    match.Deal('B');
    chosen.SetDraggable(true);
    const std::string stage =
        R"({"target": {"targetMask": "PlayerHand", "targetType": "UserSelected", "targetCount": 2},
                                  "actions": {"actionType": "AddScore", "amount": 1}})";
    const auto record = Make(stage + ", " + stage), waiting = Make(stage);
    executor.ExecuteBooster(record, BoosterEventType::OnActivete, true, false);
    executor.ExecuteBooster(waiting, BoosterEventType::OnActivete, true, false);
    match.world.Run(1);
    chosen.OnClick(chosen);
    EXPECT_FALSE(chosen.IsDraggable());
    match.world.Run(60);
    EXPECT_TRUE(executor.IsBoosterExecuting());

    const RunningSequence cancelling = executor.StartSequence(executor.CancelAllExecutingBoosters());
    match.world.Run(1);
    EXPECT_FALSE(cancelling.IsRunning());
    EXPECT_FALSE(executor.IsBoosterExecuting());
    EXPECT_EQ(ScoresOfHand(), "2 1") << "what was chosen by then counts";
    EXPECT_TRUE(chosen.IsDraggable());
    EXPECT_FALSE(chosen.OnClick.HasSubscribers());
}

TEST_F(BoosterRunTest, WhoChoosesNothingKeepsTheCard)
{
    ActiveLetterTile& tile = match.Deal('A');
    std::vector<bool> aborted;
    executor.FinishedExecutingBoosterSteps.Add(
        &executor, [&](const BoosterExecutionWrapper& wrapper) { aborted.push_back(wrapper.IsAborted()); });
    const auto record = Make(R"({"target": {"targetMask": "PlayerHand", "targetType": "UserSelected"},
                                 "actions": {"actionType": "DrawTile", "amount": 1}})");
    executor.ExecuteBooster(record, BoosterEventType::OnActivete, true, false);
    for (int click = 0; click < 2; ++click) { // and takes it back
        match.world.Run(0.5);
        EXPECT_EQ(aborted, std::vector<bool>());
        tile.OnClick(tile);
    }
    match.world.Run(0.5);
    EXPECT_EQ(aborted, std::vector{true});
    EXPECT_EQ(match.hand.GetNumberOfTilesInHand(), 1);
}

TEST_F(BoosterRunTest, TwoFingersAtOnceChooseNoMoreThanOne)
{
    ActiveLetterTile &first = match.Deal('A'), &second = match.Deal('B');
    BoardSquare &square = match.board.GetSquare(2, 2), &next = match.board.GetSquare(3, 2);
    const auto choose = [&](const std::string& mask, const auto& touch) {
        const auto record =
            Make(R"({"target": {"targetType": "UserSelected", "targetCount": 1, "targetMask": ")" + mask + R"("}})");
        executor.ExecuteBooster(record, BoosterEventType::OnActivete, true, false);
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
    ActiveLetterTile& others = match.bag.InstantiateNewTile(match.opponent, std::make_shared<Tile>(u'C', 1, -1, 0));
    match.opponent.GetPlayerHand().AddToHand(others, true, true);
    const auto record = Make(R"({"target": {"targetMask": ["PlayerHand", "OpponentHand"], "targetOptions": "And",
                                            "targetType": "UserSelected", "targetCount": 1}})");
    executor.ExecuteBooster(record, BoosterEventType::OnActivete, true, false);
    for (ActiveLetterTile* clicked : {&own, &ownToo, &own}) { // the third takes the first back
        clicked->OnClick(*clicked);
        match.world.Run(0.5);
        ASSERT_TRUE(executor.IsBoosterExecuting());
    }
    others.OnClick(others);
    match.world.Run(0.5);
    EXPECT_FALSE(executor.IsBoosterExecuting());
    EXPECT_EQ(record->m_targets, (std::vector<BoosterTargetObject>{Ref(ownToo), Ref(others)}))
        << "for the other device";
}

TEST_F(BoosterRunTest, MovesBonusesToRowsAndColumnsOfTheirOwn)
{
    Play(
        R"({"target": {"targetMask": "BoardBonus", "targetCount": 5}, "actions": {"actionType": "RandomizeBonusPosition"}})");
    const auto before = match.board.GetBoardTemplate();
    std::set<int> columns, rows;
    int bonuses = 0, received = 0;
    for (const Ref<BoardSquare>& square : match.board.GetAllBoardSquares()) {
        const bool hasBonus = square->GetLetterMultiplier() > 1 || square->GetWordMultiplier() > 1;
        bonuses += hasBonus;
        if (!hasBonus || before.GetSquareType(square->GetX(), square->GetY()) != BoardTemplate::SquareType::Normal)
            continue;
        columns.insert(square->GetX());
        rows.insert(square->GetY());
        ++received;
    }
    EXPECT_EQ(bonuses, 24);
    EXPECT_GE(received, 3);
    EXPECT_EQ(columns.size(), received);
    EXPECT_EQ(rows.size(), received);
}

TEST_F(BoosterRunTest, StonesGoForGoodAndWordsGiveTheirBonusesBack)
{
    BoardSquare& stone = match.board.GetSquare(0, 0);
    BoardEffectLoader::Instance()->InstantiateStone(stone);
    match.Lay(1, 0, 'A');
    MoveResult move(true, true, 1);
    move.SetPlayedPositions({match.board.GetSquare(1, 0)});
    match.board.LockInSubmission(move);
    EXPECT_EQ(match.board.GetSquare(1, 0).GetWordMultiplier(), 1);
    Play(
        R"({"target": {"targetMask": "BoardBlockers", "automaticTargetType": "All"}, "actions": {"actionType": "RemoveRock"}},
            {"target": {"targetMask": "BoardWord", "automaticTargetType": "All"}, "actions": {"actionType": "RemovePlayedWord"}})");
    EXPECT_FALSE(stone.IsBlocked());
    EXPECT_FALSE(match.board.GetSquare(1, 0).IsFilled());
    EXPECT_EQ(match.board.GetSquare(1, 0).GetWordMultiplier(), 3);
    EXPECT_TRUE(match.board.GetAllMoveResults().empty());
}

TEST_F(BoosterRunTest, TimeIsTakenFromALaterTurn)
{
    const TurnTimer& timer = match.flow.GetTurnTimer();
    for (const char* seconds : {"-50", "-30"})
        Play(R"({"actions": {"actionType": "ModifyTimeTurn", "turn": 1, "amount": )" + std::string(seconds) + "}}");
    const int64_t end = timer.GetEndTime();
    match.world.Run(2);
    EXPECT_EQ(timer.GetEndTime(), end);
    match.BeginTurn(1);
    match.world.Run(1.1);
    EXPECT_EQ(timer.GetEndTime(), end - 65'000) << "no turn has more";
    match.BeginTurn(2);
    match.world.Run(1.1);
    EXPECT_EQ(timer.GetEndTime(), end - 65'000);
}

TEST_F(BoosterRunTest, SuggestsTheWordThatWasAskedForOnce)
{
    const auto suggest = [&](const char* amount) {
        match.board.ReturnTilesToHand();
        const auto record = Play(R"({"target": {"targetMask": "PlayerHand", "targetType": "AutomaticSendTargets",
            "automaticTargetType": "All"}, "actions": {"actionType": "SuggestWord", "amount": )" +
                                 std::string(amount) + "}}");
        return record->m_targets.empty() ? ""
                                         : std::get<std::shared_ptr<const FoundSolution>>(record->m_targets.at(0))
                                               ->GetExpectedMoveResult()
                                               ->GetWord();
    };
    EXPECT_EQ(suggest("-1"), "");
    for (const char16_t letter : std::u16string_view(u"CATS"))
        match.Deal(letter, 2);
    match.flow.SetWordOveride("ta");
    EXPECT_EQ(suggest("0"), "TA");
    EXPECT_EQ(match.board.FindPlayedTiles().size(), 2u);
    EXPECT_EQ(match.flow.GetWordOveride(), "");
    const std::string best = suggest("-1");
    EXPECT_TRUE(best == "CATS" || best == "SCAT") << best;

    // Long moves bring more than their letters.
    match.board.ReturnTilesToHand();
    for (const auto& tile : match.hand.GetAllActiveLetterTiles())
        tile->DiscardTile(ActiveLetterTile::AnimationOptions::Destroy);
    for (const char16_t letter : std::u16string_view(u"CABBAGE"))
        match.Deal(letter);
    match.LayForGood(4, 0, u'T', 40);
    EXPECT_EQ(suggest("-1"), "CABBAGE");
}

TEST_F(BoosterRunTest, AWordThatIsFoundTooLateIsNotPlayed)
{
    for (const char16_t letter : std::u16string_view(u"CATS"))
        match.Deal(letter);
    match.board.OnTilePlaced.Add(&match.player, [this](BoardSquare&, ActiveLetterTile&) {
        match.flow.GetGameState().m_currentTurnIndex = 1; // the room has ended the turn
    });
    const auto record = Play(R"({"target": {"targetMask": "PlayerHand", "targetType": "AutomaticSendTargets",
        "automaticTargetType": "All"}, "actions": {"actionType": "SuggestWord", "amount": -1}})");
    EXPECT_EQ(match.flow.GetGameState().m_currentTurnIndex, 1) << "it was found";
    EXPECT_TRUE(match.board.FindPlayedTiles().empty());
    EXPECT_EQ(match.hand.GetNumberOfTilesInHand(), 4);
}

TEST_F(BoosterRunTest, TilesLaidOutAreStillThePlayers)
{
    const auto record = Make(R"({"target": {"targetMask": "PlayerHand", "targetType": "UserSelected", "targetCount": 3,
                                            "returnTilesToHand": true}, "actions": {"actionType": "CopyTile"}})");
    EXPECT_FALSE(executor.CanBoosterBeExecuted(record));
    ActiveLetterTile& tile = match.Lay(0, 0, 'A');
    EXPECT_TRUE(executor.CanBoosterBeExecuted(record));
    executor.ExecuteBooster(record, BoosterEventType::OnActivete, true, false);
    match.world.Run(1);
    EXPECT_TRUE(tile.IsInHand());
    tile.OnClick(tile); // there are no three
    match.world.Run(1);
    EXPECT_FALSE(executor.IsBoosterExecuting());
    EXPECT_EQ(ScoresOfHand(), "1 1");
}

TEST_F(BoosterRunTest, MirrorsNeedSomethingToShow)
{
    const auto mirror = Make(R"({"target": {"targetMask": "OpponentBoosters", "automaticTargetType": "All"},
                                 "actions": {"actionType": "ActivateBoosterCopy"}})");
    const auto addCard = [&](const std::shared_ptr<ExecutableBooster>& record) -> BoosterCard& {
        BoosterCard& card = BoosterCardManager::Of(match.opponent).MaterializeBooster(record->GetBooster());
        card.GetExecutableBooster()->SetBooster(record->GetBooster());
        return card;
    };
    EXPECT_FALSE(executor.CanBoosterBeExecuted(mirror));
    BoosterCard& copied = addCard(Make(R"({"target": {"targetMask": "PlayerHand", "automaticTargetType": "All"},
                                           "actions": {"actionType": "AddScore", "amount": 1}})"));
    match.Deal('A');
    EXPECT_FALSE(executor.CanBoosterBeExecuted(mirror)) << "it wasn't played";
    copied.SetBoosterAsActivated();
    EXPECT_TRUE(executor.CanBoosterBeExecuted(mirror));
    addCard(mirror).SetBoosterAsActivated(); // two mirrors don't show each other
    executor.ExecuteBooster(mirror, BoosterEventType::OnActivete, true, false);
    match.world.Run(1);
    EXPECT_FALSE(executor.IsBoosterExecuting());
    EXPECT_EQ(ScoresOfHand(), "2");
    match.hand.GetAtIndex(0)->DiscardTile(ActiveLetterTile::AnimationOptions::Destroy);
    EXPECT_FALSE(executor.CanBoosterBeExecuted(mirror)) << "what it shows can't be played";
}

TEST_F(BoosterRunTest, EffectsComeInTimeWithTheirTargetsAndValues)
{
    for (int i = 0; i < 3; ++i)
        match.Deal('A');
    const std::string stage = R"({"target": {"targetMask": "PlayerHand", "automaticTargetType": "All"},
        "actions": [{"actionType": "DiscardTile"}], "effects": [
        {"effectTemplate": "TestEffect", "instaceCount": "OneForEachEffectTarget", "delayPerInstance": 0.5,
         "templateProperties": [{"propertyName": "height", "value": 3}, {"propertyName": "number", "value": "many"},
                                {"propertyName": "unknown", "value": 1}]},
        {"effectTemplate": "TestEffect", "playerFilter": "OpponentPlayer"},
        {"effectTemplate": "BoosterSoundEffect", "delay": 0.2,
         "templateProperties": [{"propertyName": "soundEffectKey", "value": "BOOSTER_GLOW"}]}]})";
    Play(stage);
    match.world.Run(0.3);
    EXPECT_TRUE(Effects().empty());
    match.world.Run(0.2);
    ASSERT_EQ(Effects().size(), 1u);
    EXPECT_EQ(Effects()[0]->height, 3);
    EXPECT_EQ(Effects()[0]->count, 1) << "what doesn't fit changes nothing";
    EXPECT_EQ(Effects()[0]->targets.size(), 1u);
    EXPECT_TRUE(Effects()[0]->IsLocalPlayer());
    EXPECT_EQ(Audio::CountPosted("BOOSTER_GLOW"), 0);
    match.world.Run(1.1);
    EXPECT_EQ(Effects().size(), 3u);
    EXPECT_EQ(Audio::CountPosted("BOOSTER_GLOW"), 1);

    Play(stage, false);
    match.world.Run(2.5);
    EXPECT_EQ(Effects().size(), 3u) << "the opponent's card flies in first";
    match.world.Run(0.3);
    EXPECT_EQ(Effects().size(), 4u) << "the one for the other side; the opponent had no tiles";
}

TEST_F(BoosterRunTest, GroupsRippleOverTheTargets)
{
    for (int i = 0; i < 4; ++i)
        match.Deal('A');
    const auto delays = [&](std::string_view type) {
        for (EffectOfTest* effect : Effects())
            effect->GetObject().Destroy();
        Play(R"({"target": {"targetMask": "PlayerHand", "automaticTargetType": "All"}, "effectGroups": {"delay": 1,
             "delayPerInstance": 0.2, "dampening": 0.5, "totalTime": 4, "curve": [[0, 0], [1, 1]], "effects":
             {"effectTemplate": "TestEffect"}, "delayType": ")" +
             std::string(type) + "\"}}");
        match.world.Run(1.95);
        std::vector<int> found; // frames of 0.05 seconds from the group's beginning
        for (int frame = 0; frame < 90; ++frame) {
            match.world.Step(0.05);
            while (found.size() < Effects().size())
                found.push_back(frame);
        }
        for (int& frame : found)
            frame -= found.front() - 0;
        return found;
    };
    const auto near = [](const std::vector<int>& found, std::vector<int> wanted) {
        if (found.size() != wanted.size()) return false;
        for (size_t i = 0; i < found.size(); ++i)
            if (std::abs(found[i] - wanted[i]) > 1) return false;
        return true;
    };
    EXPECT_TRUE(near(delays("Linear"), {0, 4, 8, 12}));
    EXPECT_TRUE(near(delays("Dampen"), {0, 4, 6, 7}));
    EXPECT_TRUE(near(delays("Curve"), {0, 20, 40, 60}));
    EXPECT_TRUE(near(delays("DelayCurve"), {0, 0, 20, 60}));
}

TEST_F(BoosterRunTest, EffectsTakeWhatEarlierStepsHaveLeft)
{
    auto& effect = SceneObject::Create("effect").AddComponent<EffectOfTest>();
    effect.executionState = std::make_shared<BoosterExecutionState>(1, true, nullptr);
    effect.instanceNumber = 2;
    effect.SetProperties({{.propertyName = "number", .blackboardOverwrite = true, .blackboardName = "bonus"},
                          {.propertyName = "height", .blackboardOverwrite = true, .blackboardName = "bonus"}});
    effect.executionState->blackboard["bonus"] = 5;
    effect.WritePerInstanceBlackboardData("bonus", 6);
    effect.SetBlackboardOverrideFields();
    EXPECT_EQ(effect.count, 5);
    EXPECT_EQ(effect.height, 1) << "a whole number is no fraction";
    effect.instanceType = EffectInstanceCount::OneForEachTarget;
    effect.SetBlackboardOverrideFields();
    EXPECT_EQ(effect.count, 6);
}
