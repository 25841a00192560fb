/*
 * Checks trophies, tournaments, the inbox, gifts and daily challenges against a backend that runs
 * inside the test. The tests prepare a `PlayerOfTest`, change settings, preferences or the clock,
 * call the services, and let `FinishRequests` bring the backend's answers. Expectations before
 * that call concern what the device shows at once, those after it what remains once the backend
 * has decided. Settings and preferences are shared by the services, so a service is initialized
 * again after its document has been replaced.
 */
#include "platform/files/Preferences.h"
#include "platform/text/Dates.h"
#include "realtime/schema/end_state_generated.h"
#include "services/RtpHost.h"
#include "services/challenges/DailyChallenge.h"
#include "services/challenges/DailyChallengeController.h"
#include "services/player/MatchFigures.h"
#include "services/settings/InboxConfigMethods.h"
#include "services/settings/OneTileGiftConfigMethods.h"
#include "services/settings/RankingConfigMethods.h"
#include "tests/support/PlayerOfTest.h"
#include "tests/support/TournamentWins.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <tuple>

using namespace OstrelConnector;

namespace {

using Status = PlayerEndGameStatusProto;

// Replaces all settings that the backend has sent by this document.
void SetDocument(const std::string& name, const std::string& text)
{
    auto settings = std::make_shared<Settings>();
    settings->properties = {{name, text}};
    // Callers run the service's `Init` after this, so that it reads the new document.
    Methods::Persistence()->Put("client_settings", settings);
}

// An empty date sets no limit.
Tournament TournamentWithDates(const std::string& start, const std::string& lastEntry, const std::string& end)
{
    // Designated initializers must follow the order of the members, so the end comes before the
    // last entry here, unlike in the parameters.
    return {.startDate = start, .endDate = end, .lastDateToEnter = lastEntry};
}

} // namespace

TEST(Ranking, TrophiesFollowTheRules)
{
    PlayerOfTest player;
    struct Case {
        const char* rules;
        int32_t own, theirs; // the players' trophies before the match
        Status status;
        int32_t result; // the player's trophies after it
    };
    // Without fixed numbers, the results agree with the Elo formula with a factor of 32 and a
    // scale of 400. With 1200 trophies against 1000, a win is expected with about 0.76, so it
    // brings 32 * 0.24 = 7.7, rounded to 8, and a loss costs 24.3, rounded to 24. With 2000
    // against 1000, a win would round to 0, so the minimum of 1 applies. The minimum doesn't
    // concern losses: 16 * 0.01 rounds to 0, and the player keeps 1000. With fixed numbers, the
    // total may fall below 0.
    const Case cases[] = {
        {"{}", 1000, 1000, Status::Won, 1016},
        {"{}", 1000, 1000, Status::Lost, 984},
        {"{}", 1000, 1000, Status::Draw, 1001}, // a draw or a win brings at least one trophy
        {"{}", 1000, 1000, Status::Left, 984},
        {"{}", 1200, 1000, Status::Won, 1208},
        {"{}", 1200, 1000, Status::Lost, 1176},
        {"{}", 1000, 1200, Status::Won, 1024},
        {"{}", 1000, 1200, Status::Lost, 992},
        {"{}", 2000, 1000, Status::Won, 2001},
        // Of the player's lead, only 100 trophies count.
        {R"({"eloMaxDiff":100})", 1500, 1000, Status::Won, 1512},
        {R"({"eloMaxDiff":100})", 1500, 1000, Status::Lost, 1480},
        // `maxTrophies` is the first number for which a modifier doesn't count.
        {R"({"eloModifiers":{"maxTrophies":1001,"winsMultiplier":1.5}})", 1000, 1000, Status::Won, 1024},
        {R"({"eloModifiers":{"maxTrophies":1001,"lossMultiplier":0.01}})", 1000, 1000, Status::Lost, 1000},
        // Fixed numbers, whoever the opponent is.
        {R"({"useEloRanking":false})", 5, 1000, Status::Won, 15},
        {R"({"useEloRanking":false})", 5, 1000, Status::Resigned, -5},
        {R"({"useEloRanking":false})", 5, 1000, Status::Draw, 10},
        // Below 9 trophies, a match now counts 1, the default of an entry in `fixedRanking`.
        {R"({"useEloRanking":false,"fixedRanking":{"maxTrophies":9}})", 5, 1000, Status::Lost, 4},
    };
    for (const Case& given : cases) {
        // Each case brings its own document, so the modifiers of one don't reach the next. `{}`
        // leaves the defaults in force.
        SetDocument("RankingConfig1", given.rules);
        RankingConfigMethods::Init();
        EXPECT_EQ(RankingConfigMethods::GetNewThropieRating(given.own, given.theirs, given.status), given.result)
            << given.rules << " " << given.own << " " << given.theirs;
    }
    // The document of the last case is still loaded, and it lists no leagues.
    EXPECT_EQ(RankingConfigMethods::GetRankingForTrophyCount(5).leagueId, 0) << "settings without leagues have one";
    SetDocument("RankingConfig1", R"({"rankingLeagues":[{"leagueId":1},{"leagueId":2,"trophySpan":100},)"
                                  R"({"leagueId":3,"trophySpan":300,"rankingRewards":{"rewardId":"gem"}}]})");
    RankingConfigMethods::Init();
    // A league begins at its `trophySpan`; without one, at 0.
    for (const auto& [trophies, league, next] : {std::tuple(99, 1, 2), {100, 2, 3}, {5000, 3, 3}, {-7, 1, 1}}) {
        // 99 trophies are still league 1, and 100 begin league 2. At 5000, the highest league is
        // its own next one. With -7, below the start of all leagues, league 1 is both the current
        // and the next.
        EXPECT_EQ(RankingConfigMethods::GetRankingForTrophyCount(trophies).leagueId, league);
        EXPECT_EQ(RankingConfigMethods::GetNextRankingForTrophyCount(trophies).leagueId, next);
    }
    // Only league 3 has a reward, so "gem" is found only if the id 9 is taken as 3.
    EXPECT_TRUE(RankingConfigMethods::GetRankingReward(9, "gem"))
        << "an id above the highest league's must stand for that league";
}

TEST(Ranking, ClosingTheGameInAMatchCostsAsMuchAsGivingUp)
{
    PlayerOfTest player;
    UserMethods::PublicPlayerState().trophies = 500;
    UserMethods::UpdatePublicPlayerState();
    // The 500 trophies must be in the backend before the game starts again below.
    player.FinishRequests();
    // As `MatchStakes` stores them.
    Preferences::Current().Set("rankedGame", "true");
    Preferences::Current().Set("rankingIfLoss", -12);
    // The preferences are set before the start, as if the game had been closed during a ranked
    // match.
    player.StartGame();
    // The match never reported a result, so the stored loss is charged now: 500 - 12 = 488.
    RankingConfigMethods::UpdateStoredRankChange();
    EXPECT_EQ(UserMethods::PublicPlayerState().trophies, 488);
}

TEST(Tournaments, OpenAndCloseByTheirDates)
{
    PlayerOfTest player;
    Time::SetUtcNow(player.now); // the first day of 2026
    // On January 1, this one has begun, has been closed to new players for a day, and goes on for
    // four more.
    const Tournament running = TournamentWithDates("2025-12-20T00:00:00", "2025-12-31T00:00:00", "2026-01-05T00:00:00");
    EXPECT_TRUE(running.HasTournamentStarted());
    EXPECT_FALSE(running.IsTournamentOpenForEntry());
    EXPECT_FALSE(running.HasTournamentEnded());
    // All three dates are empty, so nothing limits this tournament.
    const Tournament always;
    EXPECT_TRUE(always.HasTournamentStarted() && always.IsTournamentOpenForEntry() && !always.HasTournamentEnded());
    // An unreadable start counts as past. Gifts do the opposite and stay hidden.
    EXPECT_TRUE(TournamentWithDates("some day", "", "2026-01-05T00:00:00").HasTournamentStarted())
        << "a tournament whose start can't be read never begins";
    // A date may come without a time.
    EXPECT_FALSE(TournamentWithDates("2026-02-01T00:00:00", "", "2026-03-01").HasTournamentStarted());
    EXPECT_TRUE(TournamentWithDates("", "", "2025-03-01").HasTournamentEnded());

    // A run in December counts for that year, even if its prize is claimed in January, when the settings may have the
    // dates of either year.
    const int64_t december = *ReadDate("2025-12-20"), january = *ReadDate("2026-01-02");
    for (const char* year : {"2025", "2026"}) {
        const auto date = [&](const char* rest) { return year + std::string(rest); };
        // With the dates of 2026, the feast still lies ahead in January, so the run that a player
        // can claim then is the one of the year before. With those of 2025, it is simply over.
        // Both must give 2025.
        const Tournament feast = TournamentWithDates(date("-12-01"), date("-12-26"), date("-12-29"));
        EXPECT_EQ(feast.GetSeason(january).year, 2025);
        EXPECT_FALSE(feast.GetSeason(january).isUnderWay);
    }
    EXPECT_EQ(running.GetSeason(december + 1).year, 2025); // just after its start
    EXPECT_EQ(running.GetSeason(january).year, 2026) << "a tournament that goes on in January counts for the new year";
    // Without dates, the year is that of the moment asked about.
    EXPECT_EQ(always.GetSeason(january).year, 2026);
    // The record's id joins the tournament's id and the season's year. This tournament has no
    // dates, so the year comes from the clock set above.
    EXPECT_EQ(TournamentHelper::GetRecordId({.id = "wood"}), "wood_2026");
}

TEST(Tournaments, PayTheRunsPrizeAndEachOneTimeRewardOnce)
{
    PlayerOfTest player;
    // The prizes and prices below are those of assets/backend/TournamentConfig1.json.
    const auto tournaments = TournamentMethods::GetAllTournaments();
    const Tournament& cup = *tournaments[1];
    const TournamentTier wood = cup.tournamentTiers[0], iron = cup.tournamentTiers[1];
    // Six wins in this tier pay two prizes, coins and a card. The parent product is made of the
    // tier and the number of wins.
    const auto ironPrize = *TournamentHelper::GetRewardsForTier(iron, /*winLevel=*/6);
    ASSERT_EQ(ironPrize.size(), 2u);
    EXPECT_EQ(ironPrize[0].m_rewardType, RewardType::Coin);
    EXPECT_EQ(ironPrize[0].m_totalAmount, 840);
    EXPECT_EQ(ironPrize[0].m_parentProduct, "TournamentReward_iron_6");
    EXPECT_EQ(ironPrize[1].m_rewardType, RewardType::CommonCard);
    // A number of wins without a prize gives an empty list, while a tier without any prizes, as
    // below, gives no list at all.
    EXPECT_TRUE(TournamentHelper::GetRewardsForTier(iron, 13)->empty()) << "there is a prize for more than 12 wins";
    EXPECT_FALSE(TournamentHelper::GetRewardsForTier(TournamentTier(), 1));
    EXPECT_FALSE(TournamentHelper::GetTopPrizeIncludeOneTimes(cup, wood, /*excludeTileBacks=*/true).empty());

    TournamentMethods::EnterTournament(wood);
    EXPECT_TRUE(TournamentHelper::IsTournamentTierActive(wood));
    // Five wins reach the level of this tier's tile back, and they also decide the prize of the
    // run further below.
    SetTournamentWins(*player.backend, 5);
    ASSERT_TRUE(TournamentHelper::CanUserClaimOneTimeReward(cup, wood));
    TournamentRewards tileBack = *TournamentHelper::GetOneTimeRewardsForWinLevel(cup, wood, 5);
    size_t awarded = 0;
    // Writes to `awarded`, which is set back to 0 before later claims, so that an old count can't
    // pass for a new one.
    const auto count = [&](const auto& reply) { awarded = reply->awardedProducts.size(); };
    TournamentMethods::ClaimOneTimeRewardTournament(tileBack, wood, count);
    // The tile back is known in advance, so the receiver is called before any answer of the
    // backend.
    EXPECT_EQ(awarded, 1u);
    // The claim is noted on the device at once, which keeps the player from claiming twice while
    // the request is under way.
    EXPECT_FALSE(TournamentHelper::CanUserClaimOneTimeReward(cup, wood));
    player.FinishRequests();
    EXPECT_TRUE(CommerceHelper::IsUserOwningProduct("TileBack_Leaf"));

    // In a tournament, a card can be played only once, until the player pays to recharge it.
    const auto card = Booster::Load("mirror");
    TournamentMethods::SetBoosterAsConsumed(*card);
    TournamentMethods::SetBoosterAsConsumed(*Booster::Load("first_aid")); // a start card is never used up
    EXPECT_TRUE(TournamentMethods::IsBoosterLocked(*card));
    EXPECT_EQ(UserMethods::PlayerState().TournamentBoosterUsages.size(), 1u) << "a start card was used up, too";
    // The run's prize hasn't been paid yet, so there are no coins for a recharge.
    EXPECT_FALSE(TournamentMethods::CanAffordRechargePurchase(*card));

    awarded = 0;
    EXPECT_TRUE(TournamentMethods::ClaimTournament(wood, count));
    EXPECT_EQ(awarded, 1u) << "coins need no answer of the backend, but weren't reported at once";
    // The run ends on the device without waiting for the backend.
    EXPECT_FALSE(TournamentHelper::IsTournamentActive());
    player.FinishRequests();
    EXPECT_EQ(player.GetBackendBalance(Coins), 160); // the prize for five wins
    // The record of wins outlasts the run.
    EXPECT_EQ(TournamentHelper::GetHighestWinForTier(wood), 5);
    // Uses the card up again, as the recharge below needs a locked one.
    TournamentMethods::SetBoosterAsConsumed(*card);
    TournamentMethods::BuyRechargeProduct(*card, [](auto answer) { EXPECT_EQ(answer, Purchases::Answer::Bought); });
    // The card is unlocked when the purchase is requested. The same check after `FinishRequests`
    // shows that the backend's answer doesn't lock it again.
    EXPECT_FALSE(TournamentMethods::IsBoosterLocked(*card));
    player.FinishRequests();
    EXPECT_FALSE(TournamentMethods::IsBoosterLocked(*card));
    EXPECT_EQ(player.GetBackendBalance(Coins), 110); // a rare card costs 50

    // The wallet shows enough coins for another recharge, but the backend has none.
    TournamentMethods::SetBoosterAsConsumed(*card);
    // Taking away all that is available and adding 50 leaves the wallet at exactly 50, whatever it
    // held before.
    CommerceMethods::LocalPredictCoinChange(-CommerceMethods::AvailableCoins() + 50);
    // Takes the remaining 110 coins, so the device lets the purchase through and the backend must
    // refuse it.
    player.backend->GetPlayers().GetBooks().Book(player.id, Coins, -110, "test", player.now);
    TournamentMethods::BuyRechargeProduct(*card,
                                          [](auto answer) { EXPECT_EQ(answer, Purchases::Answer::TooLittleMoney); });
    player.FinishRequests();
    // The refusal has to undo the unlocking that the device showed in advance.
    EXPECT_TRUE(TournamentMethods::IsBoosterLocked(*card)) << "a card was recharged, though it couldn't be paid";
    // Gives the coins back and refreshes the wallet, so that device and backend agree again before
    // the next steps.
    player.backend->GetPlayers().GetBooks().Book(player.id, Coins, 110, "test", player.now);
    CommerceMethods::UpdateAvailableCoins();
    player.FinishRequests();

    // Only the backend's answer tells which card was drawn.
    ASSERT_TRUE(player.Buy("TournamentEntry_wood"));
    SetTournamentWins(*player.backend, 3);
    awarded = 0;
    // The product is a bundle and not a certain card, so the device can't say in advance what the
    // player gets. The receiver therefore has to wait for the answer.
    TournamentRewards drawn{{.m_rewardType = RewardType::CommonCard,
                             .m_totalAmount = 1,
                             .m_product = "bundle_all_card",
                             .m_parentProduct = "bundle_all_card"}};
    TournamentMethods::ClaimOneTimeRewardTournament(drawn, wood, count);
    EXPECT_EQ(awarded, 0u);
    player.FinishRequests();
    EXPECT_EQ(awarded, 1u);
    EXPECT_EQ(player.CountCards(), 4); // the three start cards and the drawn one

    // Nine wins reach the level of another one-time reward, one that hasn't been claimed yet.
    SetTournamentWins(*player.backend, 9);
    // The backend refuses the claim, as the address is wrong.
    std::string& address = Methods::QueueExecutor()->ApiUrl;
    // `address` refers to the executor's own string, so the wrong address takes effect at once,
    // while the right one is returned. It is put back only after `FinishRequests`, as the claim
    // must meet the wrong one.
    const std::string rightAddress = std::exchange(address, address + "nowhere/");
    TournamentRewards rare = *TournamentHelper::GetOneTimeRewardsForWinLevel(cup, wood, 9);
    // The receiver may be left out.
    TournamentMethods::ClaimOneTimeRewardTournament(rare, wood, /*receiverBundle=*/nullptr);
    // The claim is noted before the backend answers, and the refusal has to take this back.
    EXPECT_FALSE(TournamentHelper::CanUserClaimOneTimeReward(cup, wood));
    player.FinishRequests();
    address = rightAddress;
    EXPECT_TRUE(TournamentHelper::CanUserClaimOneTimeReward(cup, wood))
        << "a reward that has been refused can't be claimed again";
}

// One prize is a tile back, which is known in advance, the other a card that the backend draws.
TEST(Tournaments, ReportTwoPrizesOfOneWinTogether)
{
    using OstrelConnector::RequestPurchase2, OstrelConnector::RequestPurchaseAndConsumeBundleProduct;
    struct Case {
        bool hasCard, hasTileBack; // if false, the backend refuses that prize
        const char* reported;      // the beginnings of the products' names; a card's is "b_"
    };
    // Covers each combination of a granted and a refused prize.
    for (const Case& given : {Case{true, true, "b_, TileBack_, "},
                              {true, false, "b_, "},
                              {false, true, "TileBack_, "},
                              {false, false, ""}}) {
        // A new player for each case, since the refusals below replace answers of that player's
        // backend.
        PlayerOfTest player;
        TournamentMethods::EnterTournament(TournamentMethods::GetAllTournaments()[1]->tournamentTiers[0]);
        SetTournamentWins(*player.backend, 6);
        // Takes the place of the backend's own answer and fails as a refusal does. The request for
        // a card has another type of response, so it needs a function of its own.
        const auto refuse = [](const auto&, BackendCall&) -> OstrelConnector::Purchase2Response {
            throw BackendError("not now");
        };
        if (!given.hasTileBack) player.backend->Answer<RequestPurchase2>(refuse);
        if (!given.hasCard)
            player.backend->Answer<RequestPurchaseAndConsumeBundleProduct>(
                [](const auto&, BackendCall&) -> OstrelConnector::CommerceConsumeBundleResponse {
                    throw BackendError("not now");
                });
        // The card comes first, as it does in the expected report, although the tile back is known
        // earlier.
        TournamentRewards prizes{{.m_rewardType = RewardType::CommonCard,
                                  .m_totalAmount = 1,
                                  .m_product = "bundle_all_card",
                                  .m_parentProduct = "bundle_all_card"},
                                 {.m_rewardType = RewardType::TileBack,
                                  .m_totalAmount = 1,
                                  .m_product = "TileBack_Leaf",
                                  .m_parentProduct = "TileBack_Leaf"}};
        std::vector<std::string> reported;
        TournamentMethods::ClaimOneTimeRewardTournament(
            prizes, *TournamentHelper::GetActiveTournamentTier(), [&](const auto& reply) {
                // Adds an entry for each call, so that two separate reports would give two entries
                // and fail the comparison.
                reported.emplace_back();
                // A call without a reply leaves its entry empty.
                if (!reply) return;
                // Keeps a name up to its first underscore, so "TileBack_Leaf" becomes "TileBack_".
                // The card is drawn by the backend, so only the beginning of its name can be
                // expected.
                for (const auto& item : reply->awardedProducts)
                    reported.back() += item.product->name.substr(0, item.product->name.find('_') + 1) + ", ";
            });
        player.FinishRequests();
        // One entry is expected even if both prizes are refused: the receiver must still be
        // called, exactly once.
        EXPECT_EQ(reported, std::vector<std::string>{given.reported});
    }
}

TEST(Inbox, ShowsMessagesOnlyToTheirAudience)
{
    PlayerOfTest player;
    // `forUsers` 1 stands for new users, 2 for old ones; `platform` 1 for Android. Versions may contain commas.
    SetDocument("InboxConfig",
                R"({"messages":[{"title":"all"},{"title":"new","forUsers":1},{"title":"old","forUsers":2},)"
                R"({"title":"later","minVersion":"1,6"},{"title":"not this","excludeVersion":"1.5"},)"
                R"({"title":"phone","platform":1}]})");
    // Set before `Init`, since the versions in the messages are compared with it.
    Methods::QueueExecutor()->Version = "1.5";
    RecordingDevice::Current().platform = "webgl";
    // `firstVersion` is the first that was started on this device, or empty if there was none before.
    const auto titles = [](const char* firstVersion) {
        // Removes what the previous call has left, as `Init` stores a version on a first start.
        Preferences::Current().Delete("RegisterVersion");
        if (*firstVersion) Preferences::Current().Set("RegisterVersion", firstVersion);
        InboxConfigMethods::Init();
        std::string list;
        for (const InboxMessageConfig& message : InboxConfigMethods::GetAllValidMessageForPlayer())
            list += *message.title + ",";
        return list;
    };
    // The device knew version 1.4 before, so the player is an old one. "later" needs 1.6, "not
    // this" excludes the current 1.5, and "phone" is for another platform.
    EXPECT_EQ(titles("1.4"), "all,old,");
    EXPECT_EQ(titles(""), "all,new,");
    // On the first start, the current version was stored, so the next start finds an old player.
    EXPECT_EQ(Preferences::Current().Get("RegisterVersion", ""), "1.5");
    // If all common parts are equal, the version with fewer parts is the lower one.
    EXPECT_LT(InboxConfigMethods::CompareVersions("1.2", "1.2.0"), 0);
    // The parts are compared as numbers. As text, "1.10" would come before "1.9".
    EXPECT_GT(InboxConfigMethods::CompareVersions("1.10", "1.9"), 0);
}

TEST(Inbox, OffersGiftsOnTheirDaysAndOnlyOnce)
{
    PlayerOfTest player;
    // Loads a document with a single gift and tells whether the player may claim it now.
    const auto offered = [&](const char* key, const char* start, const char* end) {
        SetDocument("OneTimeGiftConfig", R"({"gifts":{"giftProductKey":"TileBack_Snow","uniqueGiftKey":")" +
                                             std::string(key) + R"(","startDate":")" + start + R"(","endDate":")" +
                                             end + "\"}}");
        OneTileGiftConfigMethods::Init();
        return OneTileGiftConfigMethods::GetAllValidGiftsForPlayer().size() == 1;
    };
    Time::SetUtcNow(*ReadDate("2026-01-01"));
    // The clock stands exactly at the gift's end, which still belongs to its time. The next gift
    // ended one second earlier and is gone.
    EXPECT_TRUE(offered("snow", "2025-12-01", "2026-01-01T00:00:00")) << "the gift can't be claimed in its last second";
    EXPECT_FALSE(offered("snow", "2025-12-01", "2025-12-31T23:59:59"));
    EXPECT_FALSE(offered("snow", "soon", "2027-01-01")) << "a gift whose start can't be read is offered";
    // A claimed gift is marked by a preference under its own key.
    Preferences::Current().Set("snow", 1);
    EXPECT_FALSE(offered("snow", "2025-12-01", "2027-01-01")) << "a claimed gift is offered again";
    // No preference can mark a gift without a key, so owning its product decides instead.
    EXPECT_TRUE(offered("", "2025-12-01", "2027-01-01")) << "a gift without a key must be offered until it is owned";
    // The entry in the local inventory is enough; the backend isn't asked.
    UserMethods::AddLocallyToInventory("TileBack_Snow");
    EXPECT_FALSE(offered("", "2025-12-01", "2027-01-01")) << "the player owns the tile back already";
}

TEST(DailyChallenges, AreStoredInThePlayersDocument)
{
    PlayerOfTest player;
    // Name, end of the pause in ticks, progress, matches.
    const DailyChallengeProgress stored("win:638000000000000000:3:2");
    EXPECT_EQ(stored.ParseToString(), "win:638000000000000000:3:2");
    // The target comes from the challenge's settings. The last 2 in the stored text counts
    // matches.
    EXPECT_EQ(stored.ChallengeConfig->GetTarget(), 2);
    // A challenge that no longer exists has no pause to wait for, so its slot is free for a new
    // one.
    EXPECT_TRUE(DailyChallengeProgress("gone").IsCountDownFinished()) << "an unknown challenge blocks its slot";

    TWUserState& state = UserMethods::PlayerState();
    // As an earlier version of the game has stored its only challenge.
    state.ActiveChallenge = "lay_tiles";
    state.CompletedAmountOnChallenge = 12;
    // The two old fields count as the challenge in slot 0, while slot 1 is still empty and has no
    // settings to point to.
    EXPECT_EQ(state.GetActiveChallengeCount(), 1);
    EXPECT_EQ(state.GetDailyChallenge(1).ChallengeConfig, nullptr);
    const auto& controller = *DailyChallengeController::Instance();
    // Filling slot 1 also moves the old challenge into the new list, with its progress of 12 and
    // with zeros for the pause and the matches, which the old fields didn't hold.
    state.SetDailyChallenge(1, controller.GetNewChallenge(1));
    EXPECT_EQ(state.ActiveChallenges, (std::vector<std::string>{"lay_tiles:0:12:0", "long_daily_quest:0:0:0"}));

    // The staged challenges come one after another. Later, any may come that the player can do, but not the previous
    // one.
    Preferences::Current().Set("previousChallenge", "staged_win");
    EXPECT_EQ(controller.GetNewChallenge(0)->name, "staged_lay_tiles");
    // This one isn't staged, so the next challenge is drawn at random.
    Preferences::Current().Set("previousChallenge", "play");
    // A single draw would seldom hit a forbidden challenge, so many are made.
    for (int draw = 0; draw < 50; ++draw) {
        const std::string name = controller.GetNewChallenge(0)->name;
        // The player doesn't own the card "spark", and can't enter tournaments yet.
        EXPECT_TRUE(name != "play" && name != "use_spark" && name != "tournament_games") << name;
    }
}

TEST(DailyChallenges, CountMatchesByTheirKindAndResult)
{
    PlayerOfTest player;
    TWUserState& state = UserMethods::PlayerState();
    state.TutorialPlayed = true;
    auto& controller = *DailyChallengeController::Instance();
    OstrelRTP::RtpHost& host = *OstrelRTP::RtpHost::Instance();
    MatchFigures match;
    // The score of 61 reaches "score_60" but not "score_80", which therefore stays at 0 even after
    // a win.
    match.score = match.opponentScore = 61;
    match.tilesOnBoard = 14;
    // The same card played twice counts twice: 3 cards in all, 2 of them "spark".
    match.playedBoosters = {"spark", "twin", "spark"};

    using enum OstrelRTP::GameType;
    // The challenge, the kind of match, its end, and how far the match brings the challenge.
    const std::tuple<const char*, OstrelRTP::GameType, Status, int> cases[] = {
        {"win", Classic, Status::Draw, 1},
        {"win", Classic, Status::Resigned, 0},
        {"win", Tournament, Status::Won, 0},
        {"lay_tiles", Classic, Status::Lost, 14},
        {"use_cards", Classic, Status::Lost, 3},
        {"use_spark", Classic, Status::Lost, 2},
        {"score_60", Classic, Status::Lost, 1},
        {"score_80", Classic, Status::Won, 0},
        {"friend_game", Friend, Status::Lost, 1},
        {"friend_game", Classic, Status::Won, 0},
        {"tournament_games", Tournament, Status::Lost, 1},
        {"first_matches", None, Status::Resigned, 1}}; // the tutorial's challenge: any match counts
    // A draw counts for "win", but giving up or winning a tournament match doesn't. The challenges
    // for friends and tournaments look at the kind of match and not at its result.
    for (const auto& [name, type, status, amount] : cases) {
        state.SetDailyChallenge(0, controller.GetChallengeWithName(name));
        // Each case starts at 0, so the expected amounts don't add up.
        state.GetDailyChallenge(0).CompletedAmountOnChallenge = 0;
        // The kind of match isn't passed to `OnGameOver`, so the host must have it before that
        // call.
        host.CurrentGameType = type;
        controller.OnGameOver(match, status);
        EXPECT_EQ(state.GetDailyChallenge(0).CompletedAmountOnChallenge, amount) << name;
    }

    state.SetDailyChallenge(0, controller.GetChallengeWithName("staged_win"));
    // The reset starts the pause of the slot and keeps "staged_win" as the previous challenge,
    // from which the next stage follows.
    controller.ResetChallenge(0);
    EXPECT_FALSE(state.GetDailyChallenge(0).IsCountDownFinished());
    EXPECT_EQ(controller.GetNewChallenge(0)->name, "staged_lay_tiles") << "the staged challenges are out of order";
}
