#pragma once

#include "platform/objects/Component.h"

#include <vector>

class Renderer;
class Sprite;
class TextMesh;

// Lets one animated number fade many sprites and texts.
class AnimateDetailAlpha : public Component {
public:
    void SetAlpha(float alpha);
    // Multiplies the alpha. Takes effect with the next change of the alpha itself.
    void SetDetailAlpha(float alpha);

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    float m_alpha = 1;      // what clips animate
    float m_startAlpha = 0; // `m_alpha` each time the object appears
    std::vector<Ref<Sprite>> m_sprites;
    std::vector<Ref<TextMesh>> m_textMeshes;
    std::vector<Ref<Renderer>> m_tintRenderers; // whose material has a "_Tint"
    float m_detailAlpha = 1;
    float m_alphaLastFrame = -999;
    PUBLISH(AnimateDetailAlpha, Component, m_alpha, m_startAlpha, m_sprites, m_textMeshes, m_tintRenderers,
            m_detailAlpha)
};
