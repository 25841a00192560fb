#include "collection/packs/BoosterPack.h"
#include "collection/packs/BoosterPackOpen.h"
#include "collection/packs/UnfinishedPack.h"
#include "menus/OutOfCurrencyPopup.h"
#include "menus/ProductLook.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "platform/text/Text.h"
#include "services/commerce/CommerceCurrencyTypes.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/ViewController.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

using SceneObjectExtensions::CustomActivate;

void BoosterPackOpen::ShowOffer()
{
    m_buyButton->SetInteractable(m_stage == Stage::Offered);
    SetupPriceTag(*m_product, *m_price, *m_currencyIcon);
    m_disableButtonText->SetText(Text("ui.reveal_waiting_for_purchase"));
    // Despite their keys, these texts are about any pack.
    m_titleBuyInfo->SetText(ToUpperCase(Text("ui.shop.packs.random_booster_2.title")));
    m_descriptionBuyInfo->SetText(Text("ui.shop.packs.random_booster_2.description"));
    CustomActivate(*m_buyInfo, true);
}

CommercePrice BoosterPackOpen::PriceOf(const CommerceProduct& product)
{
    constexpr CommercePrice Free{.currency = static_cast<int32_t>(CommerceCurrencyTypes::Coin)};
    return product.prices.empty() ? Free : product.prices.front();
}

void BoosterPackOpen::SetupPriceTag(const CommerceProduct& product, TextMesh& text, Sprite& icon)
{
    const CommercePrice price = PriceOf(product);
    text.SetText(std::to_string(price.amount));
    icon.SetSprite(ProductLook::CurrencyIcon(price.currency));
}

void BoosterPackOpen::OnBuyClicked()
{
    if (!m_buyButton->IsInteractable() || m_viewController->IsDoubleClickPending()) return;
    if (!Purchases::CanAfford(PriceOf(*m_product), /*count=*/1))
        return Explain(Purchases::Answer::TooLittleMoney, *m_product);
    m_buyButton->SetInteractable(false);
    PurchasePack();
}

void BoosterPackOpen::PurchasePack()
{
    // If the backend refuses the purchase, the memo makes the game forget the unfinished pack.
    OstrelConnector::Memo memo = UnfinishedPack().Save(*m_product, /*picked=*/nullptr);
    Enter(Stage::Paying);
    AllowLeavingAfterTimeout();
    Purchases::Buy(*m_product, PriceOf(*m_product), /*count=*/1,
                   WhileAlive(this, [this](auto answer) { OnPackAnswered(answer); }), std::move(memo));
    OnPackOrdered(); // an event
}

void BoosterPackOpen::OnPackAnswered(Purchases::Answer answer)
{
    const bool isBought = answer == Purchases::Answer::Bought;
    Enter(isBought ? Stage::Paid : Stage::Offered);
    if (isBought) return ResumeOrReopen();
    m_buyButton->SetInteractable(true);
    Explain(answer, *m_product);
}

void BoosterPackOpen::AllowLeavingAfterTimeout()
{
    constexpr float AnswerTimeout = 8; // seconds

    m_timeout.Stop(); // runs already if the view was opened again during the purchase
    m_timeout = CallLater(AnswerTimeout, [this] {
        m_mayLeave = true;
        CustomActivate(*m_waitingHint, true);
    });
}

void BoosterPackOpen::Explain(Purchases::Answer refusal, const CommerceProduct& product)
{
    OutOfCurrencyPopup::Instance()->Explain(refusal, PriceOf(product).currency);
}

// Finishes a pack that was interrupted by a match or because the game was closed: keeps its card if one was picked,
// otherwise reopens the view.
void BoosterPackOpen::FinishEarlierPack()
{
    if (IsShown()) return;
    if (m_stage == Stage::Deciding) return Keep(); // an earlier try to keep the card has failed
    const UnfinishedPack unfinished;
    const Product product = unfinished.GetProduct();
    if (!product || m_stage != Stage::Offered) return; // there is no such pack, or this view is busy with it already
    SetupView(StoreCellType::BoosterPack, product, /*booster=*/nullptr, *m_ownPack, /*activatePackOnClose=*/false);
    GetPack()->Setup(IsFree() ? BoosterPack::PackType::Common : BoosterPack::PackType::Premium);
    m_revealedBooster = unfinished.GetPicked();
    if (m_revealedBooster) return Keep();
    Enter(Stage::Paid);
    ReopenWhenIdle();
}
