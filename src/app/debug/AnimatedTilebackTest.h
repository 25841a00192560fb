#pragma once

#include "platform/motion/Ease.h"
#include "platform/objects/Component.h"

#include <string_view>

class Renderer;

// Lets the shader "animated_tileback" of its parent shine and flicker.
class AnimatedTilebackTest : public Component {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Sequence Flare(std::string_view value, float rise, Ease riseEase, float fall, Ease fallEase);

    Ref<Renderer> m_tile;
    float m_time = -0.4f; // where the light is that runs over it
    PUBLISH(AnimatedTilebackTest, Component)
};
