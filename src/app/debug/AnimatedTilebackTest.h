#pragma once

#include "platform/motion/Ease.h"
#include "platform/objects/Component.h"

#include <string_view>

class Renderer;

// Tests the shader "animated_tileback" on the tile that is the parent object: animates its glow, its net of light and a
// gleam that runs over it.
class AnimatedTilebackTest : public Component {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    // Raises a uniform of the shader to 1, then lowers it to 0. The durations are in seconds.
    Sequence Flare(std::string_view uniform, float rise, Ease riseEase, float fall, Ease fallEase);

    Ref<Renderer> m_tile;
    float m_time = -0.4f; // the position of the gleam, which runs from -1 to 1.5, but from here the first time
    PUBLISH(AnimatedTilebackTest, Component)
};
