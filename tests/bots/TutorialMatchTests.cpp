#include "boosters/BoosterExecutor.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "match/board/GhostTile.h"
#include "match/players/SubmitButton.h"
#include "match/popups/Dimmer.h"
#include "matchscreen/widgets/Emote.h"
#include "platform/log/Log.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/boosters/Booster.h"
#include "tests/support/MatchClient.h"
#include "ui/texts/LanguageSelection.h"
#include "words/Letters.h"

#include <gtest/gtest.h>

namespace {

// Somebody who has just installed the game, and does what the guide says.
class TutorialMatch : public testing::TestWithParam<Language> {
protected:
    TutorialMatch()
    {
        client.Do([&] {
            UserMethods::PlayerState().TutorialPlayed = false;
            LanguageSelection::SetAppLanguage(GetParam());
        });
        client.EnterMatch();
        client.onOwnTurn = [] {};
    }

    bool RunUntil(const std::function<bool()>& condition, double limit = 60)
    {
        constexpr double Frame = 1 / 30.0;
        for (double time = 0; time < limit && !condition(); time += Frame)
            client.Step(Frame);
        return condition();
    }
    bool IsTurn(int index) const
    {
        const Turn* turn = client.flow->GetCurrentTurn();
        return turn && turn->m_index == index && !turn->GetPlayer()->IsTurnFinished();
    }
    void Submit()
    {
        ASSERT_TRUE(RunUntil([&] { return client.flow->GetSubmitButton()->IsInteractable(); }, 5));
        client.Do([&] { dynamic_cast<LocalGamePlayer&>(client.flow->GetLocalPlayer()).SubmitWord(); });
    }
    // A letter of the hand on every ghost.
    void FollowGhosts()
    {
        const GameBoard& board = client.flow->GetGameBoard();
        ASSERT_TRUE(RunUntil([&] { return !board.GetGhostTiles().empty(); }, 10));
        client.Do([&] {
            const PlayerHand& hand = client.flow->GetLocalPlayer().GetPlayerHand();
            while (GhostTile* ghost = board.GetFirstActiveGhostTile()) {
                const auto tiles = hand.GetAllActiveLetterTiles();
                const auto fits = std::ranges::find_if(tiles, [&](const auto& tile) {
                    return Letters::ToText(tile->GetTile()->m_letter) == ghost->GetLetter();
                });
                ASSERT_NE(fits, tiles.end()) << ghost->GetLetter();
                (*fits)->RemoveFromHand();
                for (const Ref<BoardSquare>& square : board.GetAllBoardSquares())
                    if (square->GetGhostTile() == ghost) square->SetContainedTile(fits->Get());
            }
        });
    }
    // At once, while the guide still points at it.
    void PlayFirstAid(BoosterCard& card)
    {
        const BoosterExecutor& executor = BoosterExecutor::Of(*client.flow);
        ASSERT_TRUE(RunUntil([] { return Dimmer::Instance()->IsVisible(); }, 5));
        client.Do([&] { card.BoosterActivated(card); });
        RunUntil([] { return false; }, 8);
        EXPECT_TRUE(Dimmer::Instance()->IsVisible()) << "it is dark for as long as the player chooses";
        client.Do([&] {
            for (ActiveLetterTile* offered : Scenes::FindComponents<ActiveLetterTile>())
                if (offered->GetObject().GetLayer() == "_MaskedUI" && executor.IsBoosterExecuting())
                    return offered->OnClick(*offered);
        });
        EXPECT_TRUE(RunUntil([&] { return !executor.IsBoosterExecuting(); }, 10));
        EXPECT_EQ(client.flow->GetLocalPlayer().GetPlayerHand().GetNumberOfTilesInHand(), 8);
        EXPECT_FALSE(Dimmer::Instance()->IsVisible());
        RunUntil([] { return false; }, 3);
        client.Do([] {
            for (const Emote* bubble : Scenes::FindComponents<Emote>())
                EXPECT_NE(bubble->GetKey(), "tutorial.match.first_aid") << "it has been played";
        });
    }
    std::string LastWord() const { return client.flow->GetGameBoard().GetAllMoveResults().back().GetWord(); }

    Log::Capture log;
    MatchClient client{"ann"};
};

} // namespace

TEST_P(TutorialMatch, CanBePlayedAsTheGuideSays)
{
    const std::map<Language, std::vector<std::string>> words = {
        {Language::en, {"HELLO", "MANGO", "REMIX", "HOME"}}, {Language::sv, {"HALLÅ", "FÅGEL", "KAFFE", "HÄST"}},
        {Language::fr, {"SALUT", "FRUIT", "CAFE", "SUCRE"}}, {Language::de, {"HALLO", "RADIO", "KARTE", "HONIG"}},
        {Language::it, {"SALVE", "MIELE", "TEMPO", "SOLE"}}, {Language::es, {"HOLA", "PLAYA", "TAPAS", "HIELO"}}};
    for (int turn = 0; turn < 4; ++turn) {
        ASSERT_TRUE(RunUntil([&] { return IsTurn(turn); })) << turn;
        if (turn % 2 == 0) {
            FollowGhosts();
            Submit();
        }
        ASSERT_TRUE(RunUntil([&] { return !IsTurn(turn); })) << turn;
        ASSERT_TRUE(
            RunUntil([&] { return client.flow->GetGameBoard().GetAllMoveResults().size() > size_t(turn); }, 10));
        EXPECT_EQ(LastWord(), words.at(GetParam())[size_t(turn)]);
    }
    const char* cards[] = {"first_aid", "new_hand", "freeze_time"};
    for (int turn = 4; turn < 10; turn += 2) {
        ASSERT_TRUE(RunUntil([&] { return IsTurn(turn); })) << turn;
        const BoosterCardManager& hand = BoosterCardManager::Of(client.flow->GetLocalPlayer());
        ASSERT_TRUE(RunUntil([&] { return hand.GetAllBoosterCards().size() == size_t(turn / 2 - 1); }, 10));
        EXPECT_EQ(hand.GetAllBoosterCards().back()->GetBooster()->boosterInternalName, cards[turn / 2 - 2]);
        if (turn == 4) PlayFirstAid(*hand.GetAllBoosterCards().back());
        const bool findsNoWord = turn == 6 && GetParam() == Language::en;
        if (findsNoWord)
            EXPECT_TRUE(RunUntil([&] { return !IsTurn(turn); }, 150)) << "the clock stands still, but not for ever";
        else
            client.Do([&] { client.PlayWord(); });
    }
    ASSERT_TRUE(RunUntil([&] { return client.isOver; }, 90));
    for (const char* step : {"Step_3", "Step_4", "Step_5", "Step_6", "Step_7", "Step_8", "Step_9", "Step_10", "Step_11",
                             "Step_12", "Step_14", "Step_15", "Step_16", "Step_17", "Step_18"})
        EXPECT_TRUE(log.Contains(step)) << step;
}

INSTANTIATE_TEST_SUITE_P(AllLanguages, TutorialMatch,
                         testing::Values(Language::en, Language::sv, Language::fr, Language::de, Language::it,
                                         Language::es),
                         [](const auto& info) { return std::string(NameOf(info.param)); });
