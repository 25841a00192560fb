#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <cstdint>
#include <string_view>
#include <vector>

class ClickableItem;
class Sprite;
class TextMesh;

// One offer of energy: how much the player gets, and what it costs.
class OutOfEnergyCell : public Component {
public:
    void ShowPrice(int64_t amount, int32_t currency);
    void ShowAmount(int64_t amount); // of energy; in the offer for gems, of the coins that the player lacks
    // Moves the amount to below the cell's text, however many lines that takes. `description` is that text: it is only
    // measured here, not shown.
    void PlaceAmountBelow(std::string_view description);
    ClickableItem& GetItem() const { return *m_purchaseUIItem; }
    // The middle of the cell, in the world. The bolts of the bought energy start there.
    Vector3 GetButtonPosition() const;

    // Makes the cell smaller and darker, and back.
    void DimGraphics();
    void UnDimGraphics();

private:
    Ref<TextMesh> m_purchasePriceText; // hidden in the offer for a video
    Ref<TextMesh> m_purchaseAmountText;
    Ref<TextMesh> m_purchaseDescriptionText;
    Ref<ClickableItem> m_purchaseUIItem; // the whole cell can be tapped
    Ref<Sprite> m_purchaseIcon;          // the currency's, or a play sign for a video
    std::vector<Ref<Sprite>> m_dimmableGraphics;
    std::vector<Color> m_dimmableGraphicsColors; // before the cell was dimmed; empty if it isn't dimmed
    PUBLISH(OutOfEnergyCell, Component, m_purchasePriceText, m_purchaseAmountText, m_purchaseDescriptionText,
            m_purchaseUIItem, m_purchaseIcon, m_dimmableGraphics)
};
