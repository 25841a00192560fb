#include "home/challenges/DailyChallengeUI.h"

#include "collection/packs/BoosterPackOpen.h"
#include "connector/Times.h"
#include "menus/Countdown.h"
#include "menus/DailyRewardController.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "platform/touch/ClickableItem.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/challenges/DailyChallengeController.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/alerts/Alert.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(DailyChallengeUI)

namespace {

constexpr int DailyIndex = 0; // the other index is that of the long challenge

} // namespace

void DailyChallengeUI::OnStart()
{
    m_claimUiItem->OnClick.Add(this, &DailyChallengeUI::ClaimClicked);
    m_removeUIItem->OnClick.Add(this, &DailyChallengeUI::RemovedClicked);
}

DailyChallengeProgress& DailyChallengeUI::Progress() const
{
    return UserMethods::PlayerState().GetDailyChallenge(m_challengeIndex);
}

void DailyChallengeUI::SetupDailyChallenge(int challengeIndex)
{
    m_challengeIndex = challengeIndex;
    m_claimStarted = false;
    const DailyChallengeProgress& progress = Progress();
    if (progress.ChallengeConfig)
        ShowChallenge(progress);
    else
        ShowCountDown();
}

void DailyChallengeUI::ShowChallenge(const DailyChallengeProgress& progress)
{
    if (m_fullBar == 0) { // the first challenge that is shown: all parts are still as in the template
        m_fullBar = m_progressBar->GetDimensions().x;
        m_boxPosition = m_rewardBoxSprite->GetTransform().GetLocalPosition();
        m_boxScale = m_rewardBoxSprite->GetTransform().GetLocalScale();
    }
    const int32_t target = progress.ChallengeConfig->GetTarget();
    const int32_t shown = std::clamp(progress.CompletedAmountOnChallenge, 0, target);
    const float part = target > 0 ? static_cast<float>(shown) / static_cast<float>(target) : 1;
    m_progressBar->GetObject().SetActive(part > 0);
    // The bar is never narrower than it is high, or its round ends wouldn't fit.
    m_progressBar->SetDimensions(
        {std::max(m_fullBar * part, m_progressBar->GetDimensions().y), m_progressBar->GetDimensions().y});
    m_title->SetText(Text(progress.ChallengeConfig->GetLocalisedKey(), std::to_string(target)));
    m_targetText->SetText(std::to_string(shown) + "/" + std::to_string(target));

    const bool isCompleted = DailyChallengeController::IsQuestCompleted(progress);
    m_completedContent->SetActive(isCompleted);
    m_runningContent->SetActive(!isCompleted);
    m_removeButton->SetActive(!isCompleted && m_challengeIndex == DailyIndex && IsChallengeFromYesterday(progress) &&
                              !DailyChallengeController::Instance()->IsActiveChallengeTutorial(progress));

    m_countdownRun.Stop();
    m_countdownContent->SetActive(false);
    m_challengeContent->SetActive(true);
    GrowBox();
    if (!isCompleted)
        m_shake.Stop();
    else if (!m_shake.IsRunning())
        m_shake = StartSequence(Shake());
}

void DailyChallengeUI::GrowBox()
{
    ResetBox();
    Transform& box = m_rewardBoxSprite->GetTransform();
    box.SetLocalScale(0);
    ScaleTo(box, m_boxScale, 0.5f);
}

void DailyChallengeUI::ResetBox()
{
    Transform& box = m_rewardBoxSprite->GetTransform();
    KillTweens(box);
    box.SetLocalPosition(m_boxPosition);
    box.SetLocalRotation(Quaternion(1, 0, 0, 0));
    box.SetLocalScale(m_boxScale);
}

Sequence DailyChallengeUI::Shake()
{
    constexpr float Duration = 0.5f, Distance = 10, Degrees = 5;

    Transform& box = m_rewardBoxSprite->GetTransform();
    co_await Seconds(0.25);
    while (true) {
        ShakePosition(box, Duration, Distance, {.randomness = 0}); // straight to and fro
        ShakeRotation(box, Duration, {0, 0, Degrees});
        co_await Seconds(1.5);
    }
}

// Whether the challenge could have begun on an earlier day of the server's clock. `DailyChallengeTimestampEnd` is
// the end of the pause before the challenge.
bool DailyChallengeUI::IsChallengeFromYesterday(const DailyChallengeProgress& progress)
{
    return CommonHelper::GetCurrentServerTicks() / Times::TicksPerDay >
           progress.DailyChallengeTimestampEnd / Times::TicksPerDay;
}

// ---- the time until the next challenge ----

void DailyChallengeUI::ShowCountDown()
{
    m_shake.Stop();
    m_challengeContent->SetActive(false);
    m_countdownRun.Stop();
    m_countdownRun = StartSequence(CountDown());
    SceneObjectExtensions::CustomActivate(*m_countdownContent, true);
}

Sequence DailyChallengeUI::CountDown()
{
    constexpr float Minute = 60;

    if (Progress().IsCountDownFinished()) co_return; // the entry is empty because no challenge suits the player
    for (; !Progress().IsCountDownFinished(); co_await Seconds(Minute))
        m_countdown->SetText(HoursAndMinutes(Times::UnixFromTicks(Progress().DailyChallengeTimestampEnd) -
                                             CommonHelper::GetCurrentServerTime()));
    OnCountDownFinished();
}

// ---- the reward ----

void DailyChallengeUI::ClaimClicked()
{
    if (std::exchange(m_claimStarted, true)) return;
    if (!UserMethods::PlayerState().HasLinkedDevice) return StartClaim();
    // Another device of the player may have claimed the reward, so this first reads the backend's copy of their data.
    UserMethods::GetPlayerState(WhileAlive(this, [this](const auto&, const auto&) {
        if (DailyChallengeController::IsQuestCompleted(Progress()))
            StartClaim();
        else
            SetupDailyChallenge(m_challengeIndex);
    }));
}

void DailyChallengeUI::StartClaim()
{
    NavigationManager::Instance()->WhenIdle(WhileAlive(this, [this] {
        // If the player has closed the list by now, or is claiming another reward, they can claim this one later.
        m_claimStarted = NavigationManager::Instance()->IsActiveView(GetComponentInParent<ViewController>());
        if (m_claimStarted) OpenReward();
    }));
}

void DailyChallengeUI::OpenReward()
{
    m_shake.Stop();
    ResetBox();
    OnClaim(); // closes the list
    NavigationManager::Instance()->WhenIdle(WhileAlive(this, [this] {
        if (m_challengeIndex == DailyIndex)
            OpenRewardBox();
        else
            OpenRewardPack();
    }));
}

void DailyChallengeUI::OpenRewardBox()
{
    DailyRewardController& rewards = *DailyRewardController::Instance();
    rewards.Show(*m_rewardBoxSprite);
    rewards.ClaimChallenge(Progress(),
                           [index = m_challengeIndex] { DailyChallengeController::Instance()->End(index); });
}

void DailyChallengeUI::OpenRewardPack()
{
    const DailyChallengeProgress& progress = Progress();
    const auto product = DailyRewardController::GetChallengeProduct(progress, m_challengeIndex);
    if (!product)
        return Alert::Instance()->ShowSimpleError(Text("alert.claim_failed.title"),
                                                  Text("alert.claim_failed.description"));
    // Kept for analytics, until the player keeps a card of the pack.
    bigChallengeName = progress.ActiveChallenge; // the long challenge
    playedGamesBigChallege = progress.GamesPlayed;
    BoosterPackOpen& packs = *BoosterPackOpen::Instance();
    packs.OnKeepCardClicked.Remove(this, &DailyChallengeUI::OnKeepCardClicked);
    packs.OnKeepCardClicked.Add(this, &DailyChallengeUI::OnKeepCardClicked);
    // Despite its name, `m_rewardBox3D` is a card pack, which flies into the view.
    packs.SetupView(StoreCellType::BoosterPack, product, /*booster=*/nullptr, *m_rewardBox3D);
    NavigationManager::Instance()->Push(packs.GetViewController());
}

void DailyChallengeUI::OnKeepCardClicked(const CommerceProduct& product)
{
    if (bigChallengeName.empty()) return; // the card is from another pack
    AnalyticsManager::TrackChallengeClaim({{.product = std::make_shared<CommerceProduct>(product), .count = 1}},
                                          std::exchange(bigChallengeName, {}), playedGamesBigChallege);
}

// ---- replacing the challenge ----

void DailyChallengeUI::RemovedClicked()
{
    const auto answer = [this](Alert::AlertButtonType button) {
        if (button == Alert::AlertButtonType::Primary) Remove();
    };
    Alert::Instance()->ShowYesNoAlert(Text("alert.remove_challenge_title"), Text("alert.remove_challenge_description"),
                                      /*shadeDismissal=*/true, WhileAlive(this, answer));
}

void DailyChallengeUI::Remove()
{
    DailyChallengeController& challenges = *DailyChallengeController::Instance();
    challenges.ResetChallenge(m_challengeIndex);
    challenges.Begin(m_challengeIndex);
    UserMethods::UpdatePlayerState();
    SetupDailyChallenge(m_challengeIndex);
    AnalyticsManager::TrackChallengeRemove();
}
