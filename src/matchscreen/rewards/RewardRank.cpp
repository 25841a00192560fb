/*
 * Settles the trophies of a match and, if the change may be seen, prepares the row that shows it.
 * `SetUpReward` does both, with the data first, so its `false` can still mean that the trophies
 * have changed; `OnActivation` only animates.
 */
#include "matchscreen/rewards/RewardRank.h"

#include "match/state/EndState.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/player/MatchStakes.h"
#include "services/player/UserMethods.h"
#include "services/settings/RankingConfigMethods.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(RewardRank)

bool RewardRank::SetUpReward(const EndStateForPlayer& state, const TarnwickUser& opponent)
{
    if (!MatchStakes::AreTrophiesAtStake()) return false;
    MatchStakes::SettleTrophies(); // otherwise the next start would change the trophies again

    // The trophies change here, even if the reward isn't shown.
    const int32_t change = RankingConfigMethods::GetTrophyChange(opponent, state.m_status);
    // The stake is already settled here, so a match without a change can't be counted later
    // either.
    if (change == 0) return false;
    UserMethods::PublicPlayerState().trophies += change;
    UserMethods::UpdatePublicPlayerState();
    AnalyticsManager::TrackRankChanged();
    // A hidden ranking loses only the row: the new trophies are already stored and tracked.
    if (RankingConfigMethods::RankingHidden()) return false;

    m_rankRewardText->GetTransform().SetLocalScale(0); // grows in `OnActivation`
    // `to_string` brings the minus itself, so only gains need a sign: 12 becomes "+12" and -8
    // stays "-8".
    m_rankRewardText->SetText(
        ToUpperCase(Text("ui.ranking.trophies", (change > 0 ? "+" : "") + std::to_string(change))));
    if (change < 0) m_rankRewardText->SetColor(m_rankDownColor);
    m_active->SetActive(true);
    return true;
}

void RewardRank::OnActivation()
{
    m_glareParticles->Play();
    m_rankRewardText->GetTransform().SetLocalScale(0);
    ScaleTo(m_rankRewardText->GetTransform(), m_textScale, 2, Ease::OutElastic);
}
