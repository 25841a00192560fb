/*
 * Turns the experience before and after a match into two bar widths, fills in the row's texts and
 * makes the front bar grow from the old width to the new one. GameOverPopup calls SetUpReward
 * first, and OnActivation once the row is activated. If SetUpReward returns false, the row is
 * hidden and OnActivation doesn't run. The two widths and m_leveledUp carry the result from the
 * first call to the second.
 */
#include "matchscreen/rewards/RewardXP.h"

#include "match/state/EndState.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "platform/text/Text.h"
#include "services/player/LevelUpNote.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfig.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(RewardXP)

namespace {

constexpr float BarHeight = 34;

} // namespace

// `m_procentOnBar` and `m_previousProcent` aren't percentages, but widths of the bar.
bool RewardXP::SetUpReward(const EndStateForPlayer& state, const TarnwickUser&)
{
    const auto& before = state.m_prevPublicClientUserState;
    const auto& after = state.m_newPublicClientUserState;
    const std::shared_ptr<TarnwickUser> player = UserMethods::Player();
    // ApplyExperience dereferences the player and both states unchecked, so it relies on this
    // test.
    if (!player || !before || !after || after->userExperience == 0) return false; // 0: the room sent none

    // Both level texts must be set before ApplyExperience, which gives the player the new state
    // and with it perhaps a new level.
    m_currentLevelTextMesh->SetText(std::to_string(player->GetLevel()));
    m_nextLevelTextMesh->SetText(std::to_string(player->GetNextLevel()));
    // Reset here because ApplyExperience, which sets it, is skipped at the last level.
    m_leveledUp = false;
    const bool isLastLevel = player->GetLevel() >= GameConfigMethods::GetGameConfig().maxLevel;
    m_ganiedXp->GetObject().SetActive(!isLastLevel);
    m_nextLevel->SetActive(!isLastLevel);
    if (isLastLevel) {
        m_totalXPText->SetText(ToUpperCase(Text("ui.game_over.rewardXp.max_level_reached")));
        m_procentOnBar = m_previousProcent = m_lengthOfBar;
    } else {
        ApplyExperience(state);
    }
    SetBarWidth(m_previousProcent);
    return true;
}

// Also stores the new experience, and notes a new level for the menus.
void RewardXP::ApplyExperience(const EndStateForPlayer& state)
{
    const std::shared_ptr<TarnwickUser> player = UserMethods::Player();
    const LevelConfig level = player->GetLevelConfig();
    const int32_t before = state.m_prevPublicClientUserState->userExperience;
    const int32_t after = state.m_newPublicClientUserState->userExperience;
    // At least 1, so that a level with no range can't cause a division by zero.
    const auto experienceOfLevel = static_cast<float>(std::max(level.deltaXP, 1));
    const auto widthFor = [&](int32_t experience) {
        // With a bar of 500, minXp 1000 and deltaXP 200, 1050 experience gives 500 / 200 * 50 =
        // 125. 1010 would give 25 and is raised to the minimum of 50; 1230 would give 575 and is
        // cut to 500.
        const float width = m_lengthOfBar / experienceOfLevel * static_cast<float>(experience - level.minXp);
        return std::clamp(width, m_minOnBar, m_lengthOfBar);
    };
    m_procentOnBar = widthFor(after);
    m_previousProcent = widthFor(before);
    // Asked while the player still has the old state, from which the new experience may lead to a
    // higher level.
    m_leveledUp = player->WillLevelUp(after);
    // Capped like the bar: 230 of 200 reads "200/200". The gain below is the full difference.
    m_totalXPText->SetText(std::to_string(std::min(after - level.minXp, level.deltaXP)) + "/" +
                           std::to_string(level.deltaXP));
    m_ganiedXp->SetText(ToUpperCase(Text("ui.xp_reward_amount", "+" + std::to_string(after - before))));
    player->publicClientReadState = state.m_newPublicClientStringState;
    UserMethods::PersistPlayer(player);
    if (m_leveledUp) LevelUpNote().Write(player->GetLevel()); // the new level, as `player` has just changed
}

void RewardXP::SetBarWidth(float width)
{
    for (const Ref<SlicedSprite>& bar : {m_barSprite, m_previousBar})
        bar->SetDimensions({width, BarHeight});
}

void RewardXP::OnActivation()
{
    // `m_previousBar` keeps its width, and so shows the experience before the match.
    SizeTo(*m_barSprite, {m_procentOnBar, BarHeight}, 1, Ease::InOutCubic).OnComplete(this, [this] {
        // Waits for the bar to finish growing, so the sound and the effect come when it is full.
        if (!m_leveledUp) return;
        Audio::Post("PlAYER_DID_LEVEL_UP"); // the assets spell it like this
        SceneObjectExtensions::CustomActivate(*m_levelUpEffect, true, /*delay=*/0);
    });
}
