#include "collection/packs/BoosterPackOpen.h"

#include "collection/packs/BoosterInfoBox.h"
#include "collection/packs/BoosterPack.h"
#include "collection/packs/PackCards.h"
#include "collection/packs/RevealCardEffect.h"
#include "effects/screen/FullScreenBlur2.h"
#include "menus/OutOfCurrencyPopup.h"
#include "menus/ProductLook.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/WhileAlive.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/commerce/CommerceCurrencyTypes.h"
#include "services/player/UserMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <utility>

REGISTER_COMPONENT(BoosterPackOpen)

using SceneObjectExtensions::CustomActivate;

namespace {

constexpr float UntilItMayBeLeft = 8; // seconds without an answer

} // namespace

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
    m_cards->OnPickedOpen.Add(this, [this] { StartSequence(ShowPicked()); });
    m_keepText->OnRefresh.Add(this, [this](TextMesh&) { FitToKeepText(); });
    SetupGemRefill();
    UserMethods::OnLogin().Add(this, [this](TarnwickUser&) { FinishEarlierPack(); });
    if (UserMethods::LoggedIn()) FinishEarlierPack();
}

void BoosterPackOpen::SetupView(StoreCellType cellType, Product product, Definition, SceneObject& objectToAnimate,
                                bool activatePackOnClose)
{
    if (m_waitingForPurchase || m_isInterrupted) return; // first comes what is paid
    m_cellType = cellType;
    m_product = std::move(product);
    m_revealStarted = m_isDismissable = m_mayLeave = false;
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
        OnPackAnimationDone.Clear();
    });
}

// ---- showing and closing ----

void BoosterPackOpen::OnWillShow()
{
    if (m_isInterrupted) {
        if (m_cards->GetCount() == 0) FlyPackIn();
        return;
    }
    m_tooltipActive = m_userCanRevealCard = m_revealStarted = m_mayLeave = false;
    m_respinnNode->SetActive(false);
    m_infoBox->GetObject().SetActive(false);
    m_buyGems->SetActive(false);
    m_buyInfo->SetActive(false);
    m_waitingHint->SetActive(false);
    const bool isFree = PriceOf(*m_product).amount <= 0;
    const Tween flight = FlyPackIn();
    if (isFree) flight.OnComplete(this, &BoosterPackOpen::PurchasePack);
}

void BoosterPackOpen::ShowOffer()
{
    m_buyButton->SetInteractable(true);
    SetupPriceTag(*m_product, *m_price, *m_currencyIcon);
    m_disableButtonText->SetText(Text("ui.reveal_waiting_for_purchase"));
    m_titleBuyInfo->SetText(ToUpperCase(Text("ui.shop.packs.random_booster_2.title")));
    m_descriptionBuyInfo->SetText(Text("ui.shop.packs.random_booster_2.description"));
    CustomActivate(*m_buyInfo, true);
}

void BoosterPackOpen::OnShown()
{
    m_isDismissable = true;
    if (m_backgroundBlur) {
        m_backgroundBlur->GetObject().SetActive(true);
        m_backgroundBlur->CaptureAndBlurBackground(false);
        m_mainCamera = Camera::Main()->GetObject();
        m_mainCamera->SetActive(false);
    }
    const bool returns = std::exchange(m_isInterrupted, false);
    if (m_comesBackFor)
        std::exchange(m_comesBackFor, nullptr)();
    else if (returns)
        Resume();
    else if (!m_revealStarted && PriceOf(*m_product).amount > 0)
        ShowOffer();
}

// Whatever ran has ended with the view: it begins anew, or is over.
void BoosterPackOpen::Resume()
{
    if (m_waitingForPurchase || m_tooltipActive) return;
    if (m_cards->GetCount() == 0) return AnimatePackOpen();
    if (m_cards->GetPicked()) {
        StartSequence(ShowPicked());
    } else {
        m_cards->Spread();
        m_userCanRevealCard = true;
    }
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
    if (!m_revealStarted || m_mayLeave) Hide();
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
    m_isInterrupted = m_waitingForPurchase || (m_revealStarted && IsShown());
    if (!m_isInterrupted) {
        m_cards->Clear();
        ForgetUnfinishedPack();
    }
    ShowMainCamera();
    if (m_backgroundBlur) m_backgroundBlur->FadeOut();
    if (std::exchange(m_refillGemsVisible, false)) EndGemRefill();
}

void BoosterPackOpen::ShowMainCamera()
{
    if (m_mainCamera) std::exchange(m_mainCamera, nullptr)->SetActive(true);
}

// ---- buying ----

CommercePrice BoosterPackOpen::PriceOf(const CommerceProduct& product)
{
    constexpr CommercePrice Nothing{.currency = static_cast<int32_t>(CommerceCurrencyTypes::Coin)};
    return product.prices.empty() ? Nothing : product.prices.front();
}

void BoosterPackOpen::SetupPriceTag(const CommerceProduct& product, TextMesh& text, Sprite& icon)
{
    const CommercePrice price = PriceOf(product);
    text.SetText(std::to_string(price.amount));
    icon.SetSprite(ProductLook::CurrencyIcon(price.currency));
}

void BoosterPackOpen::OnBuyClicked()
{
    if (!m_buyButton->IsInteractable()) return;
    if (!Purchases::CanAfford(PriceOf(*m_product), 1)) return Explain(Purchases::Answer::TooLittleMoney, *m_product);
    m_buyButton->SetInteractable(false);
    PurchasePack();
}

void BoosterPackOpen::PurchasePack()
{
    m_revealStarted = true;
    NoteUnfinishedPack(nullptr);
    Buy(
        m_product, [this] { ComeBackFor([this] { AnimatePackOpen(); }); },
        [this](Purchases::Answer answer) {
            m_revealStarted = m_isInterrupted = false;
            ForgetUnfinishedPack();
            m_buyButton->SetInteractable(true);
            Explain(answer, *m_product);
        });
    OnPackOrdered();
}

void BoosterPackOpen::Buy(const Product& product, std::function<void()> bought,
                          std::function<void(Purchases::Answer)> refused)
{
    m_waitingForPurchase = true;
    m_mayLeave = false;
    m_patience = CallLater(UntilItMayBeLeft, [this] {
        m_mayLeave = true;
        CustomActivate(*m_waitingHint, true);
    });
    const auto hear = [this, bought = std::move(bought), refused = std::move(refused)](Purchases::Answer answer) {
        m_patience.Stop();
        m_waitingHint->SetActive(false);
        m_waitingForPurchase = m_mayLeave = false;
        if (answer == Purchases::Answer::Bought)
            bought();
        else
            refused(answer);
    };
    Purchases::Buy(*product, PriceOf(*product), 1, WhileAlive(this, hear));
}

// The player may have left while there was no answer.
void BoosterPackOpen::ComeBackFor(std::function<void()> next)
{
    if (IsShown()) return next();
    m_comesBackFor = std::move(next);
    NavigationManager::Instance()->WhenIdle([this] { NavigationManager::Instance()->Push(*m_viewController); });
}

void BoosterPackOpen::Explain(Purchases::Answer refusal, const CommerceProduct& product)
{
    OutOfCurrencyPopup::Instance()->Explain(refusal, PriceOf(product).currency);
}
