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

constexpr int32_t Trophies = 300;

struct Way {
    const char* name;
    GameType type;
    bool laysWords, opponentLaysWords;
    bool hearsLate;
    const char* whenLeft;
    const char* whenPlayed;
};

// A match of two, whose game could be closed at any moment.
class MatchToClose {
public:
    explicit MatchToClose(const Way& way) : type(way.type)
    {
        phone.Do([&] { Prepare(); });
        for (MatchClient* player : {&phone, &other}) {
            player->onOwnTurn = [this, player, way] {
                const auto submit = [player] { player->flow->SubmitLocalPlayer(player->id, false); };
                const bool laysWords = player == &phone ? way.laysWords : way.opponentLaysWords;
                if (way.hearsLate && player->flow->GetCurrentTurn()->m_index == 9) {
                    phone.GoOffline([&] {
                        if (player == &phone) submit();
                    });
                    if (player == &other) submit();
                } else if (laysWords) {
                    player->PlayWord();
                } else {
                    submit();
                }
            };
            player->Do([&] {
                const char* noCoins = type == GameType::Classic ? "false" : "true";
                RtpHost::Instance()->StartNewMatchingLifecycle(
                    {{"language", "en"}, {"doNotGiveWinRewardCoins", noCoins}});
            });
        }
        const auto isIn = [](MatchClient& player) { return player.GetProcess() == "ConnectedToRoom"; };
        EXPECT_TRUE(RunUntil([&] { return isIn(phone) && isIn(other); }));
        phone.EnterMatch();
        other.EnterMatch();
    }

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
        RunUntil([] { return false; }, seconds);
    }
    // What a player finds after closing the game now and starting it again.
    std::string CloseAndLook()
    {
        std::unique_ptr<const CopiedFiles> files;
        phone.Do([&] { files = std::make_unique<const CopiedFiles>(phone.world); });
        const World::Scope scope(phone.world); // comes back after the other game
        const MenuOfTest menu(files->folder, files->time);
        const TWUserState& state = UserMethods::PlayerState();
        const auto player = UserMethods::Player();
        Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
        EXPECT_EQ(CommerceMethods::AvailableCoins(), books.GetBalance(player->userId, 1));
        if (type == GameType::Tournament)
            EXPECT_EQ(state.TournamentWins, books.CountClaims(player->userId, TournamentWinRule))
                << "prizes go by them";
        EXPECT_EQ(Preferences::Current().Get("rankingIfLoss", 0), 0) << "the next match would change them again";
        const int32_t trophies = UserMethods::PublicPlayerState().trophies - Trophies;
        const auto& task = UserMethods::PlayerState().GetDailyChallenge(0);
        return (trophies > 0 ? "+" : "") + std::to_string(trophies) + " trophies, won " +
               std::to_string(state.GamesWon) + ", task " + std::to_string(task.CompletedAmountOnChallenge) + ", cup " +
               std::to_string(state.TournamentWins) + ":" + std::to_string(state.TournamentLosses) +
               (LevelUpNote().GetLevel() == player->GetLevel() ? ", new level" : "");
    }

    const GameType type;
    MatchClient phone{"phone"};
    MatchClient other{"other", phone.backend};

private:
    // As the search for an opponent leaves it, with a little missing to the next level.
    void Prepare() const
    {
        const bool isCup = type == GameType::Tournament, isRanked = type != GameType::Friend;
        const char* task = isCup ? "tournament_games" : isRanked ? "play" : "friend_game";
        TWUserState& state = UserMethods::PlayerState();
        state.ActiveTournamentTier = "wood";
        state.SetDailyChallenge(0, DailyChallengeController::Instance()->GetChallengeWithName(task));
        UserMethods::UpdatePlayerState();
        UserMethods::PublicPlayerState().trophies = Trophies;
        UserMethods::UpdatePublicPlayerState();

        const int32_t next = LevelWithoutCards(GameConfigMethods::GetGameConfig());
        const std::string experience =
            WriteJson(TWPublicUserState{.userExperience = GameConfigMethods::GetLevelConfigForLevel(next).minXp - 1});
        const auto player = UserMethods::Player();
        player->publicClientReadState = experience;
        UserMethods::PersistPlayer(player);
        phone.backend->GetPlayers().WriteDocument(phone.id, Players::PublicReadDocument, experience);

        RtpHost::Instance()->CurrentGameType = type;
        Preferences& preferences = Preferences::Current();
        preferences.Set("tournamentGame", isCup ? "true" : "false");
        preferences.Set("rankedGame", isRanked ? "true" : "false");
        if (isRanked)
            preferences.Set("rankingIfLoss",
                            RankingConfigMethods::GetTrophyChange(*player, PlayerEndGameStatusProto::Left));
        preferences.Save();
    }
};

} // namespace

TEST(ClosedMatch, CountsOnceAndAsItWasPlayed)
{
    constexpr const char *left = "-8 trophies, won 0, task 0, cup 0:0",
                         *cupLeft = "-8 trophies, won 0, task 0, cup 0:1";
    for (const Way& way : {
             Way{"won", GameType::Classic, true, false, false, left, "+16 trophies, won 1, task 1, cup 0:0, new level"},
             Way{"lost", GameType::Classic, false, true, false, left, "-8 trophies, won 0, task 1, cup 0:0, new level"},
             Way{"won against a friend", GameType::Friend, true, false, false, "0 trophies, won 0, task 0, cup 0:0",
                 "0 trophies, won 1, task 1, cup 0:0, new level"},
             Way{"cup won, heard late", GameType::Tournament, true, false, true, cupLeft,
                 "+16 trophies, won 1, task 1, cup 1:0, new level"},
             Way{"cup drawn", GameType::Tournament, false, false, false, cupLeft,
                 "+1 trophies, won 0, task 1, cup 1:0, new level"},
             Way{"cup lost", GameType::Tournament, false, true, false, cupLeft,
                 "-8 trophies, won 0, task 1, cup 0:1, new level"},
         }) {
        SCOPED_TRACE(way.name);
        MatchToClose match(way);
        ASSERT_TRUE(match.RunUntil([&] { return match.phone.turns.contains(8); }));
        EXPECT_EQ(match.CloseAndLook(), way.whenLeft);
        ASSERT_TRUE(match.RunUntil([&] { return match.other.flow->GetEndState() != nullptr; }));
        match.phone.ComeBack();
        ASSERT_TRUE(match.RunUntil([&] { return match.phone.flow->GetEndState() != nullptr; }));
        match.Run(0.1);
        EXPECT_FALSE(match.phone.isOver) << "the last word is still shown";
        EXPECT_EQ(match.CloseAndLook(), way.whenPlayed);
        ASSERT_TRUE(match.RunUntil([&] { return match.phone.isOver; }));
        for (const double later : {0.1, 8.0}) {
            match.Run(later);
            EXPECT_EQ(match.CloseAndLook(), way.whenPlayed) << later;
        }
    }
}
