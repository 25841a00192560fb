#include "collection/packs/BoosterPackOpen.h"

#include "collection/packs/BoosterInfoBox.h"
#include "collection/packs/BoosterPack.h"
#include "collection/packs/PackCards.h"
#include "collection/packs/RevealCardEffect.h"
#include "collection/packs/UnfinishedPack.h"
#include "effects/screen/FullScreenBlur2.h"
#include "menus/MenuScroller.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/WhileAlive.h"
#include "platform/touch/ClickableItem.h"
#include "services/player/UserMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/NavigationManager.h"

#include <utility>

REGISTER_COMPONENT(BoosterPackOpen)

void BoosterPackOpen::OnStart()
{
    Singleton::OnStart();
    m_viewController->OnWillShow.Add(this, &BoosterPackOpen::OnWillShow);
    m_viewController->OnShown.Add(this, &BoosterPackOpen::OnShown);
    m_viewController->OnWillHide.Add(this, &BoosterPackOpen::OnWillHide);
    m_viewController->OnBackPressed.Add(this, &BoosterPackOpen::OnBack);
    m_blocker->OnClick.Add(this, &BoosterPackOpen::BackgroundClicked);
    m_buyButtonUiItem->OnClick.Add(this, &BoosterPackOpen::OnBuyClicked);
    m_keepButtonUiItem->OnClick.Add(this, &BoosterPackOpen::OnKeepClicked);
    m_respinnButtonUiItem->OnClick.Add(this, &BoosterPackOpen::OnRespinnClicked);
    m_cards->OnCardClicked.Add(this, &BoosterPackOpen::OnCardClicked);
    m_cards->OnPickedOpen.Add(this, &BoosterPackOpen::ShowPicked);
    m_keepText->OnRefresh.Add(this, [this](TextMesh&) { FitToKeepText(); });
    SetupGemRefill();
    UserMethods::OnLogin().Add(this, [this](TarnwickUser&) { FinishEarlierPack(); });
    if (UserMethods::LoggedIn()) FinishEarlierPack();
}

void BoosterPackOpen::SetupView(StoreCellType cellType, Product product, Definition /*booster*/,
                                SceneObject& objectToAnimate, bool activatePackOnClose)
{
    if (m_stage != Stage::Offered) return; // the view continues with an unfinished pack instead
    m_cellType = cellType;
    m_product = std::move(product);
    m_isDismissable = m_mayLeave = false;
    m_cards->Clear();
    m_flight.PutBack();
    m_objectToAnimate = objectToAnimate;
    m_activatePackOnClose = activatePackOnClose;
    BoosterPack* pack = GetPack();
    if (!pack) return;
    pack->OnCardSpawn.Remove(this);
    pack->OnCardSpawn.Add(this, [this](BoosterPack& opened) { SpawnCardsFromPack(&opened); });
    pack->OnAnimationComplete.Remove(this);
    pack->OnAnimationComplete.Add(this, [this](BoosterPack&) {
        OnPackAnimationDone();
        OnPackAnimationDone.Clear(); // handlers subscribe for one pack only
    });
}

// ---- showing and closing ----

void BoosterPackOpen::OnWillShow()
{
    if (m_cards->GetCount() > 0) return; // the pack has been opened before
    m_respinnNode->SetActive(false);     // the bar with the buttons for a picked card
    m_infoBox->GetObject().SetActive(false);
    m_buyGems->SetActive(false);
    m_buyInfo->SetActive(false);
    m_waitingHint->SetActive(false);
    if (m_stage == Stage::Deciding || m_stage == Stage::Keeping) return; // only the picked card is left to show
    const Tween flight = FlyPackIn();
    // A free pack opens without a tap on the buy button.
    if (m_stage == Stage::Offered && IsFree()) flight.OnComplete(this, &BoosterPackOpen::PurchasePack);
}

void BoosterPackOpen::OnShown()
{
    m_isDismissable = true;
    if (m_backgroundBlur) { // a blurred picture replaces what the main camera shows
        m_backgroundBlur->GetObject().SetActive(true);
        m_backgroundBlur->CaptureAndBlurBackground(/*fadeInFromBlack=*/false);
        m_mainCamera = Camera::Main()->GetObject();
        m_mainCamera->SetActive(false);
    }
    Resume();
}

// Only in `Offered` may a tap on a shade close this view. Later, the shade of another popup may lie beneath the cards,
// and a tap between two cards would hit it.
void BoosterPackOpen::Enter(Stage stage)
{
    m_stage = stage;
    m_mayLeave = false;
    m_timeout.Stop();
    m_waitingHint->SetActive(false);
    m_viewController->m_shadeDismissal = stage == Stage::Offered;
}

// Continues at the current stage. Needed whenever the view is shown again, since hiding it ends its sequences.
void BoosterPackOpen::Resume()
{
    const bool hasNoCards = m_cards->GetCount() == 0;
    switch (m_stage) {
    case Stage::Offered:
        if (!IsFree()) ShowOffer();
        return;
    case Stage::Paying:
        if (hasNoCards && !IsFree()) ShowOffer();
        return AllowLeavingAfterTimeout();
    case Stage::Paid:
        if (hasNoCards) return AnimatePackOpen();
        if (m_cards->GetPicked()) return (void)StartSequence(DealAgain()); // another pick was paid for
        Enter(Stage::Dealt); // hiding the view has interrupted `DealAgain`
        [[fallthrough]];
    case Stage::Dealt:
        m_respinnNode->SetActive(false);
        return m_cards->Spread();
    case Stage::Picked:
        return ShowPicked();
    case Stage::Deciding:
    case Stage::Keeping:
        if (hasNoCards)
            m_cards->ShowAlone(m_revealedBooster);
        else if (!m_respinnNode->IsActiveSelf())
            ShowPicked();
        SetKeepBarInteractable(m_stage == Stage::Deciding); // the answer may have come while the view was hidden
        if (m_stage == Stage::Keeping) AllowLeavingAfterTimeout();
        return;
    case Stage::Kept:
        return Hide();
    }
}

// Does nothing while another view covers this one: `OnShown` resumes later.
void BoosterPackOpen::ResumeOrReopen()
{
    if (!IsShown())
        ReopenWhenIdle();
    else if (GetObject().IsActive())
        Resume();
}

// Shows this view again once no other view is open. Otherwise, this view would get the taps that are meant for the
// other one.
void BoosterPackOpen::ReopenWhenIdle()
{
    constexpr float CheckInterval = 2; // seconds; also gives the menus time to appear after the game's start

    NavigationManager& navigation = *NavigationManager::Instance();
    const auto reopen = [this, &navigation] {
        if (m_stage != Stage::Paid || IsShown()) return;
        if (!UnfinishedPack().GetProduct()) return Reset(); // the purchase has been refused meanwhile
        const bool isBusy = navigation.StackSize() > 1 || navigation.IsRunningViewAction() ||
                            !MenuScroller::Instance()->IsInteractionEnabled() || Purchases::IsPending(m_product->name);
        if (isBusy) return ReopenWhenIdle();
        navigation.Push(*m_viewController);
    };
    // Not this component's own `CallLater`, which doesn't run while the view is hidden.
    navigation.CallLater(CheckInterval, WhileAlive(this, reopen));
}

void BoosterPackOpen::OnBack()
{
    if (m_refillGemsVisible)
        GemsClosed();
    else
        BackgroundClicked();
}

void BoosterPackOpen::BackgroundClicked()
{
    if (m_stage == Stage::Offered || m_mayLeave) Hide();
}

void BoosterPackOpen::Hide()
{
    if (!m_isDismissable) return;
    NavigationManager::Instance()->PopWhenIdle(*m_viewController);
}

bool BoosterPackOpen::IsShown() const
{
    return NavigationManager::Instance()->HasViewControllerInStack(*m_viewController);
}

void BoosterPackOpen::OnWillHide()
{
    FlyPackBack();
    SceneObjectExtensions::CustomActivate(*m_buyInfo, false);
    SceneObjectExtensions::CustomActivate(*m_waitingHint, false);
    ShowMainCamera();
    if (m_backgroundBlur) m_backgroundBlur->FadeOut();
    m_refillGemsVisible = false;
    // This view shows the top bar only while it offers gems.
    if (m_viewController->m_showTopBar) EndGemRefill();
    if (!IsShown()) OnClosed(); // otherwise another view only covers this one
}

// If a card is picked, keeps it. Otherwise a pack that is paid for stays at its stage, to continue later.
void BoosterPackOpen::OnClosed()
{
    const bool wasEmpty = m_stage == Stage::Dealt && m_cards->GetCount() == 0;
    if (wasEmpty) UnfinishedPack().Delete(); // the player can't pick a card, so the backend will refund the pack
    if (wasEmpty || m_stage == Stage::Offered || m_stage == Stage::Kept) return Reset();
    if (m_stage == Stage::Picked) m_respinnNode->SetActive(false); // the bar with the buttons
    if (m_stage == Stage::Picked || m_stage == Stage::Deciding) Keep();
}

void BoosterPackOpen::Reset()
{
    m_cards->Clear();
    Enter(Stage::Offered);
}

void BoosterPackOpen::ShowMainCamera()
{
    if (m_mainCamera) std::exchange(m_mainCamera, nullptr)->SetActive(true);
}
