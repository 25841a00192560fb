#include "menus/OutOfEnergyPopup.h"

#include "menus/EnergyBar.h"
#include "menus/OutOfCurrencyPopup.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "services/ads/AdManager.h"
#include "services/commerce/CommerceCurrencyTypes.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "services/commerce/EnergyMethods.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(OutOfEnergyPopup)

namespace {

// Missing energy is sold in units of a product. The product's text says what a unit is worth: "5,20" means 5 energy,
// or, if the unit is paid with gems, 20 coins that the player lacks. These are the indices of the two numbers.
constexpr int EnergyOfUnit = 0, CoinsReplacedByGemUnit = 1;

// Returns the number at `index` in the product's text, which separates numbers by commas. Returns 1 if the number is
// missing or isn't above 0.
float CurrencyConversion(const CommerceProduct& product, int index)
{
    std::string_view text = product.config ? std::string_view(*product.config) : std::string_view();
    for (; index > 0; --index) {
        const size_t comma = text.find(',');
        text = comma == std::string_view::npos ? std::string_view() : text.substr(comma + 1);
    }
    const auto number = ReadJson<float>(std::string(text.substr(0, text.find(','))));
    return number && *number > 0 ? *number : 1;
}

int32_t UnitsFor(int64_t amount, float amountPerUnit)
{
    return std::max(0, static_cast<int32_t>(std::ceil(static_cast<float>(amount) / amountPerUnit)));
}

int32_t CurrencyOfRefillAll()
{
    const auto product = CommerceMethods::GetProductWithName(CommerceMethods::CommerceConfig().RefillAllMissingEnergy);
    return product && !product->prices.empty() ? product->prices.front().currency
                                               : static_cast<int32_t>(CommerceCurrencyTypes::Coin);
}

} // namespace

OutOfEnergyPopup::MissingEnergy::MissingEnergy()
    : product(CommerceMethods::GetProductWithName(CommerceMethods::CommerceConfig().RefillMissingEnergy)),
      energy(EnergyMethods::AdditionalEnergyNeededForSelection()) // for the chosen hand
{
    // The product needs two prices: the first in coins, the second in gems.
    if (product && (product->prices.size() < 2 || product->prices.front().amount <= 0)) product = nullptr;
    if (!product) return;
    price = product->prices[0];
    gemPrice = product->prices[1];
    count = UnitsFor(energy, CurrencyConversion(*product, EnergyOfUnit));
    affordableCount = static_cast<int32_t>(std::min<int64_t>(count, CommerceMethods::AvailableCoins() / price.amount));
    gemCount = UnitsFor(MissingCoins(), CurrencyConversion(*product, CoinsReplacedByGemUnit));
}

void OutOfEnergyPopup::OnStart()
{
    Singleton::OnStart();
    m_outOfEnergy->OnWillShow.Add(this, &OutOfEnergyPopup::OnWillShow);
    m_outOfEnergy->OnWillHide.Add(this, &OutOfEnergyPopup::OnWillHide);
    m_refillMissingCell->GetItem().OnClick.Add(this, &OutOfEnergyPopup::OnRefillMissingEnergy);
    m_refillRewardedAd->GetItem().OnClick.Add(this, &OutOfEnergyPopup::OnRefillRewardedAd);
    m_refillAllCell->GetItem().OnClick.Add(this, &OutOfEnergyPopup::OnRefillAllMissingEnergy);
    m_refillGemsCell->GetItem().OnClick.Add(this, &OutOfEnergyPopup::OnRefillWithGems);
}

// ---- offers ----

void OutOfEnergyPopup::OnWillShow()
{
    // Where the energy bar moves to. The position is in the world, as the popup itself is still moving.
    constexpr Vector2 AbovePopup(0, 300);

    m_buttonClicked = false; // no offer is being carried out
    m_titleText->SetText(Text("ui.out_of_energy.title"));
    m_refillGemsCell->GetObject().SetActive(false);
    m_refillAllCell->GetObject().SetActive(true);
    m_refillAllCell->GetTransform().SetLocalScale(1);
    m_refillAllCell->ShowPrice(EnergyConfigMethods::PriceForRefillAll(), CurrencyOfRefillAll());
    m_energyBar->FadeToPopup({AbovePopup, GetTransform().GetPosition().z - 1});

    const AdManager* ads = AdManager::Instance();
    const bool hasVideo = ads && ads->CanShowRewardedVideo();
    m_refillMissingCell->GetObject().SetActive(!hasVideo);
    m_refillRewardedAd->GetObject().SetActive(hasVideo);
    m_bestValue->SetActive(!hasVideo); // a label on the offer of a full bar
    if (hasVideo) {
        ShowVideoCell();
    } else {
        const MissingEnergy missing;
        m_refillMissingCell->ShowPrice(missing.PriceInCoins(), missing.price.currency);
        m_refillMissingCell->ShowAmount(missing.energy);
        m_refillMissingCell->PlaceAmountBelow(Text("ui.out_of_energy.buy_missing"));
    }
    AnalyticsManager::TrackOutOfEnergy();
}

void OutOfEnergyPopup::ShowVideoCell()
{
    m_refillRewardedAd->ShowAmount(EnergyMethods::AdditionalEnergyNeededForSelection());
    AdManager& ads = *AdManager::Instance();
    ads.OnRewardedVideoSuccess = [this](const std::string&) { OnRewardVideoSuccess(); };
    ads.OnRewardedVideoFail = [this](const std::string&) { m_buttonClicked = false; };
    // If the player has earned the energy, the popup is closing, and must go on ignoring clicks.
    ads.OnRewardedClosed = [this] { m_buttonClicked = m_closing.IsRunning(); };
}

void OutOfEnergyPopup::OnWillHide()
{
    if (AdManager* ads = AdManager::Instance()) {
        ads->OnRewardedVideoSuccess = nullptr;
        ads->OnRewardedVideoFail = nullptr;
        ads->OnRewardedClosed = nullptr;
    }
    UnDimGraphics();
    m_energyBar->FadeToDefault();
}

// Offers gems in place of the coins that the player lacks.
void OutOfEnergyPopup::SetupForMissingCoins(const MissingEnergy& missing)
{
    m_refillGemsCell->ShowAmount(missing.MissingCoins());
    m_refillGemsCell->ShowPrice(missing.gemCount * missing.gemPrice.amount, missing.gemPrice.currency);
    PresentGemCell(*m_refillMissingCell, *m_refillAllCell);
}

// Shows the offer for gems, which sells the coins that the player lacks for the offer in `keptCell`. It grows out of
// that cell, and takes the place of `hiddenCell`.
void OutOfEnergyPopup::PresentGemCell(OutOfEnergyCell& keptCell, OutOfEnergyCell& hiddenCell)
{
    keptCell.DimGraphics();
    currentDimmedCell = keptCell;
    Transform& gems = m_refillGemsCell->GetTransform();
    m_refillGemsCell->GetObject().SetActive(true);
    gems.SetLocalScale(0);
    gems.SetPosition(keptCell.GetButtonPosition());
    MoveTo(gems, hiddenCell.GetTransform().GetPosition(), 0.4f, Ease::InCubic).SetDelay(0.3f);
    ScaleTo(gems, 1, 0.4f, Ease::InCubic).SetDelay(0.3f).OnComplete(this, [this] { m_buttonClicked = false; });
    ScaleTo(hiddenCell.GetTransform(), 0, 0.3f, Ease::OutCubic).SetDelay(0.1f).OnComplete([&hiddenCell] {
        hiddenCell.GetObject().SetActive(false);
    });
    m_titleText->SetText(Text("ui.out_of_energy.gemsTitle"));
}

void OutOfEnergyPopup::UnDimGraphics()
{
    if (currentDimmedCell) currentDimmedCell->UnDimGraphics();
    currentDimmedCell = nullptr;
}

// ---- purchases ----

// False while another offer is being carried out, and for the second click of a double click that opened the popup.
bool OutOfEnergyPopup::AcceptsClicks() const { return !m_buttonClicked && !m_outOfEnergy->IsDoubleClickPending(); }

// Energy may have come back while the popup was open. Then there is nothing left to sell.
bool OutOfEnergyPopup::CloseIfEnergyIsBack()
{
    if (EnergyMethods::CanRefill() && EnergyMethods::AdditionalEnergyNeededForSelection() > 0) return false;
    NavigationManager::Instance()->PopWhenIdle(*m_outOfEnergy);
    return true;
}

void OutOfEnergyPopup::OnRefillMissingEnergy()
{
    // While this offer is dimmed, the player can only complete it with gems.
    if (!AcceptsClicks() || currentDimmedCell == m_refillMissingCell || CloseIfEnergyIsBack()) return;
    const MissingEnergy missing;
    if (!missing.product) { // nothing can be bought, so the player gets the message of a refused purchase
        const Purchases::Receiver explain = RefusalExplainer(missing.price.currency);
        return explain(Purchases::Answer::Refused);
    }
    m_buttonClicked = true;
    if (Purchases::CanAfford(missing.price, missing.count)) {
        BuyUnits(missing, missing.price, missing.count, missing.energy);
        CloseAfterRefill(*m_refillMissingCell, missing.count, OutOfEnergyClosedReason::TopUpCoins);
    } else if (Purchases::CanAfford(missing.gemPrice, missing.gemCount)) {
        SetupForMissingCoins(missing);
    } else {
        OfferShop(missing.price.currency);
    }
}

void OutOfEnergyPopup::OnRefillRewardedAd()
{
    // `m_refillMissingCell` is never dimmed here: it is hidden while there is a video.
    if (!AcceptsClicks() || currentDimmedCell == m_refillMissingCell || CloseIfEnergyIsBack()) return;
    m_buttonClicked = true;
    AdManager::Instance()->ShowRewardedVideo();
}

void OutOfEnergyPopup::OnRewardVideoSuccess()
{
    m_buttonClicked = true; // `OnRewardedClosed` may have reset it, if it came before the reward
    const int32_t energy = EnergyMethods::AdditionalEnergyNeededForSelection();
    m_energyBar->AwaitBolts();
    EnergyMethods::RefillEnergyAmount(energy, /*withOverShoot=*/false);
    CloseAfterRefill(*m_refillRewardedAd, energy, OutOfEnergyClosedReason::TopUpAd);
}

void OutOfEnergyPopup::OnRefillAllMissingEnergy()
{
    constexpr int Bolts = 20;

    if (!AcceptsClicks()) return;
    // Players who have enough energy for the hand by now can still fill the bar, unless it is full.
    if (!EnergyMethods::CanRefill() && CloseIfEnergyIsBack()) return;
    m_buttonClicked = true;
    const int32_t currency = CurrencyOfRefillAll();
    if (!Purchases::CanAffordRefillAll()) return OfferShop(currency);
    m_energyBar->AwaitBolts();
    Purchases::BuyRefillAll(RefusalExplainer(currency));
    CloseAfterRefill(*m_refillAllCell, Bolts,
                     currency == static_cast<int32_t>(CommerceCurrencyTypes::Gem)
                         ? OutOfEnergyClosedReason::RefillAllGems
                         : OutOfEnergyClosedReason::RefillAllCoins);
}

// Buys as many units as possible for coins and the others for gems, or nothing if the player has too few gems.
void OutOfEnergyPopup::OnRefillWithGems()
{
    if (!AcceptsClicks() || CloseIfEnergyIsBack()) return;
    m_buttonClicked = true;
    const MissingEnergy missing;
    if (!missing.product || !Purchases::CanAfford(missing.gemPrice, missing.gemCount))
        return OfferShop(missing.gemPrice.currency);
    const int32_t energyForCoins = missing.energy * missing.affordableCount / missing.count;
    if (missing.affordableCount > 0) BuyUnits(missing, missing.price, missing.affordableCount, energyForCoins);
    if (missing.gemCount > 0) BuyUnits(missing, missing.gemPrice, missing.gemCount, missing.energy - energyForCoins);
    // The bolts start at the offer that the gems have completed.
    CloseAfterRefill(*m_refillMissingCell, missing.energy, OutOfEnergyClosedReason::TopUpGems);
}

void OutOfEnergyPopup::BuyUnits(const MissingEnergy& missing, const CommercePrice& price, int32_t count, int32_t energy)
{
    m_energyBar->AwaitBolts();
    Purchases::BuyEnergy(*missing.product, price, count, energy, RefusalExplainer(price.currency));
}

// Returns a receiver for a purchase's answer. If the purchase has failed, the receiver tells the player why. By then
// `Purchases` has taken the energy back.
Purchases::Receiver OutOfEnergyPopup::RefusalExplainer(int32_t currency)
{
    return [currency](Purchases::Answer answer) {
        if (OutOfCurrencyPopup* popup = OutOfCurrencyPopup::Instance()) popup->Explain(answer, currency);
    };
}

// `bolts` is how much was bought, in units or in energy: the more, the more bolts fly to the bar.
void OutOfEnergyPopup::CloseAfterRefill(OutOfEnergyCell& cell, int bolts, OutOfEnergyClosedReason reason)
{
    m_closing = StartSequence(AnimateAddedEnergyAndClose(cell, bolts));
    AnalyticsManager::TrackOutOfEnergyClosed(reason);
}

Sequence OutOfEnergyPopup::AnimateAddedEnergyAndClose(OutOfEnergyCell& purchasedFromCell, int amountOfParticles)
{
    constexpr int FewestBolts = 15;
    constexpr float FlightDuration = 2.5f; // seconds for a flight as long as the screen is high
    constexpr float BarDelay = 0.4f;

    UnDimGraphics();
    co_await Seconds(0.5);
    if (EnergyMethods::AdditionalEnergyNeededForSelection() == 0) { // the purchase hasn't been refused
        m_energyBar->AnimateEnergyParticles(purchasedFromCell.GetButtonPosition(),
                                            m_energyBar->GetBoltTransform().GetPosition(),
                                            std::max(amountOfParticles, FewestBolts), FlightDuration);
        // The more bolts arrive, the longer the bar fills.
        const float barDuration = static_cast<float>(amountOfParticles) * 0.04f + 0.4f;
        m_energyBar->UpdateCurrentEnergy(BarDelay, barDuration);
        co_await Seconds(1.5);
    }
    NavigationManager::Instance()->PopWhenIdle(*m_outOfEnergy);
}

// Opens the popup that leads to the shop. The player may close it instead, so the offers here can be tapped again.
void OutOfEnergyPopup::OfferShop(int32_t currency)
{
    m_buttonClicked = false;
    OutOfCurrencyPopup::Instance()->Explain(Purchases::Answer::TooLittleMoney, currency);
    AnalyticsManager::TrackOutOfEnergyClosed(OutOfEnergyClosedReason::OutOfCoins);
}
