#pragma once

#include "platform/drawing/Texture.h"
#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"

#include <functional>
#include <memory>

class Renderer;

// Blends the picture of the renderer beside it into another one. The material's shader is "texture_blend".
class TextureBlendFader : public Component {
public:
    // Begins when an earlier one is over.
    void FadeToTexture(std::shared_ptr<const Texture> targetTexture, float duration,
                       std::function<void()> onComplete = {});

private:
    Sequence Fade(std::shared_ptr<const Texture> targetTexture, float duration, std::function<void()> onComplete);

    Ref<Renderer> m_renderer;
    Tween m_fade;
    PUBLISH(TextureBlendFader, Component, m_renderer)
};
