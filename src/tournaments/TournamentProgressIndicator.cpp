#include "tournaments/TournamentProgressIndicator.h"

#include "platform/drawing/Sprite.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "services/tournaments/TournamentHelper.h"
#include "ui/display/TWUtils.h"

#include <algorithm>

REGISTER_COMPONENT(TournamentProgressIndicator)

namespace {

constexpr std::string_view ClosedChest = "onetime_rewardChest_12";
constexpr std::string_view ClaimedSprite = "progressBar_plate";

} // namespace

void TournamentProgressIndicator::OnStart()
{
    // Raises an event. `m_index` is the number of wins that brings the reward.
    m_uiItem->OnClick.Add(this, [this] { OnTournamentIndicatorClicked(m_index, m_reward); });
}

void TournamentProgressIndicator::SetupProgressIndicators(const Tournament& tournament, const TournamentTier& tier,
                                                          int32_t wins)
{
    constexpr float ScaleBeforeLastWin = 0.85f;

    m_reward = TournamentHelper::GetOneTimeRewardsForWinLevel(tournament, tier, wins).value_or(TournamentRewards());
    m_index = wins;
    if (std::ranges::all_of(m_reward, &TournamentReward::m_claimed)) return SetUpAsClaimed();
    TWUtils::SetSortingLayerDefault(GetObject());
    Show(ClosedChest, wins == tournament.maxWins ? 1 : ScaleBeforeLastWin);
}

// The reward can be claimed now: shows the chest above the shade.
void TournamentProgressIndicator::SetUpAsClaim()
{
    TWUtils::SetSortingLayerMenuOverlay(GetObject());
    Show("onetime_Chest_active", /*scale=*/1);
}

// The chest stays closed until `TournamentRewardPopup` opens it.
void TournamentProgressIndicator::OnClaim() { m_sprite->SetSprite(ClosedChest); }

void TournamentProgressIndicator::SetUpAsClaimed()
{
    TWUtils::SetSortingLayerDefault(GetObject());
    Show(ClaimedSprite, /*scale=*/1);
}

void TournamentProgressIndicator::Show(std::string_view sprite, float scale)
{
    m_anim->SetActive(false); // the open chest, which the clip of an earlier claim may have shown
    m_sprite->GetObject().SetActive(true);
    m_sprite->SetSprite(sprite);
    m_checkmark->SetActive(sprite == ClaimedSprite);
    GetTransform().SetLocalScale(scale);
}
