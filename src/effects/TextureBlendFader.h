#pragma once

#include "platform/drawing/Texture.h"
#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"

#include <functional>
#include <memory>

class Renderer;

// Fades the texture of a renderer into another one. The renderer's material must have the shader "texture_blend".
class TextureBlendFader : public Component {
public:
    // Begins when an earlier fade has ended.
    void FadeToTexture(std::shared_ptr<const Texture> targetTexture, float duration,
                       std::function<void()> onComplete = {});

private:
    Sequence Fade(std::shared_ptr<const Texture> targetTexture, float duration, std::function<void()> onComplete);

    Ref<Renderer> m_renderer;
    Tween m_fade;
    PUBLISH(TextureBlendFader, Component, m_renderer)
};
