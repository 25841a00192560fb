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

// What the runs of a player should have brought. It lies among the backend's books, so that it is copied with them.
class TournamentLedger {
public:
    TournamentLedger()
    {
        m_database.Run("CREATE TABLE IF NOT EXISTS runs_of_test "
                       "(run TEXT PRIMARY KEY, tier TEXT, wins INTEGER, isActive INTEGER)");
    }

    // Whenever something may have changed. One whose fee can't be paid brings nothing.
    void Note()
    {
        if (TournamentMethods::GetUnpaidFee()) m_database.Run("DELETE FROM runs_of_test WHERE isActive = 1");
        TournamentMethods::ForgetUnpaidFee();
        m_database.Run("UPDATE runs_of_test SET isActive = 0");
        const TWUserState& state = UserMethods::PlayerState();
        if (TournamentHelper::IsTournamentActive())
            m_database.Run("INSERT OR REPLACE INTO runs_of_test VALUES (?, ?, ?, 1)",
                           {*state.TournamentUUID, state.ActiveTournamentTier, int64_t{state.TournamentWins}});
    }

    // Each run that has ended is paid once, and so is all that the player isn't offered any more.
    void Check() const
    {
        std::map<std::string, int64_t> prizes, claimed, given;
        for (const auto& row : m_database.Run("SELECT tier, wins FROM runs_of_test WHERE isActive = 0"))
            if (const Product prize = At(FindTier(row.Text(0)).rewardProducts, row.Integer(1)))
                ++prizes[MoneyIn(*prize)];
        ForEachTier([&](const Tournament& cup, const TournamentTier& tier) {
            for (int32_t wins = 1; wins <= TournamentHelper::GetHighestWinForTournament(cup); ++wins)
                if (const Product tileBack = At(cup.overallOneTimeRewards, wins))
                    EXPECT_EQ(m_books.CountOwned(m_player, tileBack->name), 1) << tileBack->name;
            for (size_t wins = 1; tier.rewardProducts && wins < tier.rewardProducts->size(); ++wins) {
                const std::string money = MoneyIn(*At(tier.rewardProducts, static_cast<int64_t>(wins)));
                EXPECT_EQ(CountPaid(money), prizes[money]) << money;
            }
            for (int64_t wins = 1; wins <= 12; ++wins)
                if (const Product once = At(tier.oneTimeProducts, wins)) {
                    claimed[once->name] += wins <= TournamentHelper::GetHighestWinForTier(tier);
                    given[once->name] += HasRecord(tier, wins);
                }
        });
        for (const auto& [name, count] : claimed)
            EXPECT_GE(given[name], count) << name;
    }

    int64_t CountCards() const
    {
        int64_t cards = 0;
        ForEachTier([&](const Tournament&, const TournamentTier& tier) {
            for (int64_t wins = 1; wins <= 12; ++wins) {
                const Product prize = At(tier.rewardProducts, wins), once = At(tier.oneTimeProducts, wins);
                if (prize && CardsIn(*prize) > 0) cards += CardsIn(*prize) * CountPaid(MoneyIn(*prize));
                if (once && HasRecord(tier, wins)) cards += CardsIn(*once);
            }
        });
        return cards;
    }

private:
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
    static Product At(const ProductsByWins& products, int64_t wins)
    {
        return products && wins < std::ssize(*products) ? CommerceMethods::GetProductWithName((*products)[wins])
                                                        : nullptr;
    }
    static std::string MoneyIn(const CommerceProduct& prize)
    {
        return prize.type == CommerceMethods::BUNDLE ? prize.bundleConfig->bundleEntries.front().productName
                                                     : prize.name;
    }
    static int64_t CardsIn(const CommerceProduct& prize)
    {
        if (prize.type != CommerceMethods::BUNDLE) return 0;
        if (TournamentHelper::IsRandomCardBundle(prize.name)) return 1;
        int64_t cards = 0;
        for (const auto& entry : prize.bundleConfig->bundleEntries)
            cards += entry.amount * CardsIn(*CommerceMethods::GetProductWithName(entry.productName));
        return cards;
    }
    int64_t CountPaid(const std::string& money) const
    {
        return m_database
            .Run("SELECT COUNT(*) FROM bookings WHERE player = ? AND reason = ? AND amount > 0", {m_player, money})[0]
            .Integer(0);
    }
    bool HasRecord(const TournamentTier& tier, int64_t wins) const
    {
        return !m_database
                    .Run("SELECT 1 FROM claims WHERE player = ? AND rule GLOB 'record *' AND item = ?",
                         {m_player, tier.id + " " + std::to_string(wins)})
                    .empty();
    }

    Books& m_books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
    Database& m_database = m_books.GetDatabase();
    const int64_t m_player = UserMethods::Player()->userId;
};
