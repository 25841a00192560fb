#include "platform/log/Log.h"
#include "services/settings/GameConfigMethods.h"
#include "tests/support/PlayerOfTest.h"

#include <benchmark/benchmark.h>

// Shows what a change of prices does: how much money and how many cards three kinds of players get in a month. They buy
// a pack of cards as soon as they can pay for it.

namespace {

// One player's month, in the real game and backend.
class Month {
public:
    Month(int matchesADay, double chanceToWin) : m_matchesADay(matchesADay), m_chanceToWin(chanceToWin)
    {
        m_player.picksBlindly = true; // a pack may give a card that the player already has
    }

    void Live()
    {
        for (int day = 0; day < 28; ++day) {
            for (int match = 0; match < m_matchesADay; ++match) {
                Play();
                m_player.PassHours(12.0 / m_matchesADay);
            }
            m_player.PassHours(12); // the night
        }
        m_player.FinishRequests();
    }

    int64_t Earned(int32_t currency)
    {
        return m_player.backend->GetPlayers()
            .GetDatabase()
            .Run("SELECT SUM(amount) FROM bookings WHERE currency = ? AND amount > 0", {int64_t{currency}})[0]
            .Integer(0);
    }
    int CountNewCards() { return m_player.CountCards() - 3; } // without the three cards of the start set
    int openedPacks = 0;

private:
    // Plays a match, claims what is due after it, and spends the money.
    void Play()
    {
        const int32_t level = UserMethods::Player()->GetLevel();
        const bool won = Random::Fraction() < m_chanceToWin;
        m_player.PlayMatch(won);
        m_winsSinceLongTask += won;
        ++m_matchesSinceTask;
        if (UserMethods::Player()->GetLevel() > level)
            for (const auto& gift : CommerceMethods::GetLevelUpProducts())
                m_player.Buy(gift->name);
        // A short task takes about three matches, and the long one three wins. New ones come after 8 and 20 hours.
        if (m_matchesSinceTask >= 3 && m_player.now >= m_nextTask) {
            m_player.Claim("daily_quest_short");
            m_matchesSinceTask = 0;
            m_nextTask = m_player.now + 8 * Times::MillisecondsPerHour;
        }
        if (m_winsSinceLongTask >= 3 && m_player.now >= m_nextLongTask) {
            Open("quest_pack");
            m_winsSinceLongTask = 0;
            m_nextLongTask = m_player.now + 20 * Times::MillisecondsPerHour;
        }
        constexpr int64_t CardPackInGems = 60, GemPackInCoins = 1250; // the prices
        if (CommerceMethods::AvailableGems() >= CardPackInGems) Open("booster_pack_premium_picker");
        if (CommerceMethods::AvailableCoins() >= GemPackInCoins) m_player.Buy("gem_pack_2");
        m_player.FinishRequests();
    }
    void Open(const char* pack)
    {
        m_player.OpenPack(*CommerceMethods::GetProductWithName(pack));
        m_player.FinishRequests();
        ++openedPacks;
    }

    PlayerOfTest m_player;
    const int m_matchesADay;
    const double m_chanceToWin;
    int m_winsSinceLongTask = 0, m_matchesSinceTask = 0;
    int64_t m_nextTask = 0, m_nextLongTask = 0;
};

void LiveAMonth(benchmark::State& state, int matchesADay, double chanceToWin)
{
    const Log::Capture log;
    for (auto _ : state) {
        Month month(matchesADay, chanceToWin);
        month.Live();
        state.counters["coins/week"] = static_cast<double>(month.Earned(Coins)) / 4;
        state.counters["gems/week"] = static_cast<double>(month.Earned(Gems)) / 4;
        state.counters["dust/week"] = static_cast<double>(month.Earned(Dust)) / 4;
        state.counters["packs/week"] = month.openedPacks / 4.0;
        state.counters["new cards"] = month.CountNewCards();
    }
}

// The numbers are the matches a day, and the chance to win one.
BENCHMARK_CAPTURE(LiveAMonth, now_and_then, 3, 0.45)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LiveAMonth, every_day, 8, 0.5)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LiveAMonth, all_the_time, 20, 0.6)->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace
