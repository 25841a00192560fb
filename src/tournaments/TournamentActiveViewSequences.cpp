/*
 * Plays the last win or loss on the page as a coroutine: it waits until nothing covers the page,
 * moves the display to the counts that the player state already holds, and then calls
 * `OfferClaim`. A win runs the shield, the prizes and the progress bar in turn, and lastly
 * rebuilds the prize stacks for the next win. The prize flight relies on an earlier
 * `CreatePrizeStacks` with `animateView`, which takes the last win's prizes out of the current
 * ones, so that the flight can add them back.
 */
#include "matchscreen/widgets/AdFadeout.h"
#include "menus/FlyingIcons.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentHelper.h"
#include "tournaments/TournamentActiveView.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <algorithm>

using SceneObjectExtensions::CustomActivate;

namespace {

constexpr float NoDelay = 0; // otherwise the activator's own delay counts

} // namespace

void TournamentActiveView::AnimateView(bool win)
{
    // The sequences end in `OfferClaim`, which dereferences the tier, so without one none is
    // started.
    if (m_activeTier) m_animation = StartSequence(win ? StartWinAnimation() : AnimateLoss());
}

// An advertisement or a popup may still cover the page.
Sequence TournamentActiveView::WaitUntilVisible()
{
    const AdFadeout* cover = AdFadeout::Instance();
    while (cover && cover->IsAdRunning())
        co_await NextFrame();
    // At least one frame passes even if no advertisement was running, before the navigation is
    // asked.
    co_await NextFrame();
    co_await Until([] {
        const NavigationManager& navigation = *NavigationManager::Instance();
        return !navigation.IsRunningViewAction() && !navigation.CurrentView()->isPopup;
    });
}

Sequence TournamentActiveView::AnimateLoss()
{
    constexpr float SlotAnimationTime = 1;

    co_await WaitUntilVisible();
    const auto losses = static_cast<size_t>(UserMethods::PlayerState().TournamentLosses);
    // Losses count from 1, slots from 0: the second loss plays slot 1. With no loss, or more
    // losses than slots, only the animation is skipped, and `OfferClaim` still runs.
    if (losses >= 1 && losses <= m_lossesSlots.size()) {
        CustomActivate(*m_lossesSlots[losses - 1], true, NoDelay); // plays the slot's animation
        Audio::Post("TOURNAMENT_ANIMATE_LOSS_CROSS");
        co_await Seconds(SlotAnimationTime);
        m_lossesSlots[losses - 1]->GetChild(0).SetActive(true); // marks the slot as lost
    }
    // Comes last because it may switch on the blocker, which would dim the slot while it is still
    // animated.
    OfferClaim();
}

Sequence TournamentActiveView::StartWinAnimation()
{
    constexpr double ShieldTime = 2.5, PauseAfterPrizes = 1, PauseBeforeClaim = 0.2;

    // Both buttons stay off until the display has caught up with the win, so neither can be used
    // halfway through.
    m_claimButton->SetInteractable(false);
    m_playButton->SetInteractable(false);
    co_await WaitUntilVisible();
    AnimateShield();
    // `AnimateShield` only starts its tweens and returns. They end after 1.3 + 0.5 + 0.5 = 2.3
    // seconds, within this wait.
    co_await Seconds(ShieldTime);
    co_await AnimatePrizes();
    // The last pieces are still in the air when `AnimatePrizes` ends. A fifteenth coin starts
    // after 0.14 seconds and lands at 0.79, which this pause covers.
    co_await Seconds(PauseAfterPrizes);
    AnimateProgressBar();
    // Shorter than the bar's growth of 0.5 seconds, so the claim is offered while the bar still
    // moves.
    co_await Seconds(PauseBeforeClaim);
    m_claimButton->SetInteractable(true);
    m_playButton->SetInteractable(true);
    OfferClaim();
    if (m_claimBlocker->IsActiveSelf()) { // there is something to claim
        m_nextWin->SetActive(false);      // its prizes have just been added to the current ones
        m_currentRewardTip->GetObject().SetActive(false);
        // If the run's prize follows a one-time reward, `OnCollectClicked` switches the blocker on
        // again in the same call, and the wait goes on until that is claimed too.
        co_await Until([this] { return !m_claimBlocker->IsActiveSelf(); });
    }
    if (!TournamentHelper::IsTournamentActive()) co_return; // the player has claimed the run's prize meanwhile
    AnimateNextRewardTip();
    // Also shows `m_nextWin` and the tip again, which may have been hidden above, unless the run
    // is over. After the third win, the added prizes change from those of win 3 to those of win 4.
    CreatePrizeStacks(/*animateView=*/false, /*customActivate=*/true);
}

void TournamentActiveView::AnimateShield()
{
    constexpr float TimeUntilImpact = 1.3f;

    const int32_t wins = UserMethods::PlayerState().TournamentWins;
    Transform& number = m_currentWinText->GetTransform();
    m_shield->Play();
    ShowWins(wins - 1); // until the impact
    AlphaTo(*m_currentWinText, 0, 0.4f).SetDelay(TimeUntilImpact);
    // The number has faded out at 1.7 seconds and is exchanged at 1.8, while it can't be seen. It
    // then drops in from three times the scale. The captured `number` refers to the transform
    // itself, so it stays valid after this method has returned.
    ScaleTo(number, /*scale=*/0.5f, 0.5f).SetDelay(TimeUntilImpact).OnComplete(this, [this, wins, &number] {
        ShowWins(wins);
        number.SetLocalScale(3);
        ScaleTo(number, NumberScale, 0.5f, Ease::OutBounce);
        AlphaTo(*m_currentWinText, 1, 0.4f);
    });
    Audio::Post("TOURNAMENT_ANIMATE_SHEILD_BUMP");
}

// The prizes that the win has added fly to the current ones.
Sequence TournamentActiveView::AnimatePrizes()
{
    constexpr float FlightTime = 0.65f;
    constexpr double TimeBetweenPrizes = 0.05;

    for (const Ref<TournamentPrizeStack>& delta : m_deltaStack.GetStacks()) {
        if (!delta->GetObject().IsActiveSelf()) continue;
        const RewardType type = delta->GetRewardType();
        TournamentPrizeStack* current = m_currentStacks.Find(type);
        if (!current) continue;
        // A type without a piece, such as a tile back, flies nothing, but its amount still counts
        // up below.
        if (const SceneObject* piece = GetAnimationTemplate(type))
            AnimateCurrencyToCurrent(type, *piece, GetAmount(type, delta->GetAmount()),
                                     delta->GetTransform().GetPosition(), current->GetTransform().GetPosition(),
                                     FlightTime);
        // Restores what `CreatePrizeStacks` subtracted: a prize of 300 with 100 from this win
        // stands at 200 and counts up to 300. The delay lets the count start when the first piece
        // lands.
        current->IncrementText(current->GetAmount() + delta->GetAmount(), /*delay=*/FlightTime);
        CustomActivate(delta->GetObject(), false, NoDelay);
        co_await Seconds(TimeBetweenPrizes);
    }
}

void TournamentActiveView::AnimateProgressBar()
{
    const int32_t wins = UserMethods::PlayerState().TournamentWins;
    m_progressBar->GetObject().SetActive(true);
    // The bar is as wide as the wins so far: three wins fill three times `WinWidth()`. The flames
    // and the label follow only once it has grown.
    SizeTo(*m_progressBar, {WinWidth() * static_cast<float>(wins), m_progressBar->GetDimensions().y}, 0.5f)
        .OnComplete(this, [this, wins] { ShowFlamesAndLabel(wins); });
}

void TournamentActiveView::AnimateNextRewardTip()
{
    // After the last possible win the tip stays there: with 5 of 5 wins, `next` is 5, not 6.
    const int32_t next = std::min(UserMethods::PlayerState().TournamentWins + 1, m_activeTournament->maxWins);
    MoveLocalTo(*m_currentRewardTip, Axis::X, XOfWin(next), 0.5f);
}

// ---- the pieces that fly ----

const SceneObject* TournamentActiveView::GetAnimationTemplate(RewardType type) const
{
    switch (type) {
    case RewardType::Coin:
        return m_coinPiece.Get();
    case RewardType::Gem:
        return m_gemPiece.Get();
    case RewardType::PremiumCard:
        return m_premiumCardPiece.Get();
    case RewardType::CommonCard:
        return m_commonCardPiece.Get();
    default:
        return nullptr;
    }
}

// Returns how many pieces fly for an amount.
int32_t TournamentActiveView::GetAmount(RewardType type, int32_t deltaAmount)
{
    constexpr int32_t MaxMoneyPieces = 15;

    const bool isMoney = type == RewardType::Coin || type == RewardType::Gem;
    // 200 coins fly as 15 pieces, but 3 cards as 3. The amount shown doesn't depend on this
    // number.
    return isMoney ? std::min(deltaAmount, MaxMoneyPieces) : deltaAmount;
}

// Lets pieces fly to the current prize. Returns the seconds within which they start.
float TournamentActiveView::AnimateCurrencyToCurrent(RewardType type, const SceneObject& piece, int32_t pieceCount,
                                                     Vector3 startPos, Vector3 targetPos, float duration)
{
    constexpr float Spread = 50, Detour = 75, StartInterval = 0.01f, TowardsCamera = 10;
    constexpr int PathResolution = 5;

    if (pieceCount > 0 && type == RewardType::Coin) Audio::Post("CURRENCY_START_FLYING");
    if (pieceCount > 0 && type == RewardType::Gem) Audio::Post("CURRENCY_GEM_START_FLYING");
    float delay = 0;
    for (int32_t i = 0; i < pieceCount; ++i, delay += StartInterval) {
        // It is intended that the z of `startPos` counts twice.
        const Vector3 start = startPos + Vector3(Random::Range(-Spread, Spread), Random::Range(-Spread, Spread),
                                                 startPos.z - TowardsCamera);
        const Vector3 path = targetPos - start;
        const float length = glm::length(path);
        // A vector of length 1 at right angles to a flat path: (3, 4, 0) gives (-0.8, 0.6, 0).
        // Without the check, a path of no length would divide by zero.
        const Vector3 sideways = length > 0 ? Vector3(-path.y, path.x, 0) / length : Vector3(0);
        SceneObject& flying = SceneObject::Instantiate(piece, start, m_nextPrizes.Get());
        Transform& transform = flying.GetTransform();
        const Vector3 size = transform.GetLocalScale();
        // All pieces are created at once, so those that still wait for their delay are kept
        // invisible by a scale of 0.
        transform.SetLocalScale(0);
        ScaleTo(transform, size, 0.1f).SetDelay(delay);
        // The middle of the path is pushed up to 75 to either side, so that the pieces fan out in
        // curves and meet again at the target.
        MoveAlong(transform, {start + path * 0.5f + sideways * Random::Range(-Detour, Detour), targetPos}, duration,
                  Ease::Linear, PathKind::CatmullRom, PathResolution)
            .SetDelay(delay)
            .OnComplete([&flying] { FlyingIcons::Land(flying); });
        if (type != RewardType::Coin && type != RewardType::Gem) continue; // only coins and gems rotate
        const auto randomAngle = [] { return static_cast<float>(Random::Range(-720, 720)); };
        RotateBy(transform, {randomAngle(), randomAngle(), randomAngle()}, duration, Ease::InOutSine).SetDelay(delay);
    }
    return delay;
}
