#pragma once

#include "boosters/effects/BaseEffect.h"
#include "platform/motion/Curve.h"

class MeshRenderer;
class ParticleSystem;
class Renderer;
class Sprite;

// Effects that come down on a target from above. They look the same on both devices.

// A shape of light that stands on its foot and widens towards the top.
struct BeamShape {
    float width = 50; // half of the foot
    float length = 450;
    float topZ = -400;
    float topTaper = 3; // width of the top relative to the foot

    void Build(MeshRenderer& renderer) const;
    // Returns the angle at which a beam at `x` leans, in degrees. Beams spread apart towards their tops.
    static float LeanAt(float x) { return -0.1f * x; }
};

// A beam of light. A bright front runs down the beam to the target.
class TargetBeamEffect : public BaseEffect {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Sequence Shine();

    Ref<MeshRenderer> m_meshRenderer;
    Ref<Renderer> m_beamFrontMeshRenderer;
    Ref<ParticleSystem> m_particleSystem;
    float m_duration = 0.25f; // until the front arrives
    Curve m_fadeCurve;        // the beam's brightness in the second after the front has arrived
    float m_beamWidth = 25, m_beamLength = 1300, m_beamTopZ = -400, m_topTaper = 3.5f;

    Vector3 beamFrontStartPosition{0, 0, 0}, beamFrontEndPosition{0, 0, 0};
    float m_totalTime = 0;
    float m_startTextureOffset = 0;
    PUBLISH(TargetBeamEffect, BaseEffect, m_meshRenderer, m_beamFrontMeshRenderer, m_particleSystem, m_duration,
            m_fadeCurve, m_beamWidth, m_beamLength, m_beamTopZ, m_topTaper)
    SET_BY_BOOSTERS(TargetBeamEffect, ("duration", m_duration), ("fadeCurve", m_fadeCurve))
};

// A coloured beam. Screens outside matches use it without a target, by `ManualStart`.
class TargetHealingBeamEffect : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::DiscardIfInHand; }

    // Starts a beam without a target: straight up, and in front of everything. When it is over, the object is only
    // deactivated, so that it can be started again.
    void ManualStart(float topTaper);
    void SetColors(Color inner, Color outer)
    {
        m_innerColor = inner;
        m_outerColor = outer;
    }

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void CreateMesh();
    void Begin();
    Sequence ExecuteAnimation();

    Ref<MeshRenderer> m_meshRenderer;
    float m_duration = 0.25f;
    Curve m_fadeCurve;
    Color m_innerColor, m_outerColor;
    bool m_useTargetForDirection = true; // leans as beams do at the target's place, otherwise by `m_direction`
    bool m_parentToTile = false;         // becomes a child of the tile, otherwise only follows the tile
    Vector3 m_direction{0, 0, 0};        // in degrees
    float m_beamWidth = 50, m_beamLength = 450, m_beamTopZ = -400, m_topTaper = 3;
    bool m_destroyWhenComplete = true;

    float m_totalTime = 0;
    float m_startTextureOffset = 0;
    PUBLISH(TargetHealingBeamEffect, BaseEffect, m_meshRenderer, m_duration, m_fadeCurve, m_innerColor, m_outerColor,
            m_useTargetForDirection, m_parentToTile, m_direction, m_beamWidth, m_beamLength, m_beamTopZ, m_topTaper,
            m_destroyWhenComplete)
    SET_BY_BOOSTERS(TargetHealingBeamEffect, ("duration", m_duration), ("fadeCurve", m_fadeCurve),
                    ("innerColor", m_innerColor), ("direction", m_direction), ("outerColor", m_outerColor))
};

// A burning rock flies in and flares up.
class TargetMeteorEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    Sequence Fall(Vector3 endPosition);

    Ref<Sprite> m_spriteRenderer;
    Ref<ParticleSystem> m_smokeSystem;
    Ref<Sprite> m_flare;
    float m_duration = 0.35f;
    PUBLISH(TargetMeteorEffect, BaseEffect, m_spriteRenderer, m_smokeSystem, m_flare, m_duration)
    SET_BY_BOOSTERS(TargetMeteorEffect, ("duration", m_duration))
};

// Lightning strikes, and flickers until it has faded.
class LightningBoltEffect : public BaseEffect {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void Build(float jitter);
    Sequence Fade();

    Ref<MeshRenderer> m_meshRenderer;
    float m_duration = 1;
    Curve m_alphaCurve;
    float m_beamWidth = 50, m_beamLength = 1200, m_beamTopZ = -400;
    float m_topTaper = 6; // the top is wider than the foot by so many widths of the foot
    int32_t m_segments = 10;
    int counter = 0; // frames since the bolt last changed its shape
    PUBLISH(LightningBoltEffect, BaseEffect, m_meshRenderer, m_duration, m_alphaCurve, m_beamWidth, m_beamLength,
            m_beamTopZ, m_topTaper, m_segments)
};
