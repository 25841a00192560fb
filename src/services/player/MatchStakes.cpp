/*
 * Keeps what is at stake in a match, trophies and a tournament result, as preferences. The setters
 * and `SettleTrophies` only change values; callers must call `Save` to have them written.
 */
#include "services/player/MatchStakes.h"

#include "platform/files/Preferences.h"

namespace {

constexpr std::string_view RankedKey = "rankedGame";
constexpr std::string_view ChangeKey = "rankingIfLoss";
constexpr std::string_view TournamentKey = "tournamentGame";
constexpr std::string_view TournamentTexts[] = {"false", "true", "won"}; // indexed by `TournamentMatch`

} // namespace

void MatchStakes::StakeTrophies() { Preferences::Current().Set(RankedKey, "true"); }
bool MatchStakes::AreTrophiesAtStake() { return Preferences::Current().Get(RankedKey, "") == "true"; }
void MatchStakes::SetTrophyChange(int32_t change) { Preferences::Current().Set(ChangeKey, change); }
int32_t MatchStakes::GetTrophyChange() { return static_cast<int32_t>(Preferences::Current().Get(ChangeKey, 0)); }

void MatchStakes::SettleTrophies()
{
    // Resets both values together, so that no change of trophies is left over for the next match.
    Preferences::Current().Set(RankedKey, "false");
    Preferences::Current().Set(ChangeKey, 0);
}

void MatchStakes::SetTournamentMatch(TournamentMatch match)
{
    // The enumerators must keep the order `None`, `Open`, `Won` to match the texts.
    Preferences::Current().Set(TournamentKey, TournamentTexts[static_cast<size_t>(match)]);
}

TournamentMatch MatchStakes::GetTournamentMatch()
{
    const std::string text = Preferences::Current().Get(TournamentKey, "false");
    // Any text other than "false" and "won" counts as an open match.
    return text == "false" ? TournamentMatch::None : text == "won" ? TournamentMatch::Won : TournamentMatch::Open;
}

void MatchStakes::Save() { Preferences::Current().Save(); }
