#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "boosters/cards/CardToolTip.h"
#include "boosters/modifiers/TimerTurnModifier.h"
#include "match/board/ActiveBoardBlocker.h"
#include "match/board/BoardEffectLoader.h"
#include "match/clock/TimeModifierDisplay.h"
#include "match/clock/TurnTimer.h"
#include "match/players/PlayerInfoDisplay.h"
#include "match/popups/PopupManager.h"
#include "match/state/EndState.h"
#include "match/tiles/ActiveLetterTileModifier.h"
#include "matchscreen/popups/Settings.h"
#include "matchscreen/widgets/ConnectionLost.h"
#include "matchscreen/widgets/Emote.h"
#include "matchscreen/widgets/EmotePicker.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/TextMesh.h"
#include "platform/files/Preferences.h"
#include "platform/log/Log.h"
#include "platform/objects/Template.h"
#include "platform/sound/Audio.h"
#include "platform/touch/Touch.h"
#include "realtime/schema/match_generated.h"
#include "services/boosters/Booster.h"
#include "services/boosters/BoosterLoader.h"
#include "services/challenges/DailyChallengeController.h"
#include "tests/support/MatchClient.h"
#include "tests/support/ShownTurn.h"

#include <gtest/gtest.h>

using EndStatus = PlayerEndGameStatusProto;

namespace {

constexpr double Frame = 1.0 / 20;

// A match between two devices, whose clocks the test moves. The servers run within the process.
class MatchTest : public testing::Test {
protected:
    bool RunUntil(const std::function<bool()>& condition, double limit = 300)
    {
        for (double time = 0; time < limit; time += Frame) {
            if (condition()) return true;
            ann.Step(Frame);
            if (!bobSleeps) bob.Step(Frame);
        }
        return condition();
    }
    void Run(double seconds)
    {
        RunUntil([] { return false; }, seconds);
    }
    // Lets the players find each other and enter their match, both with these cards.
    void Meet(const std::string& boosters = "")
    {
        ann.FindOpponent(boosters);
        bob.FindOpponent(boosters);
        ASSERT_TRUE(RunUntil(
            [&] { return ann.GetProcess() == "ConnectedToRoom" && bob.GetProcess() == "ConnectedToRoom"; }, 30));
        ann.EnterMatch();
        bob.EnterMatch();
    }
    bool RunToTurn(int index)
    {
        return RunUntil([&] { return ann.turns.contains(index) && bob.turns.contains(index); });
    }
    // Plays to the end. Expects that both devices have shown the same, from `fromTurn` on.
    void ExpectAgreement(int fromTurn = 0)
    {
        ASSERT_TRUE(RunUntil([&] { return ann.isOver && bob.isOver; }));
        for (int turn = fromTurn; turn < 10; ++turn)
            EXPECT_EQ(ann.turns[turn], bob.turns[turn]) << "turn " << turn;
        EXPECT_EQ(ann.Describe(), bob.Describe());
        for (const MatchClient* player : {&ann, &bob})
            EXPECT_EQ(player->endedTurns, (std::vector{0, 1, 2, 3, 4, 5, 6, 7, 8, 9}));
    }
    static void ExpectResult(MatchClient& player, EndStatus status)
    {
        player.Do([&] { EXPECT_EQ(player.flow->GetEndState()->GetLocalPlayerEndState().m_status, status); });
    }
    // The player of an even turn is player 1.
    MatchClient& PlayerOf(int turn)
    {
        const GameState& state = ann.flow->GetGameState();
        return (turn % 2 == 0 ? state.player1Id : state.player2Id) == ann.id ? ann : bob;
    }
    // Ends the player's turn without a word. `change` edits the state that is sent, so it may differ from what the
    // device shows.
    static void EndTurn(MatchClient& player, const std::function<void(GameState&)>& change)
    {
        player.Do([&] {
            GameState state = player.flow->GetGameState();
            state.m_turnsToRun.erase(state.m_turnsToRun.begin());
            state.m_action = GameActionProto::Submit;
            state.m_boardLayout = player.flow->GetGameBoard().GetBoardState();
            change(state);
            player.flow->GetRoomConnection().UpdateState(GameState::GetGameStateId(), state);
        });
    }

    // As when the player drops the card on the board.
    static void PlayCard(BoosterCard& card)
    {
        card.SetBoosterAsActivated();
        card.BoosterActivated(card);
    }
    static void Submit(MatchClient& player) { player.flow->SubmitLocalPlayer(player.id, /*timeRanOut=*/false); }
    // Marks a tile in the player's hand to be discarded when the next turn begins, and ends the turn. Returns the
    // tile's id.
    static int32_t EndTurnDiscardingTile(MatchClient& player)
    {
        ActiveLetterTile& tile = *player.flow->GetLocalPlayer().GetPlayerHand().GetAllActiveLetterTiles()[0];
        tile.GetTileModifier()->ActivateDiscardIfNotUsed(player.flow->GetCurrentTurn()->m_index + 1, tile);
        Submit(player);
        return tile.GetTile()->m_id;
    }

    Log::Capture log;
    MatchClient ann{"ann"};
    MatchClient bob{"bob", ann.backend};
    bool bobSleeps = false; // his world isn't stepped
};

} // namespace

TEST_F(MatchTest, BothDevicesShowTheSameInEveryTurn)
{
    Meet();
    ExpectAgreement();
    EXPECT_EQ(ann.turns.size(), 10u);
    EXPECT_GT(ann.flow->GetGameBoard().GetAllMoveResults().size(), 5u);
    // The log lines of GameFlowRepairs.cpp.
    for (const char* repair : {"There is ", "Hand included", "Tile was", "Score did", "bonuses are", "out of sync"})
        EXPECT_FALSE(log.Contains(repair)) << "a device had to be corrected: " << repair;

    for (MatchClient* player : {&ann, &bob})
        player->Do([&] {
            ASSERT_TRUE(player->flow->GetEndState());
            const TWUserState& statistics = UserMethods::PlayerState();
            EXPECT_EQ(statistics.GamesPlayed, 1);
            EXPECT_EQ(statistics.AccumulatedScore, player->flow->GetLocalPlayer().GetScore());
            EXPECT_GT(statistics.PlayedTiles, 5);
        });
}

// For the room, a turn ends later than on the device's timer. The time between must suffice for every card that makes a
// turn longer.
TEST_F(MatchTest, TheRoomEndsATurnOnlyAfterTheTimeThatCardsCanAdd)
{
    Meet();
    ASSERT_TRUE(RunToTurn(0));
    const int64_t spareTime = // in milliseconds
        ann.flow->GetGameState().m_currentTurnWillEndAtTick - ann.flow->GetTurnTimer().GetEndTime();
    ann.Do([spareTime] {
        for (const auto& card : BoosterLoader::Instance()->GetAllBoosters())
            for (const BoosterEvent& event : card->boosterEvents)
                for (const BoosterStage& stage : event.eventStages)
                    for (const BoosterAction& action : stage.actions)
                        if (action.actionType == BoosterActionType::ModifyTimeTurn)
                            EXPECT_LE(action.amount * 1000, spareTime)
                                << card->boosterInternalName << " needs a longer RoomTurnLength";
    });
}

// The result is received while a card is still running, before the player's last word is shown.
TEST_F(MatchTest, TheTilesOfTheLastWordCountForTheDailyChallenge)
{
    Meet("whirlpool");
    ASSERT_TRUE(RunToTurn(8));
    MatchClient& player = PlayerOf(9);
    player.Do([] {
        OstrelRTP::RtpHost::Instance()->CurrentGameType = OstrelRTP::GameType::Classic;
        UserMethods::PlayerState().SetDailyChallenge(
            /*index=*/0, DailyChallengeController::Instance()->GetChallengeWithName("lay_tiles"));
    });
    player.onOwnTurn = [&] {
        const auto card = BoosterCardManager::Of(player.flow->GetLocalPlayer()).GetNotActivatedBoosters().front();
        PlayCard(*card);
        player.flow->CallLater(1, [&] { player.PlayWord(); });
    };
    ASSERT_TRUE(RunUntil([&] { return player.isOver; }));
    player.Do([&] {
        const auto tiles = player.flow->GetGameBoard().FindAllTiles();
        EXPECT_EQ(UserMethods::PlayerState().GetDailyChallenge(0).CompletedAmountOnChallenge,
                  std::ranges::count_if(tiles, [](const auto& tile) { return tile->GetOwner().IsLocalPlayer(); }));
    });
}

TEST_F(MatchTest, CanBePlayedAgainstABotWithoutServers)
{
    ann.EnterMatch();
    EXPECT_TRUE(ann.flow->IsGameAgainstAI());
    ASSERT_TRUE(RunUntil([&] { return ann.endedTurns.size() == 10; }));
    ann.Do([] { Scenes::FindComponent<Settings>(IncludeInactive)->Resign(); }); // too late: it must change nothing
    ASSERT_TRUE(RunUntil([&] { return ann.isOver; }));
    EXPECT_EQ(ann.turns.size(), 10u);
    Run(2);
    ann.Do([&] {
        EXPECT_EQ(Preferences::Current().Get("rankedGame", ""), "false") << "the trophies are still at stake";
        const int32_t own = ann.flow->GetLocalPlayer().GetScore(), bots = ann.flow->GetOpponentPlayer().GetScore();
        EXPECT_GT(own, 0);
        EXPECT_GT(bots, 0);
        ASSERT_TRUE(ann.flow->GetEndState()) << "the device hasn't predicted the result";
        EXPECT_EQ(ann.flow->GetEndState()->GetLocalPlayerEndState().m_status, own > bots   ? EndStatus::Won
                                                                              : own < bots ? EndStatus::Lost
                                                                                           : EndStatus::Draw);
    });
}

TEST_F(MatchTest, IsAgainstABotIfThereIsNoOtherPlayer)
{
    ann.FindOpponent();
    ASSERT_TRUE(RunUntil([&] { return ann.GetProcess() == "ConnectedToRoom"; }, 30));
    ann.EnterMatch();
    EXPECT_TRUE(ann.flow->IsGameAgainstAI());
    ASSERT_TRUE(RunUntil([&] { return ann.isOver; }));
    EXPECT_EQ(ann.turns.size(), 10u);
    EXPECT_GT(ann.flow->GetOpponentPlayer().GetScore(), 0);
    Run(1);
    ann.Do([&] {
        EXPECT_NE(ann.flow->GetEndState()->GetLocalPlayerEndState().m_status, EndStatus::DoNotUse)
            << "the result doesn't say who has won";
    });
}

TEST_F(MatchTest, PopupsAndTooltipsCloseWhenItEnds)
{
    Meet("spark,freeze_time");
    ASSERT_TRUE(RunToTurn(1));
    ann.Do([&] {
        BoosterCardManager::Of(ann.flow->GetLocalPlayer()).GetAllBoosterCards()[0]->ShowToolTip();
        PopupManager::Instance()->ShowSettingsPopup();
        ann.world.Run(0.5);
        EXPECT_TRUE(CardToolTip::Instance()->IsActiveAndEnabled());
    });
    bob.Do([&] { bob.flow->GetGameState().SendPlayerResignedState(); });
    Run(4);
    ASSERT_TRUE(ann.isOver);
    ann.Do([&] {
        EXPECT_FALSE(CardToolTip::Instance()->IsActiveAndEnabled());
        EXPECT_FALSE(Scenes::FindComponent<Settings>(IncludeInactive)->GetObject().IsActive());
        Touch::Tap(100, 100); // must be safe after the tooltip has closed
        ann.world.Run(0.5);
    });
}

TEST_F(MatchTest, TouchesThatBeganBeforeTheEndOpenNothingOverTheResult)
{
    constexpr int CardFinger = 1, SettingsFinger = 2;
    Meet("spark,freeze_time");
    ASSERT_TRUE(RunToTurn(1));
    Run(1);
    ann.Do([&] {
        const auto& card = BoosterCardManager::Of(ann.flow->GetLocalPlayer()).GetAllBoosterCards()[0];
        const Vector3 position = card->GetTransform().GetPosition();
        Touch::Press(position.x, position.y, CardFinger);
        Touch::Press(-323, 627, SettingsFinger); // the settings button
    });
    bob.Do([&] { bob.flow->GetGameState().SendPlayerResignedState(); });
    Run(0.5);
    ann.Do([&] {
        EXPECT_TRUE(PopupManager::Instance()->IsResultShown());
        Touch::Release(SettingsFinger);
    });
    Run(2);
    ann.Do([&] {
        EXPECT_FALSE(CardToolTip::Instance()->IsActiveAndEnabled());
        EXPECT_FALSE(Scenes::FindComponent<Settings>(IncludeInactive)->GetObject().IsActive());
    });
}

TEST_F(MatchTest, ThePlayerCanResignWithoutAConnection)
{
    Meet();
    ASSERT_TRUE(RunToTurn(1));
    ann.GoOffline();
    Run(8);
    const auto banner = [] { return Scenes::FindComponent<ConnectionLost>()->GetObject().Find("banner"); };
    ann.Do([&] {
        Screen::DrawOffscreen();
        EXPECT_TRUE(banner()->IsActive());
        Touch::Tap(-330, 630); // the settings button
    });
    Run(1);
    ann.Do([&] {
        Screen::Save("match_offline_settings");
        const SceneObject& settings = Scenes::FindComponent<Settings>()->GetObject();
        EXPECT_GT(banner()->GetTransform().GetPosition().z, settings.GetTransform().GetPosition().z)
            << "the banner covers the settings";
        Touch::Tap(0, -40); // the resign button
    });
    Run(6);
    ASSERT_TRUE(ann.isOver);
    ann.Do([&] {
        Screen::Save("match_offline_result");
        EXPECT_FALSE(banner()->IsActive()) << "the banner covers the result";
    });
}

TEST_F(MatchTest, EndsForBothWhenOneResigns)
{
    Meet();
    ASSERT_TRUE(RunToTurn(3));
    bob.Do([&] {
        bob.flow->GetGameState().SendPlayerResignedState();
        bob.flow->GameOver();
        EXPECT_TRUE(bob.flow->GetEndState()) << "the player who resigns must see the result at once";
    });
    Run(0.2);
    EXPECT_TRUE(ann.isOver);
    Run(60);
    EXPECT_LE(ann.turns.size(), 5u) << "a turn has begun after the end";
    ExpectResult(ann, EndStatus::Won);
    ExpectResult(bob, EndStatus::Resigned);
}

TEST_F(MatchTest, ThePlayersCanSendEmotesUntilTheRoomCloses)
{
    const auto canSendEmotes = [](MatchClient& player) {
        const World::Scope scope(player.world);
        return Scenes::Find("match_popups/game_over/emotes")->IsActive();
    };
    const auto countShownEmotes = [](MatchClient& player) {
        const World::Scope scope(player.world);
        return Audio::CountPosted("EMOTE_SELECTED");
    };
    Meet();
    ASSERT_TRUE(RunUntil([&] { return ann.isOver && bob.isOver; }));
    Run(45);
    EXPECT_TRUE(canSendEmotes(ann) && canSendEmotes(bob)) << "the room has closed too early";
    bob.Do([] { Scenes::Find("match_popups/game_over/emotes")->GetComponent<EmotePicker>()->OnClick(); });
    Run(1);
    bob.Do([] {
        const SceneObject& picker = *Scenes::Find("match_popups/game_over/emotes");
        picker.GetComponent<EmotePicker>()->SelectEmote(*picker.GetComponentInChildren<Emote>());
    });
    Run(1);
    EXPECT_EQ(countShownEmotes(ann), 1);
    Run(20);
    EXPECT_FALSE(canSendEmotes(ann) || canSendEmotes(bob)) << "the room must have closed a minute after the match";

    // A player who resigns leaves the room, so neither of them can send emotes.
    ann.isOver = bob.isOver = false;
    Meet();
    ASSERT_TRUE(RunToTurn(0));
    bob.Do([] { Scenes::FindComponent<Settings>(IncludeInactive)->Resign(); });
    for (int i = 0; i < 30; ++i) {
        Run(0.1);
        EXPECT_FALSE(canSendEmotes(ann) || canSendEmotes(bob));
    }
}

TEST_F(MatchTest, IsCountedOnceEvenIfItEndsBeforeTheFirstTurn)
{
    Meet();
    Run(2); // the introduction is still shown
    bob.Do([] { Scenes::FindComponent<Settings>(IncludeInactive)->Resign(); });
    Run(10);
    for (const auto& [player, won] : {std::pair(&ann, 1), {&bob, 0}})
        player->Do([&] {
            const TWUserState& statistics = UserMethods::PlayerState();
            EXPECT_EQ(statistics.GamesPlayed, 1);
            EXPECT_EQ(statistics.GamesWon, won);
        });
}

TEST_F(MatchTest, APlayerWhoLeavesLosesAfterAWhile)
{
    Meet();
    ASSERT_TRUE(RunToTurn(1));
    bob.Do([] { OstrelRTP::RtpHost::Instance()->AbortActiveLifeCycleHandler(); });
    bobSleeps = true;
    Run(80); // after 90 seconds the player counts as gone
    EXPECT_FALSE(ann.isOver) << "the player who has left had no time to come back";
    ASSERT_TRUE(RunUntil([&] { return ann.isOver; }, 20));
    ExpectResult(ann, EndStatus::Won);
}

TEST_F(MatchTest, APlayerWhoLosesTheConnectionForGoodHasLeft)
{
    Meet();
    ASSERT_TRUE(RunToTurn(1));
    bob.GoOffline();
    ASSERT_TRUE(RunUntil([&] { return bob.isOver; }, 600));
    Run(2);
    ExpectResult(ann, EndStatus::Won);
    ExpectResult(bob, EndStatus::Left);
    EXPECT_TRUE(log.Contains("RtpLifeCycleErrorAtGame")) << "the lost connection wasn't reported";
}

TEST_F(MatchTest, WordsThatLieOnTheBoardCountWhenTheTimeRunsOut)
{
    Meet();
    // In the first two rounds one player lays words and the other a letter that is no word, but neither submits.
    int turnsLeft = 4;
    for (MatchClient* player : {&ann, &bob})
        player->onOwnTurn = [&, player] {
            if (turnsLeft-- <= 0) return player->PlayWord();
            if (player == &PlayerOf(0)) return player->LayWord();
            ActiveLetterTile& tile = *player->flow->GetLocalPlayer().GetPlayerHand().GetAtIndex(0);
            tile.RemoveFromHand();
            player->flow->GetGameBoard().GetSquare(0, 0).SetContainedTile(&tile);
            player->flow->GetGameBoard().SendTilePlaced();
        };
    ASSERT_TRUE(RunToTurn(4));
    EXPECT_GT(PlayerOf(0).flow->GetLocalPlayer().GetScore(), 0);
    EXPECT_EQ(PlayerOf(1).flow->GetLocalPlayer().GetScore(), 0);
    EXPECT_FALSE(ann.flow->GetGameBoard().GetSquare(0, 0).IsFilled()) << "a letter that is no word has stayed";
    ExpectAgreement();
}

TEST_F(MatchTest, TheRoomEndsTheTurnOfASleepingDevice)
{
    Meet();
    const int turn = &PlayerOf(0) == &bob ? 2 : 1; // bob's first turn after one of ann's
    int32_t discarded = 0;
    ann.onOwnTurn = [&] {
        discarded = EndTurnDiscardingTile(ann);
        ann.onOwnTurn = [&] { ann.PlayWord(); };
    };
    ASSERT_TRUE(RunToTurn(turn)); // bob's device is looking for a word
    bobSleeps = true;
    ASSERT_TRUE(RunUntil([&] { return ann.turns.contains(turn + 1); }, 100));
    EXPECT_FALSE(ann.flow->GetTileBag().GetActiveTileWithId(discarded));
    bobSleeps = false;
    ExpectAgreement(turn + 2); // bob's device slept when the turn before began
}

// A device loses the connection when it submits a word, and is back only after the opponent's next word.
TEST_F(MatchTest, ADeviceThatMissedTurnsCatchesUp)
{
    Meet();
    MatchClient& away = PlayerOf(4);
    MatchClient& other = PlayerOf(5);
    away.onOwnTurn = [&] {
        away.LayWord([&] {
            const auto submit = [&] { Submit(away); };
            if (away.flow->GetCurrentTurn()->m_index == 4)
                away.GoOffline(submit);
            else
                submit();
        });
    };
    int32_t discarded = 0;
    other.onOwnTurn = [&] {
        if (other.flow->GetCurrentTurn()->m_index != 5) return other.PlayWord();
        BoardEffectLoader::Instance()->InstantiateIceBlock(other.flow->GetGameBoard().GetSquare(0, 0));
        other.LayWord([&] { discarded = EndTurnDiscardingTile(other); });
    };
    ASSERT_TRUE(RunUntil([&] { return other.endedTurns.size() == 6; }));
    EXPECT_EQ(away.endedTurns.size(), 4u);
    away.GoOnline();
    ASSERT_TRUE(RunUntil([&] { return away.turns.contains(6); }));
    EXPECT_FALSE(away.turns.contains(5));
    for (const MatchClient* player : {&ann, &bob}) {
        EXPECT_TRUE(player->flow->GetGameBoard().GetSquare(0, 0).IsBlocked());
        EXPECT_FALSE(player->flow->GetTileBag().GetActiveTileWithId(discarded));
    }
    ExpectAgreement(6);
}

// A device loses the connection when it submits a word. Then the opponent plays a card, which replaces the word's state
// in the room.
TEST_F(MatchTest, ADeviceThatComesBackShowsTheCurrentTurn)
{
    Meet("freeze_time");
    MatchClient &away = PlayerOf(0), &other = PlayerOf(1);
    away.onOwnTurn = [&] { away.GoOffline([&] { Submit(away); }); };
    other.onOwnTurn = [&] { PlayCard(*BoosterCardManager::Of(other.flow->GetLocalPlayer()).GetAllBoosterCards()[0]); };
    ASSERT_TRUE(RunUntil([&] { return other.turns.contains(1); }));
    Run(1);
    for (const char* missed : {"the turn's begin", "nothing"}) { // what `away` has missed
        away.GoOnline();
        Run(15);
        EXPECT_EQ(away.begunTurns, (std::vector{0, 1})) << missed;
        EXPECT_EQ(BoosterCardManager::Of(away.flow->GetOpponentPlayer()).GetActivatedBoosters().size(), 1u) << missed;
        away.GoOffline();
        Run(1);
    }
}

// The second card makes the first one playable again. The room's state already says so when the device that was away
// begins to show the cards.
TEST_F(MatchTest, MissedCardsTakeEffectEvenIfTheConnectionBreaksAgain)
{
    Meet("borrowed_time,encore");
    MatchClient &other = PlayerOf(0), &away = PlayerOf(1);
    other.onOwnTurn = [] {}; // plays only its cards, below
    ASSERT_TRUE(RunToTurn(0));
    away.GoOffline();
    other.Do([&] {
        for (const auto& card : BoosterCardManager::Of(other.flow->GetLocalPlayer()).GetAllBoosterCards())
            PlayCard(*card);
    });
    Run(4);
    away.GoOnline();
    const BoosterCardManager& cards = BoosterCardManager::Of(away.flow->GetOpponentPlayer());
    ASSERT_TRUE(RunUntil([&] { return cards.GetBoosterExecutionOrder().size() == 2; }, 15));
    away.GoOffline();
    away.GoOnline();
    Run(6);
    const ShownTurn shown(*away.flow), expected(*other.flow);
    for (const auto kind : {ShownTurn::Cards, ShownTurn::Clocks}) {
        EXPECT_EQ(shown.texts[kind].str(), expected.texts[kind].str());
        EXPECT_NE(expected.texts[kind].str(), "") << "the cards have had no effect";
    }
}

TEST_F(MatchTest, ContinuesWhenADeviceLoadsTheSceneAgain)
{
    Meet();
    for (const int turn : {3, 6}) {
        ASSERT_TRUE(RunToTurn(turn));
        Run(0.5);
        bob.EnterMatch();
        ASSERT_TRUE(RunToTurn(turn + 2));
    }
    bob.endedTurns = ann.endedTurns; // bob's list has begun anew with the scene, so it can't be compared
    ExpectAgreement(8);
}

TEST_F(MatchTest, ThePlayersMayEnterAtDifferentTimes)
{
    for (const double lag : {1.5, -1.5, 4.0, -4.0, 20.0, -20.0}) { // seconds that bob is later than ann
        SCOPED_TRACE(lag);
        for (MatchClient* player : {&ann, &bob}) {
            player->isOver = false;
            player->FindOpponent();
            player->onOwnTurn = [player] { // ends the first turn at once
                if (player->flow->GetCurrentTurn()->m_index > 0) return player->PlayWord();
                Submit(*player);
            };
        }
        ASSERT_TRUE(RunUntil(
            [&] { return ann.GetProcess() == "ConnectedToRoom" && bob.GetProcess() == "ConnectedToRoom"; }, 30));
        (lag > 0 ? ann : bob).EnterMatch();
        Run(std::abs(lag));
        (lag > 0 ? bob : ann).EnterMatch();
        ASSERT_TRUE(RunUntil([&] { return ann.isOver && bob.isOver; }));
        EXPECT_EQ(ann.Describe(), bob.Describe());
        for (const MatchClient* player : {&ann, &bob}) {
            EXPECT_EQ(player->begunTurns.back(), 9);
            EXPECT_TRUE(std::ranges::is_sorted(player->begunTurns, std::ranges::less_equal()))
                << "a turn has begun twice";
        }
    }
}

TEST_F(MatchTest, APlayerWhoEntersLateIsAffectedByTheCardsOfTheFirstTurn)
{
    // "borrowed_time" takes 15 seconds from the other player's next turn, and "block" locks the other player's cards.
    // "raven" discards one of these, and "wild_card" draws another card.
    const struct {
        double lag; // seconds that the second player enters later; the first turn takes 25
        const char* cards;
    } cases[] = {{12, "raven,borrowed_time,block"},
                 {12, "wild_card,borrowed_time,block"},
                 {40, "wild_card,borrowed_time,block"}};
    for (const auto& [lag, names] : cases) {
        SCOPED_TRACE(names + std::to_string(lag));
        for (MatchClient* player : {&ann, &bob})
            player->FindOpponent(names);
        ASSERT_TRUE(RunUntil(
            [&] { return ann.GetProcess() == "ConnectedToRoom" && bob.GetProcess() == "ConnectedToRoom"; }, 30));
        bool annBegins = false;
        ann.Do([&] {
            const auto room = OstrelRTP::RtpHost::Instance()->GetActiveLifeCycleHandler()->GetRoomHandler();
            annBegins = room->GetCurrentState<GameState>(GameState::GetGameStateId())->player1Id == ann.id;
        });
        MatchClient &first = annBegins ? ann : bob, &late = annBegins ? bob : ann;
        late.onOwnTurn = [] {};
        first.onOwnTurn = [&first] {
            const auto cards = BoosterCardManager::Of(first.flow->GetLocalPlayer()).GetAllBoosterCards();
            for (const Ref<BoosterCard>& card : cards)
                PlayCard(*card);
            first.flow->CallLater(25, [&first] { first.PlayWord(); });
        };
        first.EnterMatch();
        Run(lag);
        late.EnterMatch();
        if (lag < 25) {
            ASSERT_TRUE(RunToTurn(0));
            Run(9); // until the device has shown the cards
            const ShownTurn shown(*late.flow), expected(*first.flow);
            EXPECT_EQ(shown.texts[ShownTurn::Cards].str(), expected.texts[ShownTurn::Cards].str());
        }
        ASSERT_TRUE(RunToTurn(1));
        Run(2);
        constexpr double TurnTime = 60, TakenByCard = 15, SinceTurnBegan = 2;
        EXPECT_NEAR(late.flow->GetTurnTimer().GetCountDown(), TurnTime - TakenByCard - SinceTurnBegan, 0.5);
        for (const auto& card : BoosterCardManager::Of(late.flow->GetLocalPlayer()).GetAllBoosterCards())
            EXPECT_TRUE(card->IsLocked());
    }
}

TEST_F(MatchTest, IgnoresStatesOfEarlierTurns)
{
    ann.EnterMatch();
    std::map<int, GameState> states;
    const auto sendAgain = [&](int turn, GameActionProto action) {
        ann.Do([&] {
            GameState state = states.at(turn);
            state.m_action = action;
            ann.flow->GetRoomConnection().UpdateState(GameState::GetGameStateId(), state);
        });
    };
    for (int turn = 0; turn < 10; ++turn) {
        ASSERT_TRUE(RunUntil([&] { return ann.turns.contains(turn); }));
        states[turn] = ann.flow->GetGameState();
        if (turn < 4) continue;
        const std::string before = ann.Describe();
        // Whatever the repeated states ask for, nothing may change.
        sendAgain(turn - 3, GameActionProto::Submit);
        sendAgain(turn, GameActionProto::ServerSubmitTurn);
        sendAgain(turn - 1, GameActionProto::ActivatedBooster);
        EXPECT_EQ(ann.Describe(), before);
    }
    ASSERT_TRUE(RunUntil([&] { return ann.isOver; }));
    EXPECT_EQ(ann.endedTurns.size(), 10u);
}

struct RefusedCardsTest : MatchTest {
    // `unlockedTiles` and `timerChanges`: how many of each the player's device shows after the cards.
    void PlayTooLate(const char* names, size_t unlockedTiles, size_t timerChanges);
};

// Plays these cards in time, but over so slow a connection that the room has ended the turn before they arrive. The
// player's device shows their effects on the opponent's tiles and on the timer until it learns of that; then they must
// be gone. Does so in the first turn, when the room has no board yet, and in the third.
void RefusedCardsTest::PlayTooLate(const char* names, size_t unlockedTiles, size_t timerChanges)
{
    const auto delay = std::make_shared<int64_t>(0);
    ann.getDelay = bob.getDelay = [delay] { return *delay; };
    Meet(names);
    MatchClient& player = PlayerOf(0);
    std::map<int, ShownTurn> shown[2]; // by ann and by bob, at the begin of each turn
    for (MatchClient* client : {&ann, &bob})
        client->flow->OnTurnWillBegin.Add(
            client, [&, client](const Turn& turn) { shown[client == &bob].try_emplace(turn.m_index, *client->flow); });
    player.onOwnTurn = [] {};
    for (const int turn : {0, 2}) {
        ASSERT_TRUE(RunToTurn(turn));
        *delay = 100'000; // milliseconds, longer than the turn
        player.Do([&] {
            const auto cards = BoosterCardManager::Of(player.flow->GetLocalPlayer()).GetAllBoosterCards();
            ASSERT_EQ(cards.size(), 3u) << "the refused cards haven't returned to the hand";
            for (const Ref<BoosterCard>& card : cards)
                PlayCard(*card);
        });
        Run(20);
        EXPECT_EQ(player.flow->GetOpponentPlayer().GetPlayerHand().GetAllUnlockedTiles().size(), unlockedTiles);
        const SceneObject& timer = player.flow->GetTurnTimer().GetObject();
        EXPECT_EQ(timer.GetComponents<TimerTurnModifier>().size(), timerChanges);
        *delay = 0;
        ASSERT_TRUE(RunToTurn(turn + 1));
        EXPECT_EQ(timer.GetComponents<TimerTurnModifier>().size(), 0u);
        for (const GamePlayer* seated : {&player.flow->GetLocalPlayer(), &player.flow->GetOpponentPlayer()}) {
            const SceneObject& display = seated->GetPlayerInfoDisplay()->GetTimeModifierDisplay()->GetObject();
            EXPECT_EQ(display.GetComponentInChildren<TextMesh>()->GetTransform().GetScale().x, 0)
                << "a panel still shows a change of the timer";
        }
        for (int kind = 0; kind < ShownTurn::KindCount; ++kind)
            EXPECT_EQ(shown[0].at(turn + 1).texts[kind].str(), shown[1].at(turn + 1).texts[kind].str());
    }
}

TEST_F(RefusedCardsTest, LeaveNoEffectOnOtherCards)
{
    PlayTooLate("seal,raven,wild_card", /*unlockedTiles=*/7, /*timerChanges=*/0);
}
// "rusty_lock" locks three of the opponent's seven tiles, and "borrowed_time" changes the length of two turns.
TEST_F(RefusedCardsTest, LeaveNoEffectOnTilesAndTimers)
{
    PlayTooLate("deep_pockets,rusty_lock,borrowed_time", /*unlockedTiles=*/4, /*timerChanges=*/2);
}

// Rooms of earlier versions drop unknown fields from the states that they pass on. Devices then read them as 0.
TEST_F(MatchTest, EffectsOfCardsSurviveStatesWithoutTheirFields)
{
    Meet("seal,raven,spark");
    const auto cardsOf = [](const MatchClient& device, int64_t player) -> BoosterCardManager& {
        return BoosterCardManager::Of(*device.flow->GetGamePlayerWithId(player));
    };
    MatchClient& player = PlayerOf(2);
    player.onOwnTurn = [&] {
        if (player.flow->GetCurrentTurn()->m_index != 2) player.PlayWord();
    };
    ASSERT_TRUE(RunToTurn(2));
    PlayerOf(3).onOwnTurn = [] {};
    constexpr int EndingTurn = 4; // when it begins, the effects end
    std::vector<Ref<ActiveLetterTile>> tiles;
    for (MatchClient* device : {&ann, &bob})
        device->Do([&] {
            tiles.emplace_back(
                device->flow->GetGamePlayerWithId(player.id)->GetPlayerHand().GetAllActiveLetterTiles()[0]);
            tiles.back()->BlockUntil(EndingTurn);
            tiles.back()->GetTileModifier()->ActivateDiscardIfNotUsed(EndingTurn, *tiles.back());
            BoosterCardManager& cards = cardsOf(*device, player.id);
            cards.GetAllBoosterCards()[0]->LockUntil(EndingTurn);
            cards.DestroyBoosterInHand(*cards.GetAllBoosterCards()[1]);
        });
    // Without the hands' sizes, a device takes the effects for unknown, not for ended.
    EndTurn(player, [](GameState& state) { state.m_player1HandSize = state.m_player2HandSize = 0; });
    ASSERT_TRUE(RunToTurn(3));
    for (const Ref<ActiveLetterTile>& tile : tiles)
        EXPECT_TRUE(tile && tile->IsBlocked());
    for (const MatchClient* device : {&ann, &bob}) {
        const auto cards = cardsOf(*device, player.id).GetAllBoosterCards();
        ASSERT_EQ(cards.size(), 2u);
        EXPECT_TRUE(cards[0]->IsLocked());
    }
    // Rooms of a later version know these fields, but not the turn in which a tile is discarded.
    EndTurn(PlayerOf(3), [](GameState& state) {
        state.m_player1HandSize = state.m_player2HandSize = 7;
        for (const auto* hand : {&state.m_player1Hand, &state.m_player2Hand})
            for (const auto& tile : *hand)
                tile->m_burnsAt = 0;
    });
    ASSERT_TRUE(RunToTurn(EndingTurn));
    for (const Ref<ActiveLetterTile>& tile : tiles)
        EXPECT_FALSE(tile && tile->GetMostRecentHand()->FindTileInHand(*tile));
}

TEST_F(MatchTest, ShowsTheBlockersOfTheRoomsState)
{
    Meet();
    ann.onOwnTurn = bob.onOwnTurn = [] {};
    ASSERT_TRUE(RunToTurn(0));
    // The blockers of two squares, turn by turn: a stone (1) and ice (2), then ice and nothing (0).
    const int32_t kinds[][2] = {{1, 2}, {2, 0}};
    for (int turn = 0; turn < 2; ++turn) {
        EndTurn(PlayerOf(turn), [&](GameState& state) {
            for (const int x : {0, 1})
                state.m_boardLayout(x, 0).m_blocked = kinds[turn][x];
        });
        ASSERT_TRUE(RunToTurn(turn + 1));
        for (const MatchClient* player : {&ann, &bob})
            for (const int x : {0, 1}) {
                const ActiveBoardBlocker* blocker = player->flow->GetGameBoard().GetSquare(x, 0).GetCurrentBlocker();
                const bool isShown = blocker && blocker->GetObject().IsActive();
                EXPECT_EQ(isShown ? static_cast<int32_t>(blocker->GetBlockerType()) : 0, kinds[turn][x]);
            }
    }

    // Ice that has melted at the start of the turn doesn't come back, even if the state still has it.
    EndTurn(PlayerOf(2), [](GameState& state) {
        state.m_boardLayout(1, 0).m_blocked = 2;
        state.m_boardLayout(1, 0).m_blockedUntil = 2;
    });
    ASSERT_TRUE(RunToTurn(3));
    for (const MatchClient* player : {&ann, &bob})
        EXPECT_FALSE(player->flow->GetGameBoard().GetSquare(1, 0).IsBlocked());
}

TEST_F(MatchTest, ATileThatIsDraggedWhenTheTurnEndsIsKept)
{
    Meet();
    Ref<ActiveLetterTile> held;
    bob.onOwnTurn = [&] {
        held = bob.flow->GetLocalPlayer().GetPlayerHand().GetAtIndex(2);
        held->MoveOpponentTileToSquare(nullptr); // to no square: the tile is being dragged
        bob.onOwnTurn = [&] { bob.PlayWord(); };
    };
    ASSERT_TRUE(RunUntil([&] { return held && bob.flow->GetLocalPlayer().IsTurnFinished(); }));
    const int nextTurn = static_cast<int>(bob.endedTurns.size()) + 1;
    ASSERT_TRUE(RunToTurn(nextTurn));
    ASSERT_TRUE(held && held->IsDragged());
    PlayerHand& hand = bob.flow->GetLocalPlayer().GetPlayerHand();
    EXPECT_EQ(hand.GetNumberOfTilesInHand(), 6) << "the dragged tile must not be in the hand yet";
    bob.Do([&] { hand.AddToHand(*held); });
    ExpectAgreement(nextTurn + 1);
}

TEST_F(MatchTest, CanBeDrawn)
{
    Meet("freeze_time,encore,meteor");
    ASSERT_TRUE(RunToTurn(6));
    MatchClient& player = PlayerOf(8);
    player.onOwnTurn = [&] { player.LayWord(); };
    ASSERT_TRUE(RunUntil([&] { return player.turns.contains(8); }));
    Run(6);
    player.Do([] { EXPECT_TRUE(std::filesystem::exists(Screen::Save("match"))); });
}

TEST(Practice, NeedsNoLogin)
{
    World world;
    Scenes::Load("Board");
    ASSERT_TRUE(world.RunUntil([] { return GameFlow::Instance() && GameFlow::Instance()->GetCurrentTurn(); }));
    EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
    GameFlow& match = *GameFlow::Instance();
    EXPECT_TRUE(match.IsGameAgainstAI());
    EXPECT_EQ(match.GetLocalPlayer().GetPlayerHand().GetNumberOfTilesInHand(), 7) << "the hand isn't full";
}
