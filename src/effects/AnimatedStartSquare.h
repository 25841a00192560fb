#pragma once

#include "platform/drawing/Renderer.h"

// Draws attention to the start square: a light sweeps over it again and again, and the square grows for a moment when
// the player has to be reminded.
class AnimatedStartSquare : public Component {
public:
    // The light stops when the object is hidden.
    void StartAnimation();
    void AnimateHighlight();

private:
    Sequence RepeatSweep();

    std::shared_ptr<const Material> m_flashingMaterial;
    Ref<Renderer> m_renderer;
    PUBLISH(AnimatedStartSquare, Component, m_flashingMaterial, m_renderer)
};
