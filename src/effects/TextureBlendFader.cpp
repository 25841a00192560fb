/*
 * Blends a material from its main texture to a second one, then makes the second one the main
 * texture. Requests made during a fade wait in their own sequences until it has ended.
 */
#include "effects/TextureBlendFader.h"

#include "platform/drawing/Renderer.h"
#include "platform/motion/Tweens.h"

REGISTER_COMPONENT(TextureBlendFader)

void TextureBlendFader::FadeToTexture(std::shared_ptr<const Texture> targetTexture, float duration,
                                      std::function<void()> onComplete)
{
    StartSequence(Fade(std::move(targetTexture), duration, std::move(onComplete)));
}

Sequence TextureBlendFader::Fade(std::shared_ptr<const Texture> targetTexture, float duration,
                                 std::function<void()> onComplete)
{
    // Several fades may wait for the same one. The first that goes on makes the others wait again.
    while (m_fade.IsRunning())
        co_await m_fade;
    Material& material = m_renderer->GetMaterial();
    material.SetTexture("_SecondaryTex", std::move(targetTexture));
    material.SetFloat("_Blend", 0);
    // Nothing suspends between the loop above and this assignment, so another waiting sequence
    // finds the new fade running.
    m_fade = MaterialFloatTo(*m_renderer, "_Blend", 1, duration, Ease::Linear)
                 .OnComplete([&material, onComplete = std::move(onComplete)] {
                     // The target must become the main texture before `_Blend` returns to 0, or
                     // the old picture would come back.
                     material.SetMainTexture(material.GetTexture("_SecondaryTex"));
                     material.SetFloat("_Blend", 0);
                     if (onComplete) onComplete();
                 });
}
