#include "services/player/MatchStakes.h"

#include "platform/files/Preferences.h"

namespace {

constexpr std::string_view RankedKey = "rankedGame";
constexpr std::string_view ChangeKey = "rankingIfLoss";
constexpr std::string_view CupKey = "tournamentGame";
constexpr std::string_view CupTexts[] = {"false", "true", "won"}; // by CupMatch

} // namespace

void MatchStakes::StakeTrophies() { Preferences::Current().Set(RankedKey, "true"); }
bool MatchStakes::AreTrophiesAtStake() { return Preferences::Current().Get(RankedKey, "") == "true"; }
void MatchStakes::SetTrophyChange(int32_t change) { Preferences::Current().Set(ChangeKey, change); }
int32_t MatchStakes::GetTrophyChange() { return static_cast<int32_t>(Preferences::Current().Get(ChangeKey, 0)); }

void MatchStakes::SettleTrophies()
{
    Preferences::Current().Set(RankedKey, "false");
    Preferences::Current().Set(ChangeKey, 0);
}

void MatchStakes::SetCupMatch(CupMatch match)
{
    Preferences::Current().Set(CupKey, CupTexts[static_cast<size_t>(match)]);
}

CupMatch MatchStakes::GetCupMatch()
{
    const std::string text = Preferences::Current().Get(CupKey, "false");
    return text == "false" ? CupMatch::None : text == "won" ? CupMatch::Won : CupMatch::Open;
}

void MatchStakes::Save() { Preferences::Current().Save(); }
