#include "tournaments/TournamentActiveView.h"

#include "menus/Countdown.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentHelper.h"
#include "tournaments/ColorCode.h"
#include "tournaments/TournamentOneTimeTooltip.h"
#include "tournaments/TournamentPrizeRuleList.h"
#include "tournaments/TournamentProgressIndicator.h"
#include "ui/layout/FixedLayout.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <algorithm>

REGISTER_COMPONENT(TournamentActiveView)

namespace {

// Shows `count` copies of the original, makes those that are missing, and hides the others.
void ShowCopies(std::vector<Ref<SceneObject>>& copies, const SceneObject& original, SceneObject& parent, int32_t count)
{
    while (std::ssize(copies) < count)
        copies.emplace_back(SceneObject::Instantiate(original, &parent));
    for (size_t i = 0; i < copies.size(); ++i)
        copies[i]->SetActive(static_cast<int32_t>(i) < count);
}

} // namespace

void TournamentActiveView::OnStart()
{
    // `OnTournamentPlay` and `OnBackClicked` are events, which `TournamentView` handles.
    m_playButtonUIItem->OnClick.Add(this, [this] {
        if (m_playButton->IsInteractable()) OnTournamentPlay();
    });
    m_claimButtonUIItem->OnClick.Add(this, [this] {
        if (m_claimButton->IsInteractable()) OnCollectClicked();
    });
    m_backButton->OnClick.Add(this, [this] { OnBackClicked(); });
    m_infoButton->OnClick.Add(this, [this] {
        if (m_activeTier) TournamentPrizeRuleList::Open(*m_activeTournament, *m_activeTier);
    });
    // A touch of the shade claims the reward that is offered in front of it.
    m_blockerUIItem->OnClick.Add(this, &TournamentActiveView::OnCollectClicked);
    m_oneTimeRewardTooltip->OnCollectClicked.Add(this, &TournamentActiveView::OnCollectClicked);
}

// While this panel is shown, it handles the back key, which would otherwise close the game.
void TournamentActiveView::OnEnable()
{
    if (auto* page = GetComponentInParent<ViewController>()) page->OnBackPressed.Add(this, [this] { OnBackPressed(); });
}

void TournamentActiveView::OnDisable()
{
    if (auto* page = GetComponentInParent<ViewController>()) page->OnBackPressed.Remove(this);
}

void TournamentActiveView::SetupView(bool willAnimate, bool won)
{
    EndAnimations();
    m_oneTimeRewardTooltip->Hide(/*animate=*/false);
    m_activeTournament = TournamentHelper::GetActiveTournament();
    m_activeTier = TournamentHelper::GetActiveTournamentTier();
    CommerceMethods::OnCommerceDetailsRecieved().Remove(this, &TournamentActiveView::CommerceDetailsReadEvent);
    // The prizes are products. Once these are known, `CommerceDetailsReadEvent` sets the view up.
    if (!TournamentHelper::IsTournamentProductsFetched(m_activeTier.get())) {
        CommerceMethods::OnCommerceDetailsRecieved().Add(this, &TournamentActiveView::CommerceDetailsReadEvent);
        return;
    }
    // The player's data already include the last match. Before an animation, the view shows the run without it.
    const TWUserState& run = UserMethods::PlayerState();
    const bool willAnimateWin = willAnimate && won, willAnimateLoss = willAnimate && !won;
    const int32_t shownWins = run.TournamentWins - willAnimateWin;
    m_headerTitle->SetText(ToUpperCase(Text(m_activeTournament->headerKey)));
    CreateProgressIndicators(shownWins);
    CreateOneTimeIndicators();
    CreateLossesIndicators(run.TournamentLosses - willAnimateLoss);
    CreatePrizeStacks(willAnimateWin);
    m_updateTimer = 0; // the countdown is due at once
    if (IsOver())
        m_endsInText->SetText(Text("ui.tournaments.countdown.has_ended"));
    else
        SetupCountdowm();
    SetUpColorCodedAssets();
    ShowWins(shownWins);
    SetupButtons();
    if (!willAnimate) OfferClaim();
}

void TournamentActiveView::CommerceDetailsReadEvent() { SetupView(); }

void TournamentActiveView::ShowWins(int32_t wins)
{
    m_currentWinText->SetText(std::to_string(wins));
    m_winsWord->SetText(TournamentHelper::GetWordForWins(wins));
}

// Also puts everything in its final state: the player may have left the page during an animation.
void TournamentActiveView::EndAnimations()
{
    m_animation.Stop();
    while (m_nextPrizes->GetChildCount() > 0) // holds pieces that fly to the current prize
        m_nextPrizes->GetChild(0).Destroy();
    KillTweens(*m_progressBar);
    KillTweens(*m_currentRewardTip);
    KillTweens(m_currentWinText->GetObject());
    m_currentWinText->SetAlpha(1);
    m_currentWinText->GetTransform().SetLocalScale(NumberScale);
    m_shield->Stop();
    m_shield->GetTransform().SetLocalScale(1);
    m_claimBlocker->SetActive(false);
    SetClaimObjectsAboveBlocker(false);
    SetClaimButtonAboveBlocker(false);
}

// ---- the progress bar ----

float TournamentActiveView::WinWidth() const
{
    return m_progressBarBackground->GetDimensions().x / static_cast<float>(m_activeTournament->maxWins);
}

// Returns the middle of a win's part of the progress bar. Zero is the middle of the whole bar.
float TournamentActiveView::XOfWin(int32_t win) const
{
    return (static_cast<float>(win) - 0.5f) * WinWidth() - m_progressBarBackground->GetDimensions().x / 2;
}

void TournamentActiveView::CreateProgressIndicators(int32_t wins)
{
    const float width = WinWidth();
    const int32_t maxWins = m_activeTournament->maxWins;
    m_progressBar->SetDimensions({static_cast<float>(wins) * width, m_progressBar->GetDimensions().y});
    m_progressBar->GetObject().SetActive(wins > 0);

    ShowCopies(m_progressLines, *m_progressLine, m_progressFixedLayout->GetObject(), maxWins - 1);
    ShowCopies(m_flames, *m_winMark, m_winMarks->GetObject(), maxWins);
    for (FixedLayout* layout : {m_progressFixedLayout.Get(), m_winMarks.Get()}) {
        layout->SetCellPadding(width - layout->GetCellDimensions().x, 0);
        layout->SetNumberOfColumns(maxWins);
    }
    ShowFlamesAndLabel(wins);
    const Vector3 tip = m_currentRewardTip->GetLocalPosition();
    m_currentRewardTip->SetLocalPosition({XOfWin(wins + 1), tip.y, tip.z});
}

void TournamentActiveView::ShowFlamesAndLabel(int32_t wins)
{
    for (size_t i = 0; i < m_flames.size(); ++i) {
        const bool isLit = static_cast<int32_t>(i) < wins;
        m_flames[i]->GetChild(0).SetActive(isLit);
        m_flames[i]->GetChild(1).SetActive(!isLit);
    }
    // `m_currentRewardTip` points at the next win. The label stands at the other end of the progress bar.
    const float edge = m_progressBarBackground->GetDimensions().x / 2;
    const bool isInFirstHalf = wins * 2 < m_activeTournament->maxWins;
    const Vector3 position = m_currentProgressLabel->GetTransform().GetLocalPosition();
    m_currentProgressLabel->SetAnchor(isInFirstHalf ? Anchor::MiddleRight : Anchor::MiddleLeft);
    m_currentProgressLabel->GetTransform().SetLocalPosition({isInFirstHalf ? edge : -edge, position.y, position.z});
    // This text is the same in all languages.
    m_currentProgressLabel->SetText("win " + std::to_string(wins) + "/" + std::to_string(m_activeTournament->maxWins));
}

// Places a chest above each win that brings a one-time reward, which each player gets once a year.
void TournamentActiveView::CreateOneTimeIndicators()
{
    const auto rewards = TournamentHelper::GetOneTimeRewardsForTier(*m_activeTournament, *m_activeTier);
    for (const auto& [win, indicator] : m_oneTimeIndicators)
        indicator->GetObject().SetActive(false);
    if (!rewards) return;
    for (const auto& [win, rewardsOfWin] : *rewards) {
        if (!rewardsOfWin || rewardsOfWin->empty()) continue;
        Ref<TournamentProgressIndicator>& indicator = m_oneTimeIndicators[win];
        if (!indicator) {
            indicator = SceneObject::Instantiate(*m_oneTimeIndicator, m_oneTimeTransform.Get())
                            .GetComponent<TournamentProgressIndicator>();
            indicator->OnTournamentIndicatorClicked.Add(this, &TournamentActiveView::OnTournamentIndicatorClicked);
        }
        indicator->GetObject().SetActive(true);
        indicator->GetTransform().SetLocalPosition({XOfWin(win), 0, 0});
        indicator->SetupProgressIndicators(*m_activeTournament, *m_activeTier, win);
    }
}

void TournamentActiveView::CreateLossesIndicators(int32_t losses)
{
    ShowCopies(m_lossesSlots, *m_lossSlot, m_lossesFixedLayout->GetObject(), m_activeTournament->maxLosses);
    m_lossesFixedLayout->SetNumberOfColumns(m_activeTournament->maxLosses);
    // The first child of a slot marks it as lost.
    for (size_t i = 0; i < m_lossesSlots.size(); ++i)
        m_lossesSlots[i]->GetChild(0).SetActive(static_cast<int32_t>(i) < losses);
}

// ---- buttons, countdown and colours ----

bool TournamentActiveView::IsOver() const { return TournamentHelper::IsTournamentOver(m_activeTournament.get()); }

void TournamentActiveView::SetupButtons()
{
    const bool isOver = m_isShownAsOver = IsOver();
    m_claimButton->GetObject().SetActive(isOver);
    m_claimButton->SetInteractable(isOver);
    m_playButton->GetObject().SetActive(!isOver);
    m_playButton->SetInteractable(!isOver);
    m_chestOpen->SetActive(false);
    m_chestClosed->SetActive(true);
}

void TournamentActiveView::OnUpdate()
{
    if (!m_activeTournament) return;
    if (!IsOver()) return SetupCountdowm();
    const ViewController* top = NavigationManager::Instance()->CurrentView();
    if (!m_isShownAsOver && !(top && top->isPopup)) SetupView(); // time is up: offers the prize
}

// Updates the countdown when its text is due to change.
void TournamentActiveView::SetupCountdowm()
{
    constexpr float UntimedCheckInterval = 10;

    m_updateTimer -= Time::Delta();
    if (m_updateTimer > 0) return;
    m_countDown->SetActive(!m_activeTournament->endDate.IsEmpty());
    if (m_activeTournament->endDate.IsEmpty()) {
        m_updateTimer = UntimedCheckInterval;
        return;
    }
    const Countdown countdown = Countdown::Of(m_activeTournament->GetEndDate() - CommonHelper::GetCurrentServerTime());
    m_updateTimer = countdown.refreshIn;
    m_endsInText->SetText(Text("ui.tournaments.countdown.format", countdown.text));
}

void TournamentActiveView::SetUpColorCodedAssets()
{
    constexpr Color BlueArrow{0.28f, 0.44f, 0.78f, 1}, YellowArrow{1, 0.71f, 0.24f, 1}, GreenArrow{0, 0.71f, 0.64f, 1};

    const BackgroundColor color = m_activeTournament->backgroundColor;
    const bool isYellow = color == BackgroundColor::Yellow, isGreen = color == BackgroundColor::Green;
    SetTournamentColor(m_spritesToColorCode, color);
    for (const Ref<TextMesh>& text : m_textToColor)
        text->SetColor(isYellow ? m_yellow : isGreen ? m_green : m_blue);
    m_arrow->SetColor(isYellow ? YellowArrow : isGreen ? GreenArrow : BlueArrow);
}

void TournamentActiveView::ClearView()
{
    EndAnimations();
    for (const auto& [win, indicator] : m_oneTimeIndicators)
        if (indicator) indicator->GetObject().Destroy();
    m_oneTimeIndicators.clear();
    m_oneTimeStacks.Clear();
    m_deltaStack.Clear();
    m_currentStacks.Clear();
    m_activeTournament = nullptr;
    m_activeTier = nullptr;
}
