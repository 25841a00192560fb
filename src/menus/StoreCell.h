#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

#include <memory>

class BoosterMenuCard;
class ButtonStateDisplay;
class ClickableItem;
class Sprite;
class TextMesh;
struct Booster;
namespace OstrelConnector {
struct CommerceProduct;
}

enum class StoreCellType {
    CoinPack = 0,
    GemPack = 1,
    GemRefill = 2,
    DailyCard = 3,
    RandomBooster = 4,
    BoosterPack = 5,
    EnergyPack = 6,
};
ENUMERATORS(StoreCellType, CoinPack, GemPack, GemRefill, DailyCard, RandomBooster, BoosterPack, EnergyPack)

// Not built yet: a product with its price, in the shop and wherever else something is sold.
class StoreCell : public Component {
public:
    using ProductRef = std::shared_ptr<const OstrelConnector::CommerceProduct>;

    // While its button can be pressed.
    Event<StoreCell&> OnClick;

    void SetupCell(ProductRef product, StoreCellType type);
    const ProductRef& GetProduct() const { return m_product; }
    const std::shared_ptr<const Booster>& GetBooster() const { return m_booster; } // of a daily card
    StoreCellType GetCellType() const { return m_type; }
    BoosterMenuCard* GetBoosterCard() const { return m_card.Get(); }
    float GetHeight() const { return m_height; }

protected:
    void OnStart() override;

private:
    Ref<ClickableItem> m_uiItem;
    Ref<TextMesh> m_title;
    Ref<TextMesh> m_description; // may be missing
    Ref<Sprite> m_image;
    Ref<TextMesh> m_price;
    Ref<Sprite> m_currencyIcon;
    Ref<ButtonStateDisplay> m_buyButton; // may be missing
    Ref<BoosterMenuCard> m_card;         // may be missing
    float m_height = 385;                // in the grid of its section
    ProductRef m_product;
    std::shared_ptr<const Booster> m_booster;
    StoreCellType m_type = StoreCellType::CoinPack;
    PUBLISH(StoreCell, Component, m_uiItem, m_title, m_description, m_image, m_price, m_currencyIcon, m_buyButton,
            m_card, m_height)
};
