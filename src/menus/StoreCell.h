#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"

#include <cstdint>
#include <memory>

class BoosterMenuCard;
class ButtonStateDisplay;
class ClickableItem;
class SceneObject;
class Sprite;
class TextMesh;
struct Booster;
namespace OstrelConnector {
struct CommerceProduct;
}

enum class StoreCellType {
    CoinPack = 0,
    GemPack = 1,
    GemRefill = 2, // a few gems for coins, offered beside card packs
    DailyCard = 3,
    RandomBooster = 4, // a single card, drawn at random
    BoosterPack = 5,   // several cards, to pick one from
    EnergyPack = 6,
};
ENUMERATORS(StoreCellType, CoinPack, GemPack, GemRefill, DailyCard, RandomBooster, BoosterPack, EnergyPack)

// A product with its price, in the shop and wherever else something is sold.
class StoreCell : public Component {
public:
    using ProductRef = std::shared_ptr<const OstrelConnector::CommerceProduct>;

    // A tap on the cell. Not raised while the button with the price is disabled.
    Event<StoreCell&> OnClick;

    void SetupCell(ProductRef product, StoreCellType type);
    const ProductRef& GetProduct() const { return m_product; }
    const std::shared_ptr<const Booster>& GetBooster() const { return m_booster; } // of a daily card
    StoreCellType GetCellType() const { return m_type; }
    BoosterMenuCard* GetBoosterCard() const { return m_card.Get(); } // shows a daily card
    SceneObject* GetBoosterPack() const { return m_cardPack.Get(); } // the picture of a card pack
    SceneObject* GetCard() const { return m_cardNode.Get(); }        // the parent of that picture
    float GetHeight() const { return m_height; }

protected:
    void OnStart() override;

private:
    void SetupCoinAndGemsPack();
    void SetupGemRefillPack();
    void SetupDailyCard();
    void SetupBoosterPack();
    void SetupEnergyPack();
    void SetupEnergyRefillPack();
    void SetupPriceTag();
    void ShowCurrency(int32_t currency);
    void SetupRemoveAds();
    void ShowWhetherOwned();

    // A template may leave out any of these parts except `m_uiItem`.
    Ref<ClickableItem> m_uiItem;
    Ref<TextMesh> m_title;
    Ref<TextMesh> m_description;
    Ref<Sprite> m_image;
    Ref<TextMesh> m_price;
    Ref<Sprite> m_currencyIcon;
    Ref<ButtonStateDisplay> m_buyButton;
    Ref<SceneObject> m_owned; // shown instead of the button if the player owns the card
    Ref<BoosterMenuCard> m_card;
    Ref<SceneObject> m_cardNode; // its first child holds the card pack
    Color m_premiumCardColor;    // of a card pack's title
    Ref<SceneObject> m_cardPackTemplate;
    Ref<SceneObject> m_removeAds; // the note that the product also removes ads
    Ref<TextMesh> m_removeAdsText;
    Ref<SceneObject> m_bestValueTag;
    float m_height = 385; // of the cell, in the grid of the shop

    ProductRef m_product;
    std::shared_ptr<const Booster> m_booster;
    StoreCellType m_type = StoreCellType::CoinPack;
    Ref<SceneObject> m_cardPack;
    PUBLISH(StoreCell, Component, m_uiItem, m_title, m_description, m_image, m_price, m_currencyIcon, m_buyButton,
            m_owned, m_card, m_cardNode, m_premiumCardColor, m_cardPackTemplate, m_removeAds, m_removeAdsText,
            m_bestValueTag, m_height)
};
