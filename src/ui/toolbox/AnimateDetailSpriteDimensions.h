#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class SlicedSprite;

// Lets a clip animate the size of a sliced sprite.
class AnimateDetailSpriteDimensions : public Component {
protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    Ref<SlicedSprite> m_sprite;
    Vector2 m_dimensions{0, 0}; // what the clip animates
    Vector2 m_dimensionsLastFrame{0, 0};
    PUBLISH(AnimateDetailSpriteDimensions, Component, m_sprite, m_dimensions)
};
