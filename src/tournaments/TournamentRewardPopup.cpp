/*
 * Claims a prize from the backend while the chest flies in, then opens the chest once the answer
 * is there. `Show` sends the claim and pushes the view, whose `OnShown` event starts
 * `AnimateSequence`. The receiver and the sequence meet in `m_sortedRewards` and `m_hasFailed`,
 * and `m_claimId` decides whether an answer still counts. Whatever the outcome, the sequence puts
 * the chest back and ends in `Close`, which raises `OnRewardComplete`.
 */
#include "tournaments/TournamentRewardPopup.h"

#include "platform/motion/ClipPlayer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/objects/WhileAlive.h"
#include "platform/sound/Audio.h"
#include "services/tournaments/TournamentHelper.h"
#include "services/tournaments/TournamentMethods.h"
#include "tournaments/TournamentProgressIndicator.h"
#include "ui/alerts/Alert.h"
#include "ui/display/TWUtils.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(TournamentRewardPopup)

void TournamentRewardPopup::OnStart()
{
    m_viewController->OnShown.Add(this, [this] { StartSequence(AnimateSequence()); });
}

void TournamentRewardPopup::Show(SceneObject& chest, bool oneTime, TournamentRewards* rewards)
{
    m_chest = chest;
    // Kept for `PutChestBack`, since the animation moves the caller's own chest and not a copy.
    m_chestPosition = chest.GetTransform().GetPosition();
    m_oneTime = oneTime;
    // The results of the previous claim must be cleared before the new one is sent, because the
    // receiver may already fill them during the call.
    m_sortedRewards.reset();
    m_hasFailed = false;
    const auto tier = TournamentHelper::GetActiveTournamentTier();
    // The receiver keeps the id that is current now. A later claim or a timeout raises
    // `m_claimId`, and from then on the ids differ and the answer is dropped.
    const auto receiver = WhileAlive(this, [this, claimId = ++m_claimId](const auto& reply) {
        // Ignores an answer that comes too late, and the refusal of a prize that has already been shown.
        if (claimId != m_claimId) return;
        m_hasFailed = !reply;
        if (!reply) return m_sortedRewards.reset();
        m_sortedRewards = reply->awardedProducts;
        // Must come before the sort, which dereferences each product, as `SetUpRewards` does
        // later.
        std::erase_if(*m_sortedRewards, [](const auto& item) { return !item.product; });
        std::ranges::sort(*m_sortedRewards, {},
                          [](const auto& item) { return TournamentHelper::GetRewardTypeFromProduct(*item.product); });
    });
    // Both functions claim at once, and may call the receiver before they return.
    const bool hasPrize =
        tier && (oneTime ? rewards && TournamentMethods::ClaimOneTimeRewardTournament(*rewards, *tier, receiver)
                         : TournamentMethods::ClaimTournament(*tier, receiver));
    // Without an active tier, without `rewards` for a one-time claim, or if the claim function
    // returns false, the view isn't pushed, but the event is still raised for callers that wait
    // for it.
    if (!hasPrize) return OnRewardComplete();
    NavigationManager::Instance()->Push(*m_viewController);
    m_viewController->m_shadeDismissal = false; // a tap beside the popup doesn't close it
}

Sequence TournamentRewardPopup::AnimateSequence()
{
    constexpr float FlightTime = 0.8f, AnswerTimeout = 15;
    constexpr float OneTimeChestScale = 3.4f, RunChestScale = 1.6f; // the chest of a one-time reward is smaller

    Transform& chest = m_chest->GetTransform();
    TWUtils::ChangeObjectsToMainPopupLayer(*m_chest);
    TWUtils::SetSortingLayer(*m_chest, "MenuUI");
    Audio::Post(m_oneTime ? "TOURNAMENT_CLAIM_BOX_SWISH" : "TOURNAMENT_CLAIM_CHEST_SWISH");
    MoveTo(chest, {0, -200, 0}, FlightTime);
    // Scaling takes 0.96 seconds and so outlasts the flight of 0.8. It ends during the pause of
    // 0.6 seconds below.
    ScaleTo(chest, m_oneTime ? OneTimeChestScale : RunChestScale, FlightTime * 1.2f, Ease::OutBack);
    co_await Seconds(FlightTime);
    auto* clips = m_chest->GetComponentInChildren<ClipPlayer>();
    if (!m_oneTime && clips) clips->Play("TournamentChestIdle");
    co_await Seconds(0.6);
    // The 15 seconds start only after the flight and the pause. If the answer has come by then,
    // there is no wait at all.
    const double end = Time::Now() + AnswerTimeout;
    if (!m_sortedRewards) co_await Until([this, end] { return m_sortedRewards || m_hasFailed || Time::Now() > end; });
    // From here on `m_sortedRewards` can't change, so the steps below and `Close` agree on whether
    // the claim succeeded.
    ++m_claimId; // ignores the answer if it still comes
    if (m_sortedRewards) {
        co_await OpenChest();
        CompleteTweens(chest);
        SetUpRewards(*m_sortedRewards);
        co_await AnimateInRewards2();
    }
    // Reached after a success, a refusal and a timeout alike.
    PutChestBack();
    Close();
}

Sequence TournamentRewardPopup::OpenChest()
{
    auto* clips = m_chest->GetComponentInChildren<ClipPlayer>();
    // A chest without a clip player is skipped without sound or pause, and the rewards follow at
    // once.
    if (!clips) co_return;
    clips->Stop();
    const char* box = m_sortedRewards->size() > 1 ? "TOURNAMENT_CLAIM_FINAL_BOX" : "TOURNAMENT_CLAIM_1ST_BOX";
    Audio::Post(m_oneTime ? box : "TOURNAMENT_CLAIM_CHEST");
    if (m_oneTime)
        clips->Play(); // the only clip of a one-time chest opens it
    else
        clips->Play("TournamentChestOpen");
    // Holds back the caller, so the rewards appear only after the clip has had this time to play.
    co_await Seconds(1.1);
}

void TournamentRewardPopup::PutChestBack()
{
    if (!m_chest) return;
    Transform& chest = m_chest->GetTransform();
    // Comes before the resets below, so that no running tween moves or scales the chest again
    // afterwards.
    KillTweens(chest);
    if (auto* clips = m_chest->GetComponentInChildren<ClipPlayer>()) clips->Stop();
    chest.SetPosition(m_chestPosition);
    chest.SetLocalScale(1);
    TWUtils::ChangeObjectsToDefaultLayer(*m_chest);
    TWUtils::SetSortingLayerDefault(*m_chest);
    // Until the backend refuses it, a one-time reward counts as claimed, even if no answer has come in time.
    auto* indicator = m_chest->GetComponent<TournamentProgressIndicator>();
    if (indicator && !m_hasFailed) indicator->SetUpAsClaimed();
}

void TournamentRewardPopup::Close()
{
    // Waits until the navigation is idle. The popup may be gone by then, hence the `Ref` and its
    // check.
    NavigationManager::Instance()->WhenIdle([popup = Ref(this)] {
        if (!popup) return;
        NavigationManager::Instance()->Pop(*popup->m_viewController);
        // Empty after a refusal as well as after a timeout. A successful claim that brought no
        // items holds an empty list instead, and shows no error.
        if (!popup->m_sortedRewards) ShowClaimFailed();
        popup->OnRewardComplete();
    });
}

void TournamentRewardPopup::ShowClaimFailed()
{
    Alert::Instance()->ShowSimpleError(Text("alert.purchase_failed.title"),
                                       Text("tournament.claim_failed.description"));
}
