#pragma once

#include "menus/StoreCell.h"
#include "services/commerce/Purchases.h"

#include <string_view>

class ParticleSystem;
class ViewController;

// The popup that sells coins, gems and energy. What was bought flies into the top bar.
class ProductInfoPopup : public Component {
public:
    using Product = CommerceMethods::Product;

    void SetupView(Product product, StoreCellType cellType);
    // Call this after `SetupView` for unlimited energy that the player owns already: the popup sells nothing, and the
    // energy flies into the top bar as soon as the popup is shown.
    void ShowUnlimitedEnergyDirectly();
    ViewController& GetViewController() const { return *m_viewController; }

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void SetupPriceTag();
    void SetBuyable(bool buyable);
    void ShowProduct(std::string_view sprite, std::string_view title, std::string_view description);
    void SetTextsVisible(bool visible);
    bool IsPending() const;
    bool IsRefillAll() const;
    bool HasEnoughEnergy() const;

    void OnClickCell();
    void OnAnswer(const Product& product, Purchases::Answer answer);
    void Close();

    void AnimateTopBarCurrencies(const CommerceProduct& product) const;
    void AnimateEnergy();
    Sequence AnimateIconPurchase();

    Ref<ViewController> m_viewController;
    Ref<ClickableItem> m_uiItem; // of the buy button
    Ref<TextMesh> m_title;
    Ref<TextMesh> m_description;
    Ref<Sprite> m_image; // rests at its parent's origin
    Ref<ButtonStateDisplay> m_buyButton;
    Ref<TextMesh> m_price;
    Ref<Sprite> m_currencyIcon;
    Ref<TextMesh> m_disableButtonText; // replaces the price while a purchase is pending
    Ref<ParticleSystem> m_particleBurst;

    Product m_product;
    StoreCellType m_type = StoreCellType::CoinPack;
    bool m_animateIconOnShow = false; // see `ShowUnlimitedEnergyDirectly`
    PUBLISH(ProductInfoPopup, Component, m_viewController, m_uiItem, m_title, m_description, m_image, m_buyButton,
            m_price, m_currencyIcon, m_disableButtonText, m_particleBurst)
};
