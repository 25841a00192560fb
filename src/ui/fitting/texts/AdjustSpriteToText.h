#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class TextMesh;

// Keeps the sliced sprite of its object around a text. The text mustn't be below the sprite in the tree.
class AdjustSpriteToText : public Component {
protected:
    void OnWake() override;
    void OnStart() override;

private:
    void Adjust();

    Ref<TextMesh> m_AdjustTo;
    float m_paddingLeft = 0;
    float m_paddingRight = 0;
    float m_paddingTop = 0;
    float m_paddingBottom = 0;
    Vector2 m_offset{0, 0}; // from the text's position to the sprite's
    Vector2 m_scale{1, 1};  // multiplies the size, after the padding and the minimum
    Vector2 m_minSize{0, 0};
    PUBLISH(AdjustSpriteToText, Component, m_AdjustTo, m_paddingLeft, m_paddingRight, m_paddingTop, m_paddingBottom,
            m_offset, m_scale, m_minSize)
};
