/*
 * Turns a tap on a shop cell into the view that sells its product, and shows the unlimited energy
 * or the card that the starter pack brought. TriesToPurchase drops taps made while scrolling, then
 * picks an opener by the cell's type. The openers check CanOpen, set up the shared view and push
 * it last, so that it appears with its new content. Energy can be refused with an alert instead.
 */
#include "collection/BoosterCardReveal.h"
#include "collection/packs/BoosterPackOpen.h"
#include "menus/BoosterMenuCard.h"
#include "menus/Countdown.h"
#include "menus/MenuScroller.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "services/boosters/Booster.h"
#include "services/commerce/EnergyMethods.h"
#include "services/player/UserMethods.h"
#include "shop/ProductInfoPopup.h"
#include "shop/ShopView.h"
#include "ui/alerts/Alert.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

namespace {

// Returns false if the view is open already, or if any view is being opened or closed: a second tap does nothing.
bool CanOpen(const ViewController& view)
{
    const NavigationManager& navigation = *NavigationManager::Instance();
    return !navigation.IsRunningViewAction() && navigation.CurrentView() != &view;
}

} // namespace

void ShopView::TriesToPurchase(StoreCell& cell)
{
    // The tutorial disables the list while it waits for a tap. That tap counts even if the pages still move.
    if (m_scrollView->IsEnabled() && (MenuScroller::Instance()->IsScolling() || m_scrollView->HasBeenScolling()))
        return;
    // Plays even if the opener then ignores the tap, since CanOpen is checked later.
    if (auto* button = cell.GetComponentInChildren<ButtonStateDisplay>()) button->PlayClickAnimation();
    switch (cell.GetCellType()) {
    case StoreCellType::CoinPack:
    case StoreCellType::GemPack:
    case StoreCellType::GemRefill:
        return OpenProductInfo(cell);
    case StoreCellType::DailyCard:
        return OpenCard(cell, &cell.GetBoosterCard()->GetObject());
    case StoreCellType::RandomBooster:
        return OpenCard(cell, cell.GetCard());
    case StoreCellType::BoosterPack:
        return OpenPack(cell);
    case StoreCellType::EnergyPack:
        return OpenEnergy(cell);
    }
}

void ShopView::OpenProductInfo(const StoreCell& cell)
{
    ViewController& view = m_productInfoPopup->GetViewController();
    // Must come before SetupView, which would otherwise replace the product in a popup that is
    // still open and reset its button.
    if (!CanOpen(view)) return;
    m_productInfoPopup->SetupView(cell.GetProduct(), cell.GetCellType());
    NavigationManager::Instance()->Push(view);
}

// `picture`: the card in the cell, which flies into the opened view.
void ShopView::OpenCard(const StoreCell& cell, SceneObject* picture)
{
    ViewController& view = m_cardRevealView->GetViewController();
    // While the view is open it may still hold a borrowed picture, so it must not be set up with
    // another one.
    if (!CanOpen(view)) return;
    m_cardRevealView->SetupView(cell.GetCellType(), cell.GetProduct(), cell.GetBooster(), picture);
    NavigationManager::Instance()->Push(view);
}

void ShopView::OpenPack(const StoreCell& cell)
{
    BoosterPackOpen& packs = *BoosterPackOpen::Instance();
    if (!CanOpen(packs.GetViewController())) return;
    packs.SetupView(cell.GetCellType(), cell.GetProduct(), cell.GetBooster(), *cell.GetBoosterPack());
    NavigationManager::Instance()->Push(packs.GetViewController());
}

void ShopView::OpenEnergy(const StoreCell& cell)
{
    const bool isRefill = cell.GetProduct()->name == CommerceMethods::CommerceConfig().RefillAllMissingEnergy;
    // Unlimited energy is tested first and blocks every energy product. A full bar blocks just the
    // refill, so unlimited energy can still be bought then.
    if (UserMethods::PlayerState().HasUserUnlimitedEnergy())
        ShowHasUnlimitedEnergyPopup();
    else if (isRefill && EnergyMethods::IsEnergyFull())
        Alert::Instance()->ShowSimpleError(Text("ui.shop_energy_full.title"), Text("ui.shop_energy_full.text"),
                                           /*shadeDismissal=*/false);
    else
        OpenProductInfo(cell);
}

void ShopView::ShowHasUnlimitedEnergyPopup() const
{
    // The energy may run out between the caller's check and this line, so a negative time left is
    // shown as 0.
    const std::string time =
        UnlimitedEnergyTime(std::max<int64_t>(0, UserMethods::PlayerState().UnlimitedEnergyEnds()));
    Alert::Instance()->ShowSimpleError(Text("ui.shop_unlimited_energy_active.title"),
                                       Text("ui.shop_unlimited_energy_active.text", time), /*shadeDismissal=*/true);
}

// ---- showing what the starter pack contained ----

void ShopView::ShowPurchasedUnlimitedEnergy(const CommerceProduct& product)
{
    m_productInfoPopup->SetupView(CommerceMethods::GetProductWithName(product.name), StoreCellType::EnergyPack);
    // Must follow SetupView, which clears `m_animateIconOnShow` and shows the buy button, and must
    // precede Push, as the popup's OnEnable starts the flight only if the flag is set.
    m_productInfoPopup->ShowUnlimitedEnergyDirectly();
    NavigationManager::Instance()->Push(m_productInfoPopup->GetViewController());
}

void ShopView::GotCard(BoosterMenuCard& card)
{
    const auto& booster = card.GetBooster();
    // Unlike in OpenCard, no shop cell lends its picture here, hence the null.
    m_cardRevealView->SetupView(StoreCellType::RandomBooster,
                                CommerceMethods::GetBoosterProduct(booster->boosterInternalName), booster,
                                /*objectToAnimate=*/nullptr);
    m_cardRevealView->ShowDirectly(booster); // the player owns the card already
    NavigationManager::Instance()->Push(m_cardRevealView->GetViewController());
}
