/*
 * Works out how a match changes a player's trophies and which league a number of trophies belongs
 * to, using the tables of the settings' ranking document. `GetNewThropieRating` chooses between an
 * Elo calculation, which weighs the opponent's trophies, and fixed amounts; `GetTrophyChange`
 * feeds it the player's own trophies and returns the difference without storing it.
 * `UpdateStoredRankChange` applies a change that `MatchStakes` already holds. The league searches
 * depend on the order of the list: ascending in trophies, with the highest id last.
 */
#include "services/settings/RankingConfigMethods.h"

#include "realtime/schema/end_state_generated.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/player/MatchStakes.h"
#include "services/player/UserMethods.h"
#include "services/settings/ConfigDocument.h"

#include <algorithm>
#include <cmath>

namespace {

const ConfigDocument<RankingConfig> s_config("RankingConfig1");

// The first entry whose range contains the number of trophies.
template <class T>
T FindRange(const std::vector<T>& ranges, int32_t trophies, T fallback)
{
    // The upper bound is excluded, so ranges can share a border: with 0 to 100 and 100 to 200, a
    // player with 100 trophies is in the second.
    const auto found = std::ranges::find_if(
        ranges, [&](const T& range) { return range.minTrophies <= trophies && trophies < range.maxTrophies; });
    return found == ranges.end() ? fallback : *found;
}

// Returns the player's trophies after the match. A result counts the more, the less it was expected.
int32_t RateByElo(const RankingConfig& config, int32_t playerTrophies, int32_t opponentTrophies,
                  PlayerEndGameStatusProto status)
{
    // Subtracts in 64 bits, as the difference of two 32-bit numbers may not fit into 32.
    const int64_t lead = int64_t{playerTrophies} - opponentTrophies;
    // Limits what a strong player loses by meeting a weak one. With a limit of 200, 1500 against
    // 1000 is rated as 1500 against 1300: the expected score falls from about 0.95 to 0.76, and a
    // win at a `kValue` of 32 brings 8 instead of 2. An opponent's lead isn't limited.
    if (lead > config.eloMaxDiff) opponentTrophies = playerTrophies - config.eloMaxDiff;
    const ELOModifier modifier = RankingConfigMethods::GetEloModifierForTrophyCount(playerTrophies);

    const bool won = status == PlayerEndGameStatusProto::Won, draw = status == PlayerEndGameStatusProto::Draw;
    constexpr double TenfoldLead = 400; // so many more trophies make a win ten times as likely as a loss
    const double player = std::pow(10, playerTrophies / TenfoldLead);
    const double opponent = std::pow(10, opponentTrophies / TenfoldLead);
    // Between 0 and 1, and 0.5 for equals. A lead of 400 gives 10 / 11, about 0.91, so at a
    // `kValue` of 32 a win brings 3 and a loss costs 29.
    const double expected = player / (player + opponent);
    // Every status other than a win or a draw scores as a loss here, while `RateByTable` leaves
    // the trophies alone for statuses it doesn't list.
    const double score = won ? 1 : draw ? 0.5 : 0;
    // Rounds halves to the even neighbour.
    const double difference = std::nearbyint((score - expected) * modifier.kValue);
    // The sign decides, not the result: a draw against a weaker opponent can be negative and then
    // takes the loss multiplier.
    const double multiplier = difference > 0 ? modifier.winsMultiplier : modifier.lossMultiplier;
    // The cast cuts towards zero, so 3 * 1.5 brings 4.
    const auto change = static_cast<int32_t>(difference * multiplier);
    // A draw between equals comes to exactly 0 and so earns the minimum. A draw that costs
    // trophies keeps its negative change, and a loss of 0 stays 0.
    return playerTrophies + (change == 0 && (won || draw) ? modifier.minWonTrophies : change);
}

// Returns the player's trophies after the match, by fixed numbers, whoever the opponent was.
int32_t RateByTable(int32_t trophies, PlayerEndGameStatusProto status)
{
    const FixedRanking amounts = RankingConfigMethods::GetFixedRankingForTrophyCount(trophies);
    switch (status) {
    case PlayerEndGameStatusProto::Won:
        return trophies + amounts.wonAmount;
    case PlayerEndGameStatusProto::Draw:
        return trophies + amounts.drawAmount;
    case PlayerEndGameStatusProto::Lost:
    case PlayerEndGameStatusProto::Resigned:
    // Leaving or resigning costs as much as losing.
    case PlayerEndGameStatusProto::Left:
        return trophies - amounts.lossAmount;
    default:
        return trophies;
    }
}

} // namespace

void RankingConfigMethods::Init() { s_config.Init(); }
const RankingConfig& RankingConfigMethods::GetRankingConfig() { return s_config.Get(); }
RankingConfig RankingConfigMethods::GetConfig() { return s_config.Read(); }
bool RankingConfigMethods::RankingHidden() { return GetRankingConfig().rankingHidden; }

// Takes the last league whose threshold is reached, starting from the first so that players below
// every threshold still get one. With thresholds 0, 100 and 300, 250 trophies give the league at
// 100.
RankingLeagueConfig RankingConfigMethods::GetRankingForTrophyCount(int32_t trophies)
{
    const auto& leagues = GetRankingConfig().rankingLeagues;
    if (leagues.empty()) return {};
    const RankingLeagueConfig* reached = &leagues.front();
    for (const RankingLeagueConfig& league : leagues)
        if (league.trophySpan <= trophies) reached = &league;
    return *reached;
}

RankingLeagueConfig RankingConfigMethods::GetNextRankingForTrophyCount(int32_t trophies)
{
    const auto& leagues = GetRankingConfig().rankingLeagues;
    if (leagues.empty()) return {};
    const auto next = std::ranges::find_if(leagues, [&](const auto& league) { return league.trophySpan > trophies; });
    // Players in the top league have no next one and get the top league again.
    return next == leagues.end() ? leagues.back() : *next;
}

RankingLeagueConfig RankingConfigMethods::GetRankingLeagueConfig(int32_t leagueId)
{
    const auto& leagues = GetRankingConfig().rankingLeagues;
    // Besides giving an empty league, this guards `back()` below, which needs at least one
    // element.
    if (leagues.empty()) return {};
    // An id above the highest league's means that league.
    const auto found =
        std::ranges::find(leagues, std::min(leagueId, leagues.back().leagueId), &RankingLeagueConfig::leagueId);
    return found == leagues.end() ? RankingLeagueConfig() : *found;
}

std::optional<RankingRewardConfig> RankingConfigMethods::GetRankingReward(int32_t leagueId, std::string_view rewardId)
{
    // The league is a temporary, so its rewards are held in a local list, and the one found is
    // copied into the result.
    const auto rewards = GetRankingLeagueConfig(leagueId).rankingRewards;
    const auto found = std::ranges::find(rewards, rewardId, &RankingRewardConfig::rewardId);
    return found == rewards.end() ? std::nullopt : std::optional(*found);
}

ELOModifier RankingConfigMethods::GetEloModifierForTrophyCount(int32_t trophies)
{
    // Without a matching range, the defaults apply: a `kValue` of 32 and multipliers of 1.
    return FindRange(GetRankingConfig().eloModifiers, trophies, ELOModifier());
}

FixedRanking RankingConfigMethods::GetFixedRankingForTrophyCount(int32_t trophies)
{
    // The amounts here are for trophies that no range contains.
    return FindRange(GetRankingConfig().fixedRanking, trophies,
                     FixedRanking{.wonAmount = 10, .lossAmount = 10, .drawAmount = 5});
}

int32_t RankingConfigMethods::GetNewThropieRating(int32_t playerTrophies, int32_t opponentTrophies,
                                                  PlayerEndGameStatusProto status)
{
    const RankingConfig& config = GetRankingConfig();
    return config.useEloRanking ? RateByElo(config, playerTrophies, opponentTrophies, status)
                                : RateByTable(playerTrophies, status);
}

// With 1200 trophies against an opponent who has 0, both sides count as 1200, so a win under the
// default Elo values gives 16.
int32_t RankingConfigMethods::GetTrophyChange(const TarnwickUser& opponent, PlayerEndGameStatusProto status)
{
    const int32_t own = UserMethods::PublicPlayerState().trophies;
    const int32_t theirs = opponent.GetPublicReadWriteUserState().trophies;
    // Opponents without trophies count as equals.
    return GetNewThropieRating(own, theirs != 0 ? theirs : own, status) - own;
}

// For a ranked match whose result was never shown, such as one that the player left.
void RankingConfigMethods::UpdateStoredRankChange()
{
    if (!UserMethods::LoggedIn() || !MatchStakes::AreTrophiesAtStake()) return;
    // Read while the trophies are still at stake, before `SettleTrophies`. The stored change is
    // used because neither opponent nor result is passed in here.
    UserMethods::PublicPlayerState().trophies += MatchStakes::GetTrophyChange();
    UserMethods::UpdatePublicPlayerState();
    MatchStakes::SettleTrophies();
    MatchStakes::Save();
    AnalyticsManager::TrackRankChanged();
}
