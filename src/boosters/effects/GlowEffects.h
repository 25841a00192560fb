#pragma once

#include "boosters/effects/BaseEffect.h"

class Renderer;

// A piece of the template's looks that stays on a target.

// Lies on a tile that won't last, for three seconds.
class GlowEffect : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::DiscardIfInHand; }

protected:
    void OnStart() override;
    void OnUpdate() override { Follow(); }

private:
    void Follow();

    Ref<Renderer> m_meshRenderer;
    float m_scale = 1;
    Color m_innerColor, m_outerColor;
    PUBLISH(GlowEffect, BaseEffect, m_meshRenderer, m_scale, m_innerColor, m_outerColor)
    PROPERTIES(GlowEffect, ("scale", m_scale), ("innerColor", m_innerColor), ("outerColor", m_outerColor))
};

// A picture that moves within itself, where its template has put it.
class GeneralGlowEffect : public BaseEffect {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<Renderer> m_meshRenderer;
    Color m_innerColor, m_outerColor;
    float m_speedX = 0, m_speedY = 0;
    float m_lifetime = 2;

    float m_time = 0;
    PUBLISH(GeneralGlowEffect, BaseEffect, m_meshRenderer, m_innerColor, m_outerColor, m_speedX, m_speedY, m_lifetime)
    PROPERTIES(GeneralGlowEffect, ("innerColor", m_innerColor), ("outerColor", m_outerColor), ("speedX", m_speedX),
               ("speedY", m_speedY))
};

// Keeps whatever its template shows on its target.
class GeneralTargetEffect : public BaseEffect {
protected:
    void OnStart() override;
    void OnUpdate() override { Follow(); }

private:
    void Follow();

    Vector3 m_positionOffset{0, 0, 0};
    float m_lifetime = 2;
    PUBLISH(GeneralTargetEffect, BaseEffect, m_positionOffset, m_lifetime)
};
