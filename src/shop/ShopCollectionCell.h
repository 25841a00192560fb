#pragma once

#include "menus/StoreCell.h"

#include <string_view>
#include <vector>

class FixedLayout;
class SlicedSprite;

// A section of the shop: products below a common heading. The section of the daily cards also shows how long they are
// on sale.
class ShopCollectionCell : public Component {
public:
    using Products = std::vector<StoreCell::ProductRef>;

    Event<StoreCell&> OnClick;
    Event<> OnDailyCardsEnded; // it is time for new daily cards

    // `storeCell`: the template for a cell. A product that the catalogue lacks is null in `products`, and its cell
    // stays as it is.
    void SetUpCell(const Products& products, const SceneObject& storeCell, std::string_view title, StoreCellType type);
    StoreCell& GetStoreCell(size_t index) const { return *m_cells.at(index); }
    float GetHeight() const { return m_height; }

protected:
    void OnEnable() override;

private:
    StoreCell& GetCell(size_t index, const SceneObject& storeCell);
    void OnStoreCellClicked(StoreCell& cell) { OnClick(cell); }
    Sequence UpdateCountdown();

    Ref<FixedLayout> m_fixedLayout;
    Ref<SlicedSprite> m_background;
    Ref<TextMesh> m_title;
    float m_header = 90; // height of the heading
    float m_bottomPadding = 10;
    float m_backgroundExtraPadding = 10; // the background is higher than the products by this
    bool m_dailyCards = false;           // whether this is the section of the daily cards
    Ref<TextMesh> m_dailyCardCountdown;  // used only by the section of the daily cards

    std::vector<Ref<StoreCell>> m_cells;
    float m_height = 0;
    PUBLISH(ShopCollectionCell, Component, m_fixedLayout, m_background, m_title, m_header, m_bottomPadding,
            m_backgroundExtraPadding, m_dailyCards, m_dailyCardCountdown)
};
