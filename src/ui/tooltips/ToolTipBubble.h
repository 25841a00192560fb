#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <optional>
#include <string>
#include <string_view>

class SlicedSprite;
class Sprite;
class TextMesh;
class ViewController;

// What all tooltips share: a bubble with a title, a text and an arrow. Any touch closes it, as do the back key and the
// mouse wheel. Its object is authored active, and hides itself at the start.
class ToolTipBubble : public Component {
public:
    void Hide();
    // Includes the arrow.
    float GetHeight() const;
    float GetWidthHalf() const;

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

    // True if the tooltip is open with that title, and the title is written in capitals.
    bool IsShowing(std::string_view titleKey) const;
    void SetTexts(std::string_view titleKey, std::string_view contentKey, const std::optional<std::string>& argument);
    void SetBubbleHeight(float height);
    void PointUp();   // for a bubble below the thing that it explains
    void PointDown(); // for a bubble above it
    // `center` and `height` are those of the thing to explain, in the world. Puts the tooltip above it, or below it
    // near the upper edge; always inside the screen.
    void Place(Vector3 center, float height);
    void Appear();
    bool HasViewChanged() const;

    Ref<TextMesh> m_title;
    Ref<TextMesh> m_content;
    Ref<Transform> m_textTransform; // the parent of both texts
    Ref<SlicedSprite> m_background;
    Ref<Sprite> m_arrow;  // its picture points down
    float m_padding = 15; // to the edges of the screen, and from the bubble's edge to the texts

    Vector2 m_arrowSize{0, 0};
    bool m_isVisible = false;
    bool m_isAnimating = false;
    Ref<const ViewController> m_view; // the view on top when the tooltip appeared
    bool m_wasTouched = false;        // whether the screen was touched since the tooltip appeared
    PUBLISH(ToolTipBubble, Component, m_title, m_content, m_textTransform, m_background, m_arrow, m_padding)
};
