#include "shop/ProductInfoPopup.h"

#include "menus/EnergyBar.h"
#include "menus/OutOfCurrencyPopup.h"
#include "menus/ProductLook.h"
#include "menus/TopBar.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "platform/sound/Audio.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/commerce/CommerceHelper.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "services/commerce/EnergyMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

REGISTER_COMPONENT(ProductInfoPopup)

namespace {

constexpr Vector3 ImageScale(1.5f, 1.5f, 1);
constexpr int FlyingIcons = 10; // coins or gems that fly after a purchase

} // namespace

void ProductInfoPopup::OnStart() { m_uiItem->OnClick.Add(this, &ProductInfoPopup::OnClickCell); }

void ProductInfoPopup::OnEnable()
{
    if (m_animateIconOnShow) StartSequence(AnimateIconPurchase());
}

// ---- showing a product ----

void ProductInfoPopup::SetupView(Product product, StoreCellType cellType)
{
    m_product = std::move(product);
    m_type = cellType;
    m_animateIconOnShow = false;
    SetBuyable(!IsPending());
    m_buyButton->GetObject().SetActive(true);
    m_disableButtonText->SetText(Text("ui.reveal_waiting_for_purchase"));
    SetTextsVisible(true);
    SetupPriceTag();
    KillTweens(m_image->GetTransform());
    m_image->GetTransform().SetLocalPosition({0, 0, 0});
    m_image->GetTransform().SetLocalScale(ImageScale);

    const CommerceConfig& config = CommerceMethods::CommerceConfig();
    if (cellType == StoreCellType::EnergyPack && IsRefillAll()) {
        ShowProduct("icon_FullEnergyStore", Text("ui.shop_refill_energy.title"), Text("ui.out_of_energy.refill_all"));
    } else if (cellType == StoreCellType::EnergyPack) {
        const auto energy = CommerceHelper::GetEnergyConfig(m_product->config);
        ShowProduct(m_product->name == config.UnlimitedEnergyBig ? "icon_48hUnlimited" : "icon_8hUnlimited",
                    Text("ui.shop_info_unlimited_energy.title"),
                    Text("ui.shop_info_unlimited_energy.text", std::to_string(energy ? energy->time : 0)));
    } else if (m_product->HasAmount()) {
        const std::string currency = CommonHelper::GetCurrencyString(m_product->walletAmount->GetCurrencyId());
        ShowProduct(/*sprite=*/m_product->name,
                    Text("ui.shop_view.buy_product_for", std::to_string(m_product->Amount()) + " " + currency), "");
    }
}

// Whether the product is being bought already. A pending purchase of unlimited energy counts for every product with
// energy: the shop sells none while energy is unlimited.
bool ProductInfoPopup::IsPending() const
{
    const CommerceConfig& config = CommerceMethods::CommerceConfig();
    return Purchases::IsPendingInAnyRun(m_product->name) ||
           (m_type == StoreCellType::EnergyPack && (Purchases::IsPendingInAnyRun(config.UnlimitedEnergySmall) ||
                                                    Purchases::IsPendingInAnyRun(config.UnlimitedEnergyBig)));
}

bool ProductInfoPopup::IsRefillAll() const
{
    return m_product->name == CommerceMethods::CommerceConfig().RefillAllMissingEnergy;
}

void ProductInfoPopup::SetupPriceTag()
{
    if (m_product->prices.empty()) return SetBuyable(false);
    const CommercePrice& price = m_product->prices.front();
    m_price->SetText(std::to_string(IsRefillAll() ? EnergyConfigMethods::PriceForRefillAll() : price.amount));
    const std::string_view icon = ProductLook::CurrencyIcon(price.currency);
    if (!icon.empty()) m_currencyIcon->SetSprite(icon);
}

// While the button is disabled, it shows `m_disableButtonText` in place of the price.
void ProductInfoPopup::SetBuyable(bool buyable)
{
    m_buyButton->SetInteractable(buyable);
    m_price->GetObject().SetActive(buyable);
    m_currencyIcon->GetObject().SetActive(buyable);
}

void ProductInfoPopup::ShowProduct(std::string_view sprite, std::string_view title, std::string_view description)
{
    m_image->SetSprite(sprite);
    m_title->SetText(ToUpperCase(title));
    m_description->SetText(description);
}

void ProductInfoPopup::SetTextsVisible(bool visible)
{
    for (TextMesh* text : {m_title.Get(), m_description.Get()}) {
        KillTweens(*text);
        text->SetColor(text->GetColor().WithAlpha(1));
        text->GetObject().SetActive(visible);
    }
}

// For energy that the player owns already: hides the button and the texts.
void ProductInfoPopup::ShowUnlimitedEnergyDirectly()
{
    m_buyButton->GetObject().SetActive(false);
    SetTextsVisible(false);
    m_animateIconOnShow = true;
}

// ---- buying ----

// Whether the energy that the popup sells would be wasted: the bar may have filled up while the popup was open, and
// unlimited energy doesn't get longer.
bool ProductInfoPopup::HasEnoughEnergy() const
{
    if (m_type != StoreCellType::EnergyPack) return false;
    return IsRefillAll() ? !EnergyMethods::CanRefill() : UserMethods::PlayerState().HasUserUnlimitedEnergy();
}

void ProductInfoPopup::OnClickCell()
{
    if (!m_buyButton->IsInteractable() || m_viewController->IsDoubleClickPending()) return;
    if (HasEnoughEnergy()) return Close();
    const CommercePrice& price = m_product->prices.front();
    if (!(IsRefillAll() ? Purchases::CanAffordRefillAll() : Purchases::CanAfford(price, /*count=*/1)))
        return OutOfCurrencyPopup::Instance()->Explain(Purchases::Answer::TooLittleMoney, price.currency);
    SetBuyable(false);
    const auto onAnswer = WhileAlive(this, [this, product = m_product](auto answer) { OnAnswer(product, answer); });
    if (!IsRefillAll()) return Purchases::Buy(*m_product, price, /*count=*/1, onAnswer);
    Purchases::BuyRefillAll(onAnswer);
    AnimateEnergy(); // the player has the energy already, before the answer
}

// By now the popup may be closed, or sell something else. After a purchase the popup closes. Its button stays disabled
// until then, or a second tap would buy again.
void ProductInfoPopup::OnAnswer(const Product& product, Purchases::Answer answer)
{
    const bool isShown = NavigationManager::Instance()->HasViewControllerInStack(*m_viewController);
    if (answer != Purchases::Answer::Bought) {
        if (isShown) SetBuyable(!IsPending());
        return OutOfCurrencyPopup::Instance()->Explain(answer, product->prices.front().currency);
    }
    AnimateTopBarCurrencies(*product);
    if (!isShown) return;
    const bool isSame = m_product->name == product->name;
    const bool isEnergy = m_type == StoreCellType::EnergyPack;
    // The popup shows another energy product by now, which isn't for sale while energy is unlimited.
    if (!isSame && isEnergy && CommerceMethods::IsUnlimitedEnergyProduct(*product)) return Close();
    if (!isSame || IsRefillAll()) return; // the energy of a refill has been flying since the click
    if (isEnergy)
        StartSequence(AnimateIconPurchase()); // closes the popup at its end
    else
        Close();
}

void ProductInfoPopup::Close() { NavigationManager::Instance()->PopWhenIdle(*m_viewController); }

// ---- flying into the top bar ----

// Does nothing for products that bring neither coins nor gems.
void ProductInfoPopup::AnimateTopBarCurrencies(const CommerceProduct& product) const
{
    if (!product.HasAmount()) return;
    const auto currency = static_cast<CommerceCurrencyTypes>(product.walletAmount->currency);
    TopBar::Instance()->AnimateCurrencyToTopBar(m_image->GetTransform().GetPosition(), currency, FlyingIcons);
}

void ProductInfoPopup::AnimateEnergy()
{
    constexpr int Bolts = 20;
    constexpr float FlightTime = 2; // seconds for a flight as long as the screen is high

    StartSequence(AnimateIconPurchase());
    EnergyBar& bar = TopBar::Instance()->GetEnergyBar();
    bar.Setup();
    bar.UpdateCurrentEnergy();
    bar.AnimateEnergyParticles(m_image->GetTransform().GetPosition(), bar.GetBoltTransform().GetPosition(), Bolts,
                               FlightTime);
}

// Lets the product's picture fly to the energy bar, then closes the popup.
Sequence ProductInfoPopup::AnimateIconPurchase()
{
    Transform& image = m_image->GetTransform();
    Audio::Post("BUY_ENERGY");
    m_buyButton->GetObject().SetActive(false);
    AlphaTo(*m_title, 0, 0.25f);
    AlphaTo(*m_description, 0, 0.25f);
    ScaleTo(image, 1.2f, 0.15f).OnComplete([&image] { ScaleTo(image, 1.75f, 0.75f, Ease::OutElastic); });
    co_await Seconds(0.25);
    SetTextsVisible(false);
    m_particleBurst->Play();
    co_await Seconds(1);
    const Vector3 bar = TopBar::Instance()->GetPositionOfEnergyBar();
    MoveTo(image, {bar.x, bar.y, image.GetPosition().z}, 0.4f, Ease::InCubic);
    ScaleTo(image, 0, 0.4f, Ease::InCubic);
    co_await Seconds(0.5);
    Close();
}
