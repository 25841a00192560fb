#pragma once

#include "menus/ShopNavigation.h"
#include "menus/StoreCell.h"
#include "services/commerce/CommerceMethods.h"

#include <optional>
#include <vector>

class BoosterCardReveal;
class ProductInfoPopup;
class ScrollRectWithBounce;
class ShopCollectionCell;
class StarterPackCell;
class ViewController;

// The shop's page. It offers the starter pack, the daily cards, card packs, energy, gems and coins. A tap on a product
// opens the view that sells it.
class ShopView : public Component {
public:
    // Fills the page, or brings it up to date.
    void SetupView();
    ScrollRectWithBounce& GetScrollRect() const { return *m_scrollView; }

    // Returns the cell of the card pack. Call this only once the page has been shown.
    StoreCell& GetRandomBoosterPack() const;
    void ScrollToGemsSection();
    void ScrollToCoinsSection();
    void ScrollToPremiumCardSection(); // to the card packs

protected:
    void OnWake() override;
    void OnEnable() override;

private:
    struct Section {
        StoreCellType type;
        Ref<ShopCollectionCell> cell;
    };

    // ---- filling the page ----

    void SetupStarterPack();
    void SetupDailyCards();
    void SetupSections();
    void Layout();
    void UpdateLock();
    ShopCollectionCell& GetSection(StoreCellType type);
    ShopCollectionCell& MakeSection(const SceneObject& sectionTemplate);

    // ---- scrolling to a section ----

    void ScrollTo(StoreCellType type);
    void ScrollTo(const ShopCollectionCell& section);
    void OnShopOpened(ShopSection section);
    void ScrollToRequestedSection();

    // ---- a tap on a product ----

    void TriesToPurchase(StoreCell& cell);
    void OpenProductInfo(const StoreCell& cell);
    void OpenCard(const StoreCell& cell, SceneObject* picture);
    void OpenPack(const StoreCell& cell);
    void OpenEnergy(const StoreCell& cell);
    void ShowHasUnlimitedEnergyPopup() const;

    // ---- showing what the starter pack contained ----

    void ShowPurchasedUnlimitedEnergy(const CommerceProduct& product);
    void GotCard(BoosterMenuCard& card);
    void StarterPackClosed() { SetupView(); }

    // Templates:
    Ref<SceneObject> m_collectionCell; // a section
    Ref<SceneObject> m_coinCell;
    Ref<SceneObject> m_gemCell;
    Ref<SceneObject> m_energyCell;
    Ref<SceneObject> m_cardPack;
    Ref<SceneObject> m_dailyCardCell;
    Ref<SceneObject> m_collectionCellDailyCards; // the section of the daily cards
    Ref<SceneObject> m_starterPackCell;

    Ref<SceneObject> m_transformContent; // the parent of all sections
    float m_paddingBetweenCollections = 10;
    float m_topHeader = 100; // the free height above the first section
    Ref<ScrollRectWithBounce> m_scrollView;
    Ref<ProductInfoPopup> m_productInfoPopup;
    Ref<BoosterCardReveal> m_cardRevealView;
    Ref<SceneObject> m_lockedContent; // covers the page while the shop is locked
    int m_unlockesAt = 2;             // the player's level at which the shop unlocks

    std::vector<Section> m_collectionCells; // from top to bottom
    Ref<ShopCollectionCell> m_dailyCardCollection;
    Ref<StarterPackCell> m_starterPack;
    std::optional<ShopSection> m_requestedSection; // where to scroll once the page is active
    PUBLISH(ShopView, Component, m_collectionCell, m_coinCell, m_gemCell, m_energyCell, m_cardPack, m_dailyCardCell,
            m_collectionCellDailyCards, m_starterPackCell, m_transformContent, m_paddingBetweenCollections, m_topHeader,
            m_scrollView, m_productInfoPopup, m_cardRevealView, m_lockedContent, m_unlockesAt)
};
