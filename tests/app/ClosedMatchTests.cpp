/*
 * Plays matches of ten turns between two simulated players on one backend, and checks what the
 * first of them finds if the game is closed before or after the result is known. Each case builds
 * a `MatchToClose`, which stores the starting state, finds a match and enters it; its turn
 * handlers then act while `RunUntil` steps both players. At chosen moments the test starts a
 * second game on a copy of the phone's files and compares its summary with the expected text. The
 * match itself goes on after such a check, so one match is checked several times.
 */
#include "platform/files/Preferences.h"
#include "services/challenges/DailyChallengeController.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/LevelUpNote.h"
#include "services/settings/GameConfigMethods.h"
#include "services/settings/RankingConfigMethods.h"
#include "tests/support/CopiedFiles.h"
#include "tests/support/LevelWithoutCards.h"
#include "tests/support/MatchClient.h"
#include "tests/support/MenuOfTest.h"
#include "tests/support/TournamentWins.h"

using OstrelRTP::GameType;
using OstrelRTP::RtpHost;

namespace {

constexpr int32_t Coins = 1;      // the currency's id
constexpr int32_t Trophies = 300; // of the player before the match

// The results are those of `phone`: it wins if only it lays words, loses if only the opponent
// does, and draws if neither does.
struct Case {
    const char* name;
    GameType type;
    bool laysWords = false, opponentLaysWords = false; // a player who lays no words passes each turn
    bool isOfflineAtTheEnd = false;                    // from the last turn on, until the test reconnects the player
    const char* ifClosedEarly;                         // what `CloseAndSummarise` returns before the end of the match
    const char* ifClosedAfterwards;
};

// A match between two players. The game of the first, `phone`, could be closed at any moment.
class MatchToClose {
public:
    explicit MatchToClose(const Case& match) : type(match.type)
    {
        // Runs for `phone` only, and before the search starts, because the stored game type and
        // stake have to be there when the match begins.
        phone.Do([&] { Prepare(); });
        for (MatchClient* player : {&phone, &other}) {
            // The handler runs long after the constructor has returned, so it copies `match`. It
            // also keeps `this`, so the object must stay where it was built.
            player->onOwnTurn = [this, player, match] {
                constexpr int LastTurn = 9; // of ten, counted from 0
                const auto submit = [player] { player->SubmitMove(); };
                const bool laysWords = player == &phone ? match.laysWords : match.opponentLaysWords;
                // Tested before `laysWords`, so in an offline case nobody lays a word in the last
                // turn: the words of the earlier turns decide the match.
                if (match.isOfflineAtTheEnd && player->flow->GetCurrentTurn()->m_index == LastTurn) {
                    // If this is the phone's own turn, its move still reaches the server. But the phone gets neither an
                    // answer nor the result.
                    phone.GoOffline([&] {
                        if (player == &phone) submit();
                    });
                    // Comes after `GoOffline`, since this move ends the match and the phone must
                    // not receive the result.
                    if (player == &other) submit();
                } else if (laysWords) {
                    player->PlayWord();
                } else {
                    submit();
                }
            };
            player->Do([&] {
                // Only a classic match leaves the reward of coins for a win switched on.
                const char* noCoins = type == GameType::Classic ? "false" : "true";
                RtpHost::Instance()->StartNewMatchingLifecycle(
                    {{"language", "en"}, {"doNotGiveWinRewardCoins", noCoins}});
            });
        }
        const auto isIn = [](MatchClient& player) { return player.GetProcess() == "ConnectedToRoom"; };
        // An EXPECT, since GoogleTest's ASSERT macros can't be used in a constructor. After a
        // failure, the constructor goes on.
        EXPECT_TRUE(RunUntil([&] { return isIn(phone) && isIn(other); }));
        phone.EnterMatch();
        other.EnterMatch();
    }

    // Steps both players in turn, 1/20 s each, so neither gets ahead by more than a frame. The
    // condition is tested before each step and once more at the end, so it also counts if the last
    // step within `limit` fulfils it. It may therefore be called again after it was true, and
    // should have no side effects.
    bool RunUntil(const std::function<bool()>& condition, double limit = 300)
    {
        constexpr double Frame = 1.0 / 20;
        for (double time = 0; time < limit && !condition(); time += Frame) {
            phone.Step(Frame);
            other.Step(Frame);
        }
        return condition();
    }
    void Run(double seconds)
    {
        // The condition never holds, so the whole time passes: 0.1 s makes two steps.
        RunUntil([] { return false; }, seconds);
    }
    // Starts another game on a copy of the player's files, as if `phone` had been closed now. Returns a summary of what
    // the player finds there.
    std::string CloseAndSummarise()
    {
        // Declared before `menu`, so that the copied files outlive the game that runs on them.
        std::unique_ptr<const CopiedFiles> files;
        phone.Do([&] { files = std::make_unique<const CopiedFiles>(phone.world); });
        const World::Scope scope(phone.world); // makes this world the current one again after `menu`
        const MenuOfTest menu(files->folder, files->time);
        // From here on, the state is that of the game in `menu`, not that of `phone`.
        const TWUserState& state = UserMethods::PlayerState();
        const auto player = UserMethods::Player();
        Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
        EXPECT_EQ(CommerceMethods::AvailableCoins(), books.GetBalance(player->userId, Coins));
        if (type == GameType::Tournament)
            EXPECT_EQ(state.TournamentWins, books.CountClaims(player->userId, TournamentWinRule))
                << "the game shows other wins than the backend, which gives the prizes, has counted";
        // `Prepare` stores this stake for ranked matches. It has to be gone whether the match was
        // left or finished; for a match against a friend it was never set.
        EXPECT_EQ(Preferences::Current().Get("rankingIfLoss", 0), 0)
            << "the trophies at stake are still stored: the next start would change the trophies again";
        // Only the change counts: 316 trophies give "+16" and 292 give "-8". The minus comes from
        // `to_string`, the plus has to be added.
        const int32_t trophies = UserMethods::PublicPlayerState().trophies - Trophies;
        const auto& challenge = UserMethods::PlayerState().GetDailyChallenge(0);
        return (trophies > 0 ? "+" : "") + std::to_string(trophies) + " trophies, won " +
               std::to_string(state.GamesWon) + ", challenge " + std::to_string(challenge.CompletedAmountOnChallenge) +
               ", tournament " + std::to_string(state.TournamentWins) + ":" + std::to_string(state.TournamentLosses) +
               (LevelUpNote().GetLevel() == player->GetLevel() ? ", new level" : "");
    }

    // The order of these three matters: `other` is built with the backend of `phone`, so that both
    // meet on the same one.
    const GameType type;
    MatchClient phone{"phone"};
    MatchClient other{"other", phone.backend};

private:
    // Stores what the search for an opponent stores. The player lacks one point of experience to the next level.
    void Prepare() const
    {
        // A tournament match is ranked too, so it puts trophies at stake like a classic one.
        const bool isTournament = type == GameType::Tournament, isRanked = type != GameType::Friend;
        const char* challenge = isTournament ? "tournament_games" : isRanked ? "play" : "friend_game";
        TWUserState& state = UserMethods::PlayerState();
        state.ActiveTournamentTier = "wood";
        // Slot 0 is the one that `CloseAndSummarise` reads. The challenge fits the type of match,
        // so one finished match brings its progress to 1.
        state.SetDailyChallenge(0, DailyChallengeController::Instance()->GetChallengeWithName(challenge));
        UserMethods::UpdatePlayerState();
        UserMethods::PublicPlayerState().trophies = Trophies;
        UserMethods::UpdatePublicPlayerState();

        const int32_t next = LevelWithoutCards(GameConfigMethods::GetGameConfig());
        // If the next level began at 500 points, this would store 499, so any gain shows up as ",
        // new level" in the summary.
        const std::string experience =
            WriteJson(TWPublicUserState{.userExperience = GameConfigMethods::GetLevelConfigForLevel(next).minXp - 1});
        const auto player = UserMethods::Player();
        player->publicClientReadState = experience;
        UserMethods::PersistPlayer(player);
        // The backend gets the same document as the player's own data, so both start from the same
        // experience.
        phone.backend->GetPlayers().WriteDocument(phone.id, Players::PublicReadDocument, experience);

        RtpHost::Instance()->CurrentGameType = type;
        Preferences& preferences = Preferences::Current();
        preferences.Set("tournamentGame", isTournament ? "true" : "false");
        preferences.Set("rankedGame", isRanked ? "true" : "false");
        if (isRanked)
            preferences.Set("rankingIfLoss",
                            RankingConfigMethods::GetTrophyChange(*player, PlayerEndGameStatusProto::Left));
        preferences.Save();
    }
};

} // namespace

TEST(ClosedMatch, CountsOnceAndWithItsResult)
{
    // Leaving costs trophies but doesn't advance the challenge. In a tournament it also counts as
    // a loss, hence 0:1.
    constexpr const char *leftMatch = "-8 trophies, won 0, challenge 0, tournament 0:0",
                         *leftTournamentMatch = "-8 trophies, won 0, challenge 0, tournament 0:1";
    const Case cases[] = {
        {.name = "won",
         .type = GameType::Classic,
         .laysWords = true,
         .ifClosedEarly = leftMatch,
         .ifClosedAfterwards = "+16 trophies, won 1, challenge 1, tournament 0:0, new level"},
        {.name = "lost",
         .type = GameType::Classic,
         .opponentLaysWords = true,
         .ifClosedEarly = leftMatch,
         .ifClosedAfterwards = "-8 trophies, won 0, challenge 1, tournament 0:0, new level"},
        {.name = "won against a friend",
         .type = GameType::Friend,
         .laysWords = true,
         .ifClosedEarly = "0 trophies, won 0, challenge 0, tournament 0:0",
         .ifClosedAfterwards = "0 trophies, won 1, challenge 1, tournament 0:0, new level"},
        {.name = "won in a tournament while offline",
         .type = GameType::Tournament,
         .laysWords = true,
         .isOfflineAtTheEnd = true,
         .ifClosedEarly = leftTournamentMatch,
         .ifClosedAfterwards = "+16 trophies, won 1, challenge 1, tournament 1:0, new level"},
        {.name = "drawn in a tournament",
         .type = GameType::Tournament,
         .ifClosedEarly = leftTournamentMatch,
         // For the tournament, a draw counts as a win.
         .ifClosedAfterwards = "+1 trophies, won 0, challenge 1, tournament 1:0, new level"},
        {.name = "lost in a tournament",
         .type = GameType::Tournament,
         .opponentLaysWords = true,
         .ifClosedEarly = leftTournamentMatch,
         .ifClosedAfterwards = "-8 trophies, won 0, challenge 1, tournament 0:1, new level"},
    };
    for (const Case& testCase : cases) {
        SCOPED_TRACE(testCase.name);
        MatchToClose match(testCase);
        constexpr int LastTurnButOne = 8; // counted from 0
        // Turn 8 comes before the turn in which a phone may go offline, so this first closing
        // happens online in all cases.
        ASSERT_TRUE(match.RunUntil([&] { return match.phone.turns.contains(LastTurnButOne); }));
        EXPECT_EQ(match.CloseAndSummarise(), testCase.ifClosedEarly);
        // Waits for `other` first, because an offline phone can't get the result before
        // `GoOnline`. The phones of the other cases are online already.
        ASSERT_TRUE(match.RunUntil([&] { return match.other.flow->GetEndState() != nullptr; }));
        match.phone.GoOnline();
        ASSERT_TRUE(match.RunUntil([&] { return match.phone.flow->GetEndState() != nullptr; }));
        match.Run(0.1); // the result is there, but the last word is still being shown
        EXPECT_FALSE(match.phone.isOver) << "the match has ended before its last word was shown";
        EXPECT_EQ(match.CloseAndSummarise(), testCase.ifClosedAfterwards);
        ASSERT_TRUE(match.RunUntil([&] { return match.phone.isOver; }));
        // The times add up: the second closing comes 8.1 s after the match is over. An equal
        // summary shows that nothing was counted a second time.
        for (const double seconds : {0.1, 8.0}) {
            match.Run(seconds);
            EXPECT_EQ(match.CloseAndSummarise(), testCase.ifClosedAfterwards)
                << "if the game is closed later, after another " << seconds << " s";
        }
    }
}
