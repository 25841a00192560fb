#pragma once

#include "platform/drawing/Renderer.h"

// Makes a start square stand out: a light that sweeps over its picture all the time, and a pop when the player has to
// be reminded of it.
class AnimatedStartSquare : public Component {
public:
    // The sweep ends when the picture is hidden.
    void StartAnimation();
    void AnimateHighlight();

private:
    Sequence Sweep();

    std::shared_ptr<const Material> m_flashingMaterial;
    Ref<Renderer> m_renderer;
    PUBLISH(AnimatedStartSquare, Component, m_flashingMaterial, m_renderer)
};
