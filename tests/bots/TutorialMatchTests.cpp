#include "boosters/BoosterExecutor.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "match/board/GhostTile.h"
#include "match/players/SubmitButton.h"
#include "match/popups/Dimmer.h"
#include "matchscreen/widgets/Emote.h"
#include "platform/drawing/Renderer.h"
#include "platform/log/Log.h"
#include "platform/touch/Touch.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/boosters/Booster.h"
#include "tests/support/MatchClient.h"
#include "ui/texts/LanguageSelection.h"
#include "words/Letters.h"

#include <gtest/gtest.h>

namespace {

// The tutorial match of a player who has just installed the game.
class GuidedMatch {
protected:
    explicit GuidedMatch(Language language)
    {
        client.Do([&] {
            UserMethods::PlayerState().TutorialPlayed = false;
            LanguageSelection::SetAppLanguage(language);
        });
        client.EnterMatch();
        client.onOwnTurn = [] {}; // the test plays the turns itself
    }

    // Runs the match until the condition holds, but at most for `limit` seconds. Returns whether it holds.
    bool RunUntil(const std::function<bool()>& condition, double limit = 60)
    {
        constexpr double Frame = 1 / 30.0;
        for (double time = 0; time < limit && !condition(); time += Frame)
            client.Step(Frame);
        return condition();
    }
    // Whether the turn with this index has begun, and its player hasn't submitted it yet.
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
    // Lays the matching tile of the player's hand on every ghost tile.
    void FillGhostTiles()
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
    std::string LastWord() const { return client.flow->GetGameBoard().GetAllMoveResults().back().GetWord(); }

    Log::Capture log;
    MatchClient client{"ann"};
};

// A player who does what the guide says.
class TutorialMatch : public GuidedMatch, public testing::TestWithParam<Language> {
protected:
    TutorialMatch() : GuidedMatch(GetParam()) {}

    // Plays the card at once, while the guide still highlights it, then picks one of the tiles that it offers.
    void PlayFirstAid(BoosterCard& card)
    {
        const BoosterExecutor& executor = BoosterExecutor::Of(*client.flow);
        ASSERT_TRUE(RunUntil([] { return Dimmer::Instance()->IsVisible(); }, 5));
        client.Do([&] { card.BoosterActivated(card); });
        RunUntil([] { return false; }, 0.2); // only lets time pass
        EXPECT_EQ(card.GetObject().Find("turn/flip/picture")->GetLayer(), "_MaskedUI")
            << "the played card isn't highlighted";
        RunUntil([] { return false; }, 8);
        EXPECT_TRUE(Dimmer::Instance()->IsVisible()) << "the match must stay dimmed while the player chooses a tile";
        client.Do([&] {
            for (ActiveLetterTile* offered : Scenes::FindComponents<ActiveLetterTile>())
                if (offered->GetObject().GetLayer() == "_MaskedUI" && executor.IsBoosterExecuting())
                    return offered->OnClick(*offered);
        });
        EXPECT_TRUE(RunUntil([&] { return !executor.IsBoosterExecuting(); }, 10));
        EXPECT_EQ(client.flow->GetLocalPlayer().GetPlayerHand().GetNumberOfTilesInHand(), 8)
            << "the chosen tile hasn't joined the seven others";
        EXPECT_FALSE(Dimmer::Instance()->IsVisible());
        RunUntil([] { return false; }, 3);
        client.Do([] {
            for (const Emote* bubble : Scenes::FindComponents<Emote>())
                EXPECT_NE(bubble->GetKey(), "tutorial.match.first_aid")
                    << "the guide still asks for a card that has been played";
        });
    }
};

// On a device that sleeps in every turn. The parameters are the seconds from the turn's start until it sleeps, and the
// seconds for which it sleeps.
class SleepyMatch : public GuidedMatch, public testing::TestWithParam<std::tuple<double, double>> {
protected:
    SleepyMatch() : GuidedMatch(Language::en) {}
};

// A player who doesn't always do what the guide says.
class GuideOfMatch : public GuidedMatch, public testing::Test {
protected:
    GuideOfMatch() : GuidedMatch(Language::en) {}

    void Run(double seconds)
    {
        RunUntil([] { return false; }, seconds);
    }
    void Drag(Vector3 from, Vector3 to)
    {
        client.Do([&] { Touch::Press(from.x, from.y); });
        Run(0.1);
        for (const float part : {0.3f, 0.6f, 1.0f}) {
            client.Do([&] { Touch::Move(from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * part); });
            Run(0.2);
        }
        client.Do([] { Touch::Release(); });
        Run(0.1);
    }
    // Returns the text key of the phrase that the guide says, without "tutorial.match.", or "" if there is none.
    std::string PhraseOfGuide()
    {
        constexpr std::string_view Prefix = "tutorial.match.";
        std::string phrase;
        client.Do([&] {
            for (const Emote* bubble : Scenes::FindComponents<Emote>())
                if (bubble->GetKey().starts_with(Prefix) && !bubble->IsDismissed())
                    phrase = bubble->GetKey().substr(Prefix.size());
        });
        return phrase;
    }
    bool WaitForPhrase(const std::string& key, double limit)
    {
        return RunUntil([&] { return PhraseOfGuide() == key; }, limit);
    }
    bool IsDimmed()
    {
        bool isDimmed = false;
        client.Do([&] { isDimmed = Dimmer::Instance()->IsVisible(); });
        return isDimmed;
    }
    bool IsFingerVisible()
    {
        float alpha = 0;
        client.Do([&] { alpha = Scenes::Find("match/table/tutorial/finger")->GetComponent<Renderer>()->GetAlpha(); });
        return alpha > 0;
    }
    void PlayAsGuided(int turn)
    {
        ASSERT_TRUE(RunUntil([&] { return IsTurn(turn); }));
        FillGhostTiles();
        Submit();
    }
    void Pass()
    {
        client.Do([&] { client.flow->SubmitLocalPlayer(client.id, /*timeRanOut=*/false); });
    }
    BoosterCard& LastCard() const
    {
        return *BoosterCardManager::Of(client.flow->GetLocalPlayer()).GetAllBoosterCards().back();
    }
};

} // namespace

TEST_P(TutorialMatch, CanBePlayedAsTheGuideSays)
{
    // The player lays the first and the third word, the guide the others.
    const std::map<Language, std::vector<std::string>> words = {
        {Language::en, {"HELLO", "MANGO", "REMIX", "HOME"}}, {Language::sv, {"HALLÅ", "FÅGEL", "KAFFE", "HÄST"}},
        {Language::fr, {"SALUT", "FRUIT", "CAFE", "SUCRE"}}, {Language::de, {"HALLO", "RADIO", "KARTE", "HONIG"}},
        {Language::it, {"SALVE", "MIELE", "TEMPO", "SOLE"}}, {Language::es, {"HOLA", "PLAYA", "TAPAS", "HIELO"}}};
    for (int turn = 0; turn < 4; ++turn) {
        ASSERT_TRUE(RunUntil([&] { return IsTurn(turn); })) << turn;
        if (turn % 2 == 0) {
            FillGhostTiles();
            Submit();
        }
        ASSERT_TRUE(RunUntil([&] { return !IsTurn(turn); })) << turn;
        ASSERT_TRUE(
            RunUntil([&] { return client.flow->GetGameBoard().GetAllMoveResults().size() > size_t(turn); }, 10));
        EXPECT_EQ(LastWord(), words.at(GetParam())[size_t(turn)]);
    }
    // From now on, the player finds words without help, and gets a card in each turn. `GetAllBoosterCards` also
    // returns those that were played.
    const char* cards[] = {"first_aid", "new_hand", "freeze_time"};
    for (int turn = 4; turn < 10; turn += 2) {
        ASSERT_TRUE(RunUntil([&] { return IsTurn(turn); })) << turn;
        const BoosterCardManager& hand = BoosterCardManager::Of(client.flow->GetLocalPlayer());
        ASSERT_TRUE(RunUntil([&] { return hand.GetAllBoosterCards().size() == size_t(turn / 2 - 1); }, 10));
        EXPECT_EQ(hand.GetAllBoosterCards().back()->GetBooster()->boosterInternalName, cards[turn / 2 - 2]);
        if (turn == 4) PlayFirstAid(*hand.GetAllBoosterCards().back());
        const bool findsNoWord = turn == 6 && GetParam() == Language::en;
        if (findsNoWord)
            EXPECT_TRUE(RunUntil([&] { return !IsTurn(turn); }, 150))
                << "the turn must end by itself, though the script pauses the timer";
        else
            client.Do([&] { client.PlayWord(); });
    }
    ASSERT_TRUE(RunUntil([&] { return client.isOver; }, 90));
    // Steps 1 and 2 belong to the menus. Step 13 would be the use of the second card, which this player doesn't play.
    for (const char* step : {"Step_3", "Step_4", "Step_5", "Step_6", "Step_7", "Step_8", "Step_9", "Step_10", "Step_11",
                             "Step_12", "Step_14", "Step_15", "Step_16", "Step_17", "Step_18"})
        EXPECT_TRUE(log.Contains(step)) << step << " wasn't reported";
}

TEST_F(GuideOfMatch, AsksForTheWordAgainWhenATileIsTakenBack)
{
    // `request` is the phrase with which the guide asks for the word, `whenLaid` the one for a player who has laid it.
    for (const auto& [turn, request, whenLaid] : {std::tuple(0, "first_word", "submit"), {2, "cross", ""}}) {
        SCOPED_TRACE(turn);
        ASSERT_TRUE(RunUntil([&] { return IsTurn(turn); }));
        ASSERT_TRUE(WaitForPhrase(request, 5));
        FillGhostTiles();
        EXPECT_TRUE(WaitForPhrase(whenLaid, 2));
        Run(2);
        const auto laid = client.flow->GetGameBoard().FindPlayedTiles();
        const Vector3 square = laid.back()->GetBoardSquare()->GetTransform().GetPosition();
        Drag(square, {0, -480, 0}); // to the hand
        ASSERT_TRUE(laid.back()->IsInHand());
        EXPECT_TRUE(WaitForPhrase(request, 3));
        Run(1);
        EXPECT_TRUE(IsDimmed());
        EXPECT_EQ(laid.back()->GetObject().GetLayer(), "_MaskedUI") << "the tile in the hand isn't highlighted";
        constexpr Vector3 DragOffset(0, 20, 0); // from the finger to the dragged tile
        Drag(laid.back()->GetTransform().GetPosition(), square - DragOffset);
        EXPECT_TRUE(WaitForPhrase(whenLaid, 2));
        Run(8);
        EXPECT_EQ(PhraseOfGuide(), whenLaid);
        Submit();
        Run(1);
        EXPECT_EQ(PhraseOfGuide(), "");
        EXPECT_FALSE(IsDimmed());
    }
}

TEST_F(GuideOfMatch, ShowsHowToTakeBackAMisplacedTile)
{
    for (const int turn : {0, 2}) {
        SCOPED_TRACE(turn);
        ASSERT_TRUE(RunUntil([&] { return IsTurn(turn); }));
        FillGhostTiles();
        EXPECT_FALSE(RunUntil([&] { return IsFingerVisible(); }, 3));
        const Ref<ActiveLetterTile> misplaced =
            client.flow->GetLocalPlayer().GetPlayerHand().GetAllActiveLetterTiles().front();
        Drag(misplaced->GetTransform().GetPosition(), {0, -150, 0}); // to the board
        ASSERT_FALSE(misplaced->IsInHand());
        EXPECT_TRUE(RunUntil([&] { return IsFingerVisible(); }, 3));
        Drag(misplaced->GetTransform().GetPosition(), {0, -480, 0}); // back to the hand
        ASSERT_TRUE(misplaced->IsInHand());
        Run(0.5);
        EXPECT_FALSE(RunUntil([&] { return IsFingerVisible(); }, 3));
        Submit();
    }
}

TEST_F(GuideOfMatch, StopsExplainingACardWhenItIsPlayedOrTheTurnEnds)
{
    PlayAsGuided(0);
    PlayAsGuided(2);
    ASSERT_TRUE(RunUntil([&] { return IsTurn(4); }));
    ASSERT_TRUE(WaitForPhrase("first_aid", 10));
    client.Do([] {
        for (Emote* bubble : Scenes::FindComponents<Emote>())
            bubble->SetDismissed(); // as when the player taps on it
    });
    Run(1);
    client.Do([&] { client.PlayWord(); });
    RunUntil([&] { return IsTurn(6) || PhraseOfGuide() == "first_aid"; });
    EXPECT_NE(PhraseOfGuide(), "first_aid") << "the guide explains the card again after the turn has ended";

    // The next two cards are played right after the guide has shown how.
    for (const int turn : {6, 8}) {
        ASSERT_TRUE(RunUntil([&] { return IsTurn(turn); }));
        const BoosterCardManager& hand = BoosterCardManager::Of(client.flow->GetLocalPlayer());
        ASSERT_TRUE(RunUntil([&] { return hand.GetAllBoosterCards().size() == size_t(turn / 2 - 1); }, 10));
        Run(1.5);
        ASSERT_TRUE(RunUntil([&] { return IsDimmed(); }, 5));
        Run(3.5); // while the guide shows how to play the card
        Drag(LastCard().GetTransform().GetPosition() + Vector3(0, 40, 0), {0, 0, 0}); // by its upper half, to the board
        EXPECT_TRUE(LastCard().IsActivated());
        Run(0.5);
        EXPECT_FALSE(IsFingerVisible()) << "the guide still shows how to play a card that has been played";
        EXPECT_FALSE(IsDimmed());
        Run(4);
        EXPECT_FALSE(IsDimmed());
        Pass();
    }
}

TEST_F(GuideOfMatch, SaysNothingAboutATurnThatHasEnded)
{
    PlayAsGuided(0);
    PlayAsGuided(2);
    ASSERT_TRUE(RunUntil([&] { return IsTurn(4); }));
    ASSERT_TRUE(WaitForPhrase("first_aid", 10));
    client.Do([&] { LastCard().BoosterActivated(LastCard()); }); // the player then picks none of the tiles
    ASSERT_TRUE(RunUntil([&] { return !IsTurn(4); }, 200));
    EXPECT_FALSE(WaitForPhrase("no_hurry", 8)); // which is for a player whose time runs out

    // The next word is submitted before the guide has shown the next card.
    ASSERT_TRUE(RunUntil([&] { return IsTurn(6); }));
    client.Do([&] { client.LayWord(); });
    Submit();
    EXPECT_FALSE(IsTurn(6));
    EXPECT_FALSE(RunUntil([&] { return IsDimmed() || PhraseOfGuide() != ""; }, 4));
}

// The device sleeps in every turn, and again while the turn changes. After each sleep comes a single long frame.
TEST_P(SleepyMatch, CanBeFinished)
{
    const auto [awake, asleep] = GetParam();
    for (int turn = 0; turn < 10; ++turn) {
        SCOPED_TRACE(turn);
        const auto isOver = [&] { return !IsTurn(turn); };
        ASSERT_TRUE(RunUntil([&] { return IsTurn(turn); }));
        // The first four turns must not end without a word.
        if (turn <= 4) EXPECT_EQ(client.flow->GetGameBoard().GetAllMoveResults().size(), size_t(turn));
        RunUntil(isOver, awake);
        client.Step(asleep);
        if (turn == 0 || turn == 2) {
            FillGhostTiles();
            Submit();
        } else if (turn % 2 == 0 && IsTurn(turn)) {
            client.Do([&] { client.PlayWord(); });
        }
        ASSERT_TRUE(RunUntil(isOver, 150));
        client.Step(asleep);
    }
    EXPECT_TRUE(RunUntil([&] { return client.isOver; }));
}

INSTANTIATE_TEST_SUITE_P(, SleepyMatch, testing::Combine(testing::Values(0, 1.5, 4), testing::Values(70.0, 600.0)));

INSTANTIATE_TEST_SUITE_P(AllLanguages, TutorialMatch,
                         testing::Values(Language::en, Language::sv, Language::fr, Language::de, Language::it,
                                         Language::es),
                         [](const auto& info) { return std::string(NameOf(info.param)); });
