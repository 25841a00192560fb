#pragma once

#include "boosters/effects/BaseEffect.h"

class Renderer;

// Simple effects that get their looks from their template.

// A glow of three seconds on a tile that is discarded unless it is played in time.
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
    SET_BY_BOOSTERS(GlowEffect, ("scale", m_scale), ("innerColor", m_innerColor), ("outerColor", m_outerColor))
};

// A picture with a moving texture, in the place that its template gives it.
class GeneralGlowEffect : public BaseEffect {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<Renderer> m_meshRenderer;
    Color m_innerColor, m_outerColor;
    float m_speedX = 0, m_speedY = 0; // of the texture, per second
    float m_lifetime = 2;             // seconds

    float m_time = 0;
    PUBLISH(GeneralGlowEffect, BaseEffect, m_meshRenderer, m_innerColor, m_outerColor, m_speedX, m_speedY, m_lifetime)
    SET_BY_BOOSTERS(GeneralGlowEffect, ("innerColor", m_innerColor), ("outerColor", m_outerColor), ("speedX", m_speedX),
                    ("speedY", m_speedY))
};

// Follows its target with whatever its template contains.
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
