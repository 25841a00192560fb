#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "services/commerce/Purchases.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentHelper.h"
#include "tournaments/TournamentActiveView.h"
#include "tournaments/TournamentOneTimeTooltip.h"
#include "tournaments/TournamentProgressIndicator.h"
#include "tournaments/TournamentRewardPopup.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/display/TWUtils.h"
#include "ui/layout/FixedLayout.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <algorithm>

using SceneObjectExtensions::CustomActivate;

namespace {

bool HasUnclaimed(const TournamentRewards& rewards)
{
    return std::ranges::any_of(rewards, [](const TournamentReward& reward) { return !reward.m_claimed; });
}

TournamentRewards PrizeFor(const TournamentTier& tier, int32_t wins)
{
    return TournamentHelper::GetRewardsForTier(tier, wins).value_or(TournamentRewards());
}

} // namespace

// ---- the current prize, and what the next win adds ----

// With `animateView`, the last win still looks like the next one: `AnimatePrizes` then moves its prizes to the current
// ones. With `customActivate`, the prizes of the next win appear animated.
void TournamentActiveView::CreatePrizeStacks(bool animateView, bool customActivate)
{
    const int32_t wins = UserMethods::PlayerState().TournamentWins;
    const TournamentRewards prize = PrizeFor(*m_activeTier, wins);
    m_currentStacks.Show(prize, *m_prizeListEntry, m_prizeFixedLayout->GetObject());
    m_prizeFixedLayout->RepositionChildren();
    m_currentPrize->SetActive(!prize.empty());

    const int32_t shownWins = animateView ? wins - 1 : wins;
    const bool hasNext = animateView || !IsOver();
    m_nextWin->SetActive(hasNext);
    m_currentRewardTip->GetObject().SetActive(hasNext);
    m_deltaStack.Begin();
    if (hasNext) CreateDeltaStacks(shownWins, customActivate);
    m_deltaStack.End();
    // Takes what the last win has added out of the current prizes. Inactive objects are left over from earlier prizes.
    if (animateView)
        for (const Ref<TournamentPrizeStack>& delta : m_deltaStack.GetStacks())
            if (TournamentPrizeStack* current = m_currentStacks.Find(delta->GetRewardType());
                current && delta->GetObject().IsActiveSelf())
                current->UpdateAmount(current->GetAmount() - delta->GetAmount());

    const auto oneTimes =
        TournamentHelper::GetOneTimeRewardsForWinLevel(*m_activeTournament, *m_activeTier, shownWins + 1);
    const bool hasOneTimes = hasNext && !animateView && oneTimes && HasUnclaimed(*oneTimes);
    if (hasOneTimes) ShowOneTimeRewards(*oneTimes);
    m_nextPrizeFixedLayout->SetCellPadding(hasOneTimes ? 0 : 20, 0); // closer together beside one-time rewards
    m_nextPrizeFixedLayout->RepositionChildren();
    m_oneTimeRewardHeader->SetActive(hasOneTimes);
    m_oneTimeRewards->SetActive(hasOneTimes);
    m_titlesLayout->RepositionChildren();
    m_rewardLayout->RepositionChildren();
}

void TournamentActiveView::CreateDeltaStacks(int32_t wins, bool customActivate)
{
    for (const TournamentDeltaReward& delta :
         GetDeltaRewardsFromPrizeLists(PrizeFor(*m_activeTier, wins), PrizeFor(*m_activeTier, wins + 1)))
        m_deltaStack.Add(*m_prizeStack, m_nextPrizeFixedLayout->GetObject(), delta.m_rewardType, delta.m_deltaReward,
                         "+", customActivate);
}

// Returns what each prize in `after` has more than in `before`.
std::vector<TournamentDeltaReward> TournamentActiveView::GetDeltaRewardsFromPrizeLists(const TournamentRewards& before,
                                                                                       const TournamentRewards& after)
{
    std::vector<TournamentDeltaReward> deltas;
    for (const TournamentReward& reward : after) {
        const auto same = std::ranges::find(before, reward.m_rewardType, &TournamentReward::m_rewardType);
        deltas.push_back(
            {reward.m_rewardType, reward.m_totalAmount - (same == before.end() ? 0 : same->m_totalAmount)});
    }
    return deltas;
}

void TournamentActiveView::ShowOneTimeRewards(const TournamentRewards& rewards)
{
    TournamentRewards unclaimed;
    std::ranges::copy_if(rewards, std::back_inserter(unclaimed),
                         [](const TournamentReward& reward) { return !reward.m_claimed; });
    m_oneTimeStacks.Show(unclaimed, *m_prizeStack, m_oneTimeRewardStacks->GetObject());
    m_oneTimeStacks.ShowTileBack(unclaimed, *m_nextRewardTile, m_oneTimeRewardStacks->GetObject());
    m_oneTimeRewardStacks->SetNumberOfColumns(static_cast<int>(unclaimed.size()));
}

// ---- one-time rewards, and claiming ----

void TournamentActiveView::OnTournamentIndicatorClicked(int32_t win, const TournamentRewards& rewards)
{
    if (HasUnclaimed(rewards))
        m_oneTimeRewardTooltip->ShowOneTimeReward(rewards, {XOfWin(win), 0, 0}, /*animate=*/true,
                                                  /*claimOneTime=*/false);
}

void TournamentActiveView::SetUpClaimOneTime()
{
    const int32_t wins = UserMethods::PlayerState().TournamentWins;
    const auto rewards = TournamentHelper::GetOneTimeRewardsForWinLevel(*m_activeTournament, *m_activeTier, wins);
    m_oneTimeIndicators.at(wins)->SetUpAsClaim();
    CustomActivate(*m_claimBlocker, true);
    SetClaimButtonAboveBlocker(false);
    m_oneTimeRewardTooltip->ShowOneTimeReward(*rewards, {XOfWin(wins), 0, 0}, /*animate=*/true, /*claimOneTime=*/true);
}

// Lets the player claim what there is to claim: first a one-time reward, then the prize of a run that is over.
void TournamentActiveView::OfferClaim()
{
    const bool hasOneTimes = TournamentHelper::CanUserClaimOneTimeReward(*m_activeTournament, *m_activeTier);
    const int32_t wins = UserMethods::PlayerState().TournamentWins;
    // The button says "close" only after a run that has brought nothing.
    const bool buttonSaysClaim = hasOneTimes || !IsOver() || !PrizeFor(*m_activeTier, wins).empty();
    for (TextMesh* text : {m_claimText.Get(), m_disabledTextClaim.Get()})
        text->SetText(Text(buttonSaysClaim ? "ui.tournament.claim_reward" : "rateus.close"));
    if (hasOneTimes) return SetUpClaimOneTime();
    if (!IsOver()) return;
    CustomActivate(*m_claimBlocker, true);
    SetClaimButtonAboveBlocker(true);
    if (buttonSaysClaim) SetClaimObjectsAboveBlocker(true);
}

// Above the blocker, which dims the page, these objects stay bright, despite the name of their list.
void TournamentActiveView::SetClaimObjectsAboveBlocker(bool above)
{
    for (const Ref<SceneObject>& object : m_objectsToDimForClaim)
        TWUtils::SetSortingLayer(*object, above ? TWUtils::m_menuOverlayLayerName : TWUtils::m_defaultLayerName);
}

// Beneath the blocker, the button gets no touches. It lies there while a one-time reward is offered: a touch of the
// blocker claims that reward.
void TournamentActiveView::SetClaimButtonAboveBlocker(bool above)
{
    constexpr float AboveBlocker = -6; // a z; the lower it is, the nearer to the viewer

    Transform& button = m_claimButton->GetTransform();
    const Vector3 position = button.GetLocalPosition();
    button.SetLocalPosition({position.x, position.y, above ? AboveBlocker : 0});
    TWUtils::SetSortingLayer(m_claimButton->GetObject(),
                             above ? TWUtils::m_menuOverlayLayerName : TWUtils::m_defaultLayerName);
}

// While the backend hasn't answered the claim of a one-time reward, the run must not end: if the backend refuses, the
// reward is offered again, for which the run is needed.
bool TournamentActiveView::IsOneTimeClaimPending() const
{
    const int32_t wins = UserMethods::PlayerState().TournamentWins;
    const auto rewards = TournamentHelper::GetOneTimeRewardsForWinLevel(*m_activeTournament, *m_activeTier, wins);
    return rewards && std::ranges::any_of(*rewards, [](const TournamentReward& reward) {
               return Purchases::IsPending(reward.m_parentProduct);
           });
}

void TournamentActiveView::OnCollectClicked()
{
    if (!m_activeTier) return;
    if (TournamentHelper::CanUserClaimOneTimeReward(*m_activeTournament, *m_activeTier)) {
        m_oneTimeRewardTooltip->Hide();
        const int32_t wins = UserMethods::PlayerState().TournamentWins;
        auto rewards = *TournamentHelper::GetOneTimeRewardsForWinLevel(*m_activeTournament, *m_activeTier, wins);
        TournamentProgressIndicator& chest = *m_oneTimeIndicators.at(wins);
        if (OnTournamentClaimOneTime.HasSubscribers()) {
            chest.OnClaim();
            OnTournamentClaimOneTime(chest.GetObject(), rewards); // an event: `TournamentView` claims the rewards
        }
        CustomActivate(*m_claimBlocker, false);
        // Once the rewards are claimed, the prize of the run may be next.
        if (!TournamentHelper::CanUserClaimOneTimeReward(*m_activeTournament, *m_activeTier)) OfferClaim();
    } else if (IsOver()) {
        if (IsOneTimeClaimPending()) return TournamentRewardPopup::ShowClaimFailed();
        CustomActivate(*m_claimBlocker, false);
        OnTournamentClaim(*m_chestImage);
    }
}
