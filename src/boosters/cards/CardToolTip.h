#pragma once

#include "platform/objects/Event.h"
#include "ui/tooltips/ToolTipBubble.h"

class BoosterCard;

// Tells what the booster card beside it does. It stays until a touch ends somewhere else.
class CardToolTip : public ToolTipBubble {
public:
    Event<> OnToolTipVisible;

    // Returns the scene's tooltip, even if it is hidden. Null if the scene has none.
    static CardToolTip* Instance();

    // `centre` and `size` are the card's, in the world.
    void ShowToolTip(Vector3 centre, Vector3 size, BoosterCard& card);
    // With `LeaveCard`, the card doesn't return to its place, because the player is dragging it.
    static constexpr bool ReturnCard = true, LeaveCard = false;
    void HideTooltip(bool cardAnimation);

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void SetTexts(const BoosterCard& card);
    void Resize();
    bool IsPointerOnCard() const;

    Color m_epicColor;
    Color m_rareColor;
    Color m_commonColor;
    float m_paddingBetweenText = 20;

    Ref<BoosterCard> m_currentCard;
    bool m_holdsCamera = false; // whether this tooltip has switched on the popup camera, and must switch it off
    PUBLISH(CardToolTip, ToolTipBubble, m_epicColor, m_rareColor, m_commonColor, m_paddingBetweenText)
};
