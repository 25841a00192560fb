/*
 * Reads and writes the lists that the private document keeps as text, such as the games per
 * booster, and measures how long unlimited energy still lasts. The getters parse the stored
 * entries anew at every call and return copies, so changing a result doesn't change the document.
 * Nothing here saves the document either; that is left to the caller.
 */
#include "connector/Times.h"
#include "services/boosters/BoosterLoader.h"
#include "services/player/CommonHelper.h"
#include "services/player/TWUserState.h"

#include <algorithm>
#include <utility>

namespace {

// Splits "first,second" at the first comma.
std::optional<std::pair<std::string, std::string>> SplitEntry(const std::string& entry)
{
    // Text after the first comma stays whole: "3,a,b" gives "3" and "a,b". So only the first part
    // must be free of commas.
    const size_t comma = entry.find(',');
    if (comma == entry.npos) return {};
    return std::pair(entry.substr(0, comma), entry.substr(comma + 1));
}

} // namespace

void TWUserState::UsedBooster(const Booster& booster)
{
    const std::string& name = booster.boosterInternalName;
    for (std::string& entry : BoosterUsageStats)
        if (const auto parts = SplitEntry(entry); parts && parts->second == name) {
            // Rewritten in place, so the stored order stays. A count that can't be read starts
            // again: "x,A" becomes "1,A".
            entry = std::to_string(ReadJson<int32_t>(parts->first).value_or(0) + 1) + "," + name;
            return;
        }
    BoosterUsageStats.push_back("1," + name);
}

std::vector<BoosterUsage> TWUserState::ConvertedBoosterUsageStats() const
{
    std::vector<BoosterUsage> usages;
    for (const std::string& entry : BoosterUsageStats)
        if (const auto parts = SplitEntry(entry))
            if (const auto games = ReadJson<int32_t>(parts->first)) usages.push_back({*games, parts->second});
    return usages;
}

std::vector<BoosterUsage> TWUserState::GetAllBoosterUsageStats() const
{
    std::vector<BoosterUsage> usages = ConvertedBoosterUsageStats();
    // With 2 games for b, 5 for c and 2 for a, the order is c, a, b.
    std::ranges::sort(usages, [](const BoosterUsage& a, const BoosterUsage& b) {
        return a.UsedInGames != b.UsedInGames ? a.UsedInGames > b.UsedInGames : a.BoosterId < b.BoosterId;
    });
    return usages;
}

std::optional<BoosterUsage> TWUserState::GetBoosterUsage(std::string_view boosterId) const
{
    for (const BoosterUsage& usage : ConvertedBoosterUsageStats())
        if (usage.BoosterId == boosterId) return usage;
    return {};
}

std::optional<BoosterUsage> TWUserState::FavouriteBooster() const
{
    const std::vector<BoosterUsage> usages = ConvertedBoosterUsageStats();
    // Of several boosters with the highest count, the one stored first wins, whatever its name.
    const auto favourite = std::ranges::max_element(usages, {}, &BoosterUsage::UsedInGames);
    return favourite == usages.end() ? std::nullopt : std::optional(*favourite);
}

std::vector<::TournamentHighestWins> TWUserState::ConvertedTournamentHighestWins() const
{
    std::vector<::TournamentHighestWins> wins;
    // Here the number comes second, the other way round from the booster statistics.
    for (const std::string& entry : TournamentHighestWins)
        if (const auto parts = SplitEntry(entry))
            if (const auto highest = ReadJson<int32_t>(parts->second)) wins.push_back({*highest, parts->first});
    return wins;
}

void TWUserState::SetTournamentHighestWins(const std::vector<::TournamentHighestWins>& wins)
{
    // The whole list is replaced, so entries that the getter skipped don't survive a round trip.
    TournamentHighestWins.clear();
    for (const ::TournamentHighestWins& tournament : wins)
        TournamentHighestWins.push_back(tournament.tournamentId + "," + std::to_string(tournament.highestWin));
}

std::vector<std::shared_ptr<const Booster>> TWUserState::ConvertedDailyCardsInShop() const
{
    auto boosters = BoosterLoader::Instance()->GetBoostersWithNames(DailyCardsInShop.value_or(List()));
    std::erase(boosters, nullptr);
    return boosters;
}

void TWUserState::SetDailyCardsInShop(const std::vector<std::shared_ptr<const Booster>>& boosters)
{
    // An empty input leaves an empty list, not a null one. The pointers themselves must not be
    // null.
    DailyCardsInShop.emplace();
    for (const auto& booster : boosters)
        DailyCardsInShop->push_back(booster->boosterInternalName);
}

// Returns a duration, despite the function's name.
int64_t TWUserState::UnlimitedEnergyEnds() const
{
    // Without this, a time that was never set would look like one that ended long ago.
    if (UnlimitedEnergyTimestamp <= 0) return 0;
    return Times::UnixFromTicks(UnlimitedEnergyTimestamp) - CommonHelper::GetCurrentServerTime();
}
