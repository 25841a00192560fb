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

// What all tooltips share: a bubble with a title, a text and an arrow. Any touch closes it, and the back key. Its
// object is authored active and hides itself; its activator shows it.
class ToolTipBubble : public Component {
public:
    void Hide();
    // With the arrow.
    float GetHeight() const;
    float GetWidthHalf() const;

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

    // Whether that title is up already.
    bool IsShowing(std::string_view titleKey) const;
    void SetTexts(std::string_view titleKey, std::string_view contentKey, const std::optional<std::string>& argument);
    void SetHeight(float height);
    void PointUp();   // the bubble hangs below what it tells about
    void PointDown(); // the bubble stands above it
    // Above what has that centre and height in the world, or below it near the upper edge; always inside the screen.
    void Place(Vector3 center, float height);
    void Appear();
    bool HasViewChanged() const;

    Ref<TextMesh> m_title;
    Ref<TextMesh> m_content;
    Ref<Transform> m_textTransform; // both texts
    Ref<SlicedSprite> m_background;
    Ref<Sprite> m_arrow; // points down as it is drawn
    float m_padding = 15;

    Vector2 m_arrowSize{0, 0};
    bool m_isVisible = false;
    bool m_isAnimating = false;
    Ref<const ViewController> m_view; // on top when it appeared
    bool m_wasTouched = false;        // whether the screen was touched since then
    PUBLISH(ToolTipBubble, Component, m_title, m_content, m_textTransform, m_background, m_arrow, m_padding)
};
