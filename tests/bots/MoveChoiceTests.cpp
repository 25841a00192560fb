#include "bots/player/AIOpponentPlayer.h"
#include "platform/log/Log.h"
#include "services/RtpHost.h"
#include "services/bots/AIBehaviourManager.h"
#include "services/player/UserMethods.h"
#include "tests/support/MatchOfTest.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

namespace {

// A bot that chooses from given moves. The player has begun the match, so the bot has the odd turns.
class MoveChoice : public testing::Test {
protected:
    using Moves = std::vector<std::pair<int, std::string>>; // score and word

    MoveChoice()
    {
        SceneObject::Instantiate("bots");
        UserMethods::PlayerState().TutorialPlayed = true;
        bot.GetObject().SetActive(true);
        bot.SetUser(match.opponent.GetUser());
        bot.StartSolver(); // reads the common words
        match.world.Run(0.1);
    }

    void SetScores(int ofPlayer, int ofBot)
    {
        match.player.SetScore(ofPlayer);
        bot.SetScore(ofBot);
    }
    static std::vector<FoundSolution> Make(const Moves& moves)
    {
        std::vector<FoundSolution> solutions;
        for (const auto& [score, word] : moves) {
            solutions.emplace_back(MoveResultSimple(/*isValid=*/true, score, word));
        }
        return solutions;
    }
    // Lets the bot pick from the moves 400 times. Returns how often it has picked each score.
    template <class Pick>
    std::map<int, int> CountPicks(const Moves& moves, Pick pick)
    {
        std::map<int, int> counts;
        for (int i = 0; i < 400; ++i) {
            auto solutions = Make(moves);
            ++counts[(bot.*pick)(solutions).GetExpectedMoveResult()->GetScore()];
        }
        return counts;
    }
    static std::set<int> ScoresOf(const std::map<int, int>& counts)
    {
        std::set<int> scores;
        for (const auto& [score, count] : counts)
            scores.insert(score);
        return scores;
    }

    Log::Capture log;
    MatchOfTest match{{"TEST"}}; // any valid word: without one, no dictionary is loaded
    AIOpponentPlayer& bot = *match.table.GetComponentInChildren<AIOpponentPlayer>(IncludeInactive);
};

constexpr auto Dynamic = &AIOpponentPlayer::PickSolutionDynamic; // in ordinary matches
constexpr auto Tournament = &AIOpponentPlayer::PickSolutionTournament;

} // namespace

TEST_F(MoveChoice, PicksShortCommonWordsInTheTutorial)
{
    // The bot first looks for a common word of at least four letters that scores up to 5, then for one that scores up
    // to 10, and so on. It takes the longest. AALII isn't a common word.
    const std::pair<Moves, const char*> cases[] = {
        {{{5, "CAT"}, {6, "GOOD"}, {9, "HOUSE"}, {10, "AALII"}}, "HOUSE"},
        {{{4, "GOOD"}, {9, "HOUSE"}}, "GOOD"},
        {{{30, "HOUSE"}, {12, "AALII"}}, "HOUSE"}}; // no common word scores 25 or less: the best move
    for (const auto& [moves, expected] : cases) {
        auto solutions = Make(moves);
        EXPECT_EQ(bot.PickSolution(solutions).GetExpectedMoveResult()->GetWord(), expected);
    }
}

TEST_F(MoveChoice, KeepsTheMatchClose)
{
    match.BeginTurn(1);
    SetScores(30, 10);
    const Moves moves = {{9, "CAT"},   {12, "DOG"},  {14, "GOOD"},  {14, "TREE"}, {14, "HAND"},
                         {14, "BIRD"}, {14, "SONG"}, {31, "HOUSE"}, {20, "AALII"}}; // the last is no common word
    // The bot is 20 points behind, and looks for a common word that scores 20, give or take 10.
    const auto counts = CountPicks(moves, Dynamic);
    EXPECT_EQ(ScoresOf(counts), (std::set{12, 14}));
    EXPECT_GT(counts.at(12), 100) << "scores aren't equally likely: those of many moves are preferred";

    match.BeginTurn(3); // the bot's next turn
    SetScores(10, 35);
    EXPECT_EQ(ScoresOf(CountPicks(moves, Dynamic)), (std::set{9, 12, 14}))
        << "a bot that is far ahead must still pick a low score";
    SetScores(90, 10);
    EXPECT_EQ(ScoresOf(CountPicks(moves, Dynamic)), std::set{31})
        << "if no move can catch up, the best one must be picked";

    bot.ActivatePowerTurn(); // aims for a lead of 20 points
    SetScores(10, 10);
    EXPECT_EQ(ScoresOf(CountPicks(moves, Dynamic)), (std::set{12, 14}));
}

TEST_F(MoveChoice, UsesTilesThatACardHasImproved)
{
    match.BeginTurn(1);
    SetScores(10, 0);
    const auto deal = [this](char16_t letter) {
        constexpr int32_t NoId = -1, NoOwner = 0; // the bag sets id and owner
        ActiveLetterTile& tile =
            match.bag.InstantiateNewTile(bot, std::make_shared<Tile>(letter, /*score=*/3, NoId, NoOwner));
        bot.GetPlayerHand().AddToHand(tile);
        return Ref(tile);
    };
    const Ref improved = deal(u'B'), other = deal(u'C');
    bot.SetBoosterTargets({improved});
    bot.UseBoosterTargets();
    for (const auto pick : {Dynamic, Tournament})
        for (int i = 0; i < 20; ++i) {
            auto moves = Make({{12, "CAT"}, {10, "BAT"}});
            moves[0].Add(other->GetTile()->m_id, /*x=*/4, /*y=*/4, /*hasCrossingWord=*/false);
            moves[1].Add(improved->GetTile()->m_id, /*x=*/4, /*y=*/4, /*hasCrossingWord=*/false);
            ASSERT_EQ((bot.*pick)(moves).GetExpectedMoveResult()->GetWord(), "BAT");
        }
}

TEST_F(MoveChoice, LetsAPlayerWinWhoHasLostTheLastMatch)
{
    UserMethods::PlayerState().CurrentLooseStreak = 1;
    match.BeginTurn(9); // the last turn of the match, with the bot 20 points behind: only CAT lets the player win
    SetScores(30, 10);
    EXPECT_EQ(ScoresOf(CountPicks({{19, "CAT"}, {20, "DOG"}, {25, "HOUSE"}}, Dynamic)), std::set{19});
}

TEST_F(MoveChoice, AimsHigherInTournaments)
{
    SceneObject::Create("host").AddComponent<OstrelRTP::RtpHost>().CurrentGameType = OstrelRTP::GameType::Tournament;
    UserMethods::PlayerState().TournamentWins = 9;
    match.BeginTurn(5);
    SetScores(60, 50);
    // The bot aims for the player's average in three turns, which is 20, plus 10 for the 9 wins, plus up to 14 at
    // random. It takes the common word whose score is the closest.
    const Moves moves = {{15, "CAT"}, {29, "GOOD"}, {45, "HOUSE"}, {60, "TREE"}};
    EXPECT_EQ(ScoresOf(CountPicks(moves, Tournament)), (std::set{29, 45}));
    EXPECT_EQ(ScoresOf(CountPicks({{15, "CAT"}, {36, "AALII"}}, Tournament)), std::set{36})
        << "an uncommon word must be picked if the common ones score too little";
}
