#pragma once

#include "peers/LocalPeers.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentHelper.h"
#include "services/tournaments/TournamentMethods.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>

// Records the player's tournament runs, to check that the player gets the prize of each. The records are a table in the
// backend's database, so that a copy of the player's files has them, too.
class TournamentLedger {
public:
    TournamentLedger()
    {
        m_database.Run("CREATE TABLE IF NOT EXISTS runs_of_test "
                       "(run TEXT PRIMARY KEY, tier TEXT, wins INTEGER, isActive INTEGER)");
    }

    // Call this whenever the player's run may have changed. A run whose fee the player couldn't pay is deleted, since
    // it has no prize.
    void RecordRun()
    {
        if (TournamentMethods::GetUnpaidFee()) m_database.Run("DELETE FROM runs_of_test WHERE isActive = 1");
        TournamentMethods::ForgetUnpaidFee();
        m_database.Run("UPDATE runs_of_test SET isActive = 0"); // the current run, if any, gets 1 again below
        const TWUserState& state = UserMethods::PlayerState();
        if (TournamentHelper::IsTournamentActive())
            m_database.Run("INSERT OR REPLACE INTO runs_of_test VALUES (?, ?, ?, 1)",
                           {*state.TournamentUUID, state.ActiveTournamentTier, int64_t{state.TournamentWins}});
    }

    // Expects that the backend has paid the prize of each ended run exactly once. Also expects that it has given the
    // one-time rewards up to the player's best run, since the game doesn't offer them again.
    void ExpectAllPaid() const
    {
        std::map<std::string, int64_t> expectedPrizes, expectedOneTimes, paidOneTimes;
        for (const auto& row : m_database.Run("SELECT tier, wins FROM runs_of_test WHERE isActive = 0"))
            if (const Product prize = RewardFor(FindTier(row.Text(0)).rewardProducts, row.Integer(1)))
                ++expectedPrizes[MoneyProductOf(*prize)];
        ForEachTier([&](const Tournament& tournament, const TournamentTier& tier) {
            for (int32_t wins = 1; wins <= TournamentHelper::GetHighestWinForTournament(tournament); ++wins)
                if (const Product tileBack = RewardFor(tournament.overallOneTimeRewards, wins))
                    EXPECT_EQ(m_books.CountOwned(m_player, tileBack->name), 1)
                        << "the tile back " << tileBack->name << " must be given once";
            for (size_t wins = 1; tier.rewardProducts && wins < tier.rewardProducts->size(); ++wins) {
                const std::string money = MoneyProductOf(*RewardFor(tier.rewardProducts, static_cast<int64_t>(wins)));
                EXPECT_EQ(CountPaid(money), expectedPrizes[money]) << "payments of the prize " << money;
            }
            for (int64_t wins = 1; wins <= MostWins; ++wins)
                if (const Product oneTime = RewardFor(tier.oneTimeProducts, wins)) {
                    // Both sums grow by one if the condition is true.
                    expectedOneTimes[oneTime->name] += wins <= TournamentHelper::GetHighestWinForTier(tier);
                    paidOneTimes[oneTime->name] += IsClaimed(tier, wins);
                }
        });
        for (const auto& [name, count] : expectedOneTimes)
            EXPECT_GE(paidOneTimes[name], count) << "the one-time reward " << name << " wasn't given";
    }

    // Counts the cards that the player has won in tournaments.
    int64_t CountCards() const
    {
        int64_t cards = 0;
        ForEachTier([&](const Tournament&, const TournamentTier& tier) {
            for (int64_t wins = 1; wins <= MostWins; ++wins) {
                const Product prize = RewardFor(tier.rewardProducts, wins),
                              oneTime = RewardFor(tier.oneTimeProducts, wins);
                if (prize && CountCardsIn(*prize) > 0)
                    cards += CountCardsIn(*prize) * CountPaid(MoneyProductOf(*prize));
                if (oneTime && IsClaimed(tier, wins)) cards += CountCardsIn(*oneTime);
            }
        });
        return cards;
    }

private:
    static constexpr int64_t MostWins = 12; // in a run

    using Product = CommerceMethods::Product;

    template <class Function>
    static void ForEachTier(Function visit)
    {
        for (const auto& tournament : TournamentMethods::GetAllTournaments())
            for (const TournamentTier& tier : tournament->tournamentTiers)
                if (!tournament->depricated) visit(*tournament, tier);
    }
    static TournamentTier FindTier(const std::string& id)
    {
        TournamentTier found;
        ForEachTier([&](const Tournament&, const TournamentTier& tier) {
            if (tier.id == id) found = tier;
        });
        return found;
    }
    // Returns the product for that many wins, or null if there is none.
    static Product RewardFor(const ProductsByWins& products, int64_t wins)
    {
        return products && wins < std::ssize(*products) ? CommerceMethods::GetProductWithName((*products)[wins])
                                                        : nullptr;
    }
    // Returns the product that pays the money of a prize: in a bundle, it comes first. The backend's bookings name this
    // product, not the prize.
    static std::string MoneyProductOf(const CommerceProduct& prize)
    {
        return prize.type == CommerceMethods::BUNDLE ? prize.bundleConfig->bundleEntries.front().productName
                                                     : prize.name;
    }
    // Counts the random cards of a prize, also those in bundles within it.
    static int64_t CountCardsIn(const CommerceProduct& prize)
    {
        if (prize.type != CommerceMethods::BUNDLE) return 0;
        if (TournamentHelper::IsRandomCardBundle(prize.name)) return 1;
        int64_t cards = 0;
        for (const auto& entry : prize.bundleConfig->bundleEntries)
            cards += entry.amount * CountCardsIn(*CommerceMethods::GetProductWithName(entry.productName));
        return cards;
    }
    // Counts how often the backend has paid this product's money.
    int64_t CountPaid(const std::string& money) const
    {
        return m_database
            .Run("SELECT COUNT(*) FROM bookings WHERE player = ? AND reason = ? AND amount > 0", {m_player, money})[0]
            .Integer(0);
    }
    // Returns whether the player has got the one-time reward for that many wins.
    bool IsClaimed(const TournamentTier& tier, int64_t wins) const
    {
        // The rule ends with the year, such as "record 2026".
        return !m_database
                    .Run("SELECT 1 FROM claims WHERE player = ? AND rule GLOB 'record *' AND item = ?",
                         {m_player, tier.id + " " + std::to_string(wins)})
                    .empty();
    }

    Books& m_books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
    Database& m_database = m_books.GetDatabase();
    const int64_t m_player = UserMethods::Player()->userId;
};
