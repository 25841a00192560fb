/*
 * Displays one offer and animates it between its normal and its dimmed look. Dimming saves the
 * sprites' colours, and undimming takes them back from that list. The list also serves as the sign
 * that the cell is dimmed, so the two calls belong in pairs.
 */
#include "menus/OutOfEnergyCell.h"

#include "menus/ProductLook.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(OutOfEnergyCell)

void OutOfEnergyCell::ShowPrice(int64_t amount, int32_t currency)
{
    m_purchasePriceText->SetText(std::to_string(amount));
    const std::string_view icon = ProductLook::CurrencyIcon(currency);
    // Without an icon for the currency, the sprite stays as it was.
    if (!icon.empty()) m_purchaseIcon->SetSprite(icon);
}

void OutOfEnergyCell::ShowAmount(int64_t amount) { m_purchaseAmountText->SetText(std::to_string(amount)); }

void OutOfEnergyCell::PlaceAmountBelow(std::string_view description)
{
    constexpr float Gap = 62; // from the lower edge of the description to the middle of the amount

    const float height = m_purchaseDescriptionText->GetEstimatedBounds(description).Height();
    const float y = m_purchaseDescriptionText->GetTransform().GetLocalPosition().y;
    Transform& amount = m_purchaseAmountText->GetTransform();
    const Vector3 position = amount.GetLocalPosition();
    // Half the height leads from the middle of the description to its lower edge. With a height of
    // 40 and y at 10, the amount lands at 10 - (20 + 62) = -72.
    amount.SetLocalPosition({position.x, y - (height * 0.5f + Gap), position.z});
}

Vector3 OutOfEnergyCell::GetButtonPosition() const { return m_purchaseUIItem->GetTransform().GetPosition(); }

void OutOfEnergyCell::DimGraphics()
{
    constexpr float Brightness = 0.7f;

    ScaleTo(GetTransform(), 0.9f, /*duration=*/0.5f);
    m_dimmableGraphicsColors.clear();
    for (const Ref<Sprite>& sprite : m_dimmableGraphics) {
        const Color color = sprite->GetColor();
        m_dimmableGraphicsColors.push_back(color);
        // The target is opaque whatever the sprite's alpha was; the saved colour brings the old
        // alpha back.
        ColorTo(*sprite, {Brightness * color.r, Brightness * color.g, Brightness * color.b, 1}, 0.5f);
    }
}

void OutOfEnergyCell::UnDimGraphics()
{
    // This makes the call harmless on a cell that isn't dimmed; the loop below needs one saved
    // colour per sprite, at the same index.
    if (m_dimmableGraphicsColors.empty()) return;
    KillTweens(GetObject()); // the cell may still be on its way to the dimmed state
    ScaleTo(GetTransform(), 1, /*duration=*/0.4f);
    for (size_t i = 0; i < m_dimmableGraphics.size(); ++i)
        ColorTo(*m_dimmableGraphics[i], m_dimmableGraphicsColors[i], 0.5f);
    m_dimmableGraphicsColors.clear();
}
