#pragma once

#include "platform/objects/Component.h"

#include <string>
#include <string_view>

class ClickableItem;
class SlicedSprite;
class TextMesh;

// A speech bubble with a short phrase. One of its corners lies at the object's position.
class Emote : public Component {
public:
    enum class EmoteDirection { Right = 0, Left = 1 };

    // The bubble reaches from the object's position to the side that `direction` names.
    void UpdateText(std::string_view key, EmoteDirection direction);
    // With `up` the bubble lies below the object's position, otherwise above it.
    void SetUpDirection(bool up);
    // Sizes the bubble to its text.
    void Adjust();
    const std::string& GetKey() const { return m_locKey; }
    bool IsDismissed() const { return m_dismissed; }
    void SetDismissed() { m_dismissed = true; }

protected:
    void OnStart() override;

private:
    Ref<TextMesh> m_textMesh;
    Ref<SlicedSprite> m_bg;      // the bubble
    Ref<ClickableItem> m_uiItem; // closes the bubble when it is touched; may be missing
    float m_textPaddingTop = 20;
    float m_textPaddingRight = 24;
    float m_textPaddingLeft = 24;
    float m_textPaddingBottom = 20;

    bool m_up = false; // the bubble lies below the object's position, and points up
    std::string m_locKey;
    bool m_dismissed = false;
    PUBLISH(Emote, Component, m_up, m_textMesh, m_bg, m_uiItem, m_textPaddingTop, m_textPaddingRight, m_textPaddingLeft,
            m_textPaddingBottom)
};
ENUMERATORS(Emote::EmoteDirection, Right, Left)
