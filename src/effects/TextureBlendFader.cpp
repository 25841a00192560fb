#include "effects/TextureBlendFader.h"

#include "platform/drawing/Renderer.h"
#include "platform/objects/Time.h"

REGISTER_COMPONENT(TextureBlendFader)

void TextureBlendFader::SetStartTexture(std::shared_ptr<const Texture> texture)
{
    m_renderer->GetMaterial().SetMainTexture(std::move(texture));
}

void TextureBlendFader::FadeToTexture(std::shared_ptr<const Texture> targetTexture, float duration,
                                      std::function<void()> onComplete)
{
    StartSequence(Fade(std::move(targetTexture), duration, std::move(onComplete)));
}

Sequence TextureBlendFader::Fade(std::shared_ptr<const Texture> targetTexture, float duration,
                                 std::function<void()> onComplete)
{
    // One that still runs goes on, towards the new picture too.
    if (m_animating) co_await NextFrame();
    m_animating = true;
    Material& material = m_renderer->GetMaterial();
    material.SetTexture("_SecondaryTex", std::move(targetTexture));
    for (float blend = 0; blend < 1; blend += Time::Delta() / duration) {
        material.SetFloat("_Blend", blend);
        co_await NextFrame();
    }
    material.SetMainTexture(material.GetTexture("_SecondaryTex"));
    material.SetFloat("_Blend", 0);
    m_animating = false;
    if (onComplete) onComplete();
}
