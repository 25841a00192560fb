#pragma once

#include "boosters/effects/BaseEffect.h"
#include "platform/drawing/Material.h"
#include "platform/motion/Curve.h"

class BoardSquare;
class ParticleSystem;
class Sprite;
class Trail;

// Effects that show the new bonuses of squares. Actions have already changed what the squares are worth, but not their
// pictures.

// The base of effects that have the colours of a bonus.
class BonusColorEffect : public BaseEffect {
protected:
    struct Pair {
        Color inner;
        Color outer;
    };
    // Returns white for a square without a bonus.
    Pair GetColors(int32_t letterMultiplier, int32_t wordMultiplier) const;

private:
    // DL and TL: double and triple letter; DW and TW: double and triple word.
    Color DL_innerColor;
    Color DL_outerColor;
    Color TL_innerColor;
    Color TL_outerColor;
    Color DW_innerColor;
    Color DW_outerColor;
    Color TW_innerColor;
    Color TW_outerColor;
    PUBLISH(BonusColorEffect, BaseEffect, DL_innerColor, DL_outerColor, TL_innerColor, TL_outerColor, DW_innerColor,
            DW_outerColor, TW_innerColor, TW_outerColor)
};

// A bonus flows into its square, or out of it if `reverseAnimation`.
class BonusSpawnEffect : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::BonusSquare; }
    struct Settings {
        float duration;
        float glowDuration;
        float glowStrength = 0;
        bool reverseAnimation = false;
    };
    // Replaces the authored settings.
    void SetUp(const Settings& settings);

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Sequence Flow();
    Sequence Glow();

    Ref<BoardSquare> m_targetSquare;
    Ref<Sprite> m_sprite;
    std::shared_ptr<const Material> m_material;
    float m_duration = 0.5f;
    float m_glowDuration = 5;
    float m_glowStrength = 1;
    Curve m_glowSpeedCurve; // of the glow's texture
    Curve m_flowSpeedCurve; // how much of the bonus can be seen, 0 to 1
    bool reverseAnimation = false;
    float m_time = 0; // seconds since the start; moves the glow's texture
    PUBLISH(BonusSpawnEffect, BaseEffect, m_sprite, m_material, m_duration, m_glowDuration, m_glowStrength,
            m_glowSpeedCurve, m_flowSpeedCurve, reverseAnimation)
    SET_BY_BOOSTERS(BonusSpawnEffect, ("duration", m_duration), ("glowDuration", m_glowDuration),
                    ("glowStrength", m_glowStrength), ("glowSpeedCurve", m_glowSpeedCurve),
                    ("flowSpeedCurve", m_flowSpeedCurve))
};

// A drop in the colour of a bonus leaps to its new square.
class JumpingDropEffect : public BaseEffect {
public:
    void SetDropColor(Color color) { dropColor = color; }

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<Sprite> spriteRenderer;
    Ref<Trail> trailRenderer;
    Vector3 lastPosition{0, 0, 0}; // tells in which direction the drop flies
    Color dropColor;
    PUBLISH(JumpingDropEffect, BaseEffect, spriteRenderer, trailRenderer, dropColor)
    SET_BY_BOOSTERS(JumpingDropEffect, ("dropColor", dropColor))
};

// Splashes where a bonus arrives.
class BonusParticleSplashEffect : public BonusColorEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::BonusSquare; }

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<SceneObject> m_boardSquareTarget;
    Ref<ParticleSystem> m_particleSystem;
    Vector3 m_positionOffset{0, 0, 0};
    PUBLISH(BonusParticleSplashEffect, BonusColorEffect, m_particleSystem, m_positionOffset)
};

// Shows how a bonus moves to another square: starts the effects above, one after the other.
class BonusMoveEffect : public BonusColorEffect {
protected:
    void OnStart() override;

private:
    Sequence Move(Ref<SceneObject> from, Ref<BoardSquare> to, Color color);
    template <class T>
    T& Create(const T& original, SceneObject& target) const;

    Ref<BonusSpawnEffect> m_spawnEffect;
    Ref<JumpingDropEffect> m_dropMoveEffect;
    Ref<BonusParticleSplashEffect> m_particleSplashEffect;
    PUBLISH(BonusMoveEffect, BonusColorEffect, m_spawnEffect, m_dropMoveEffect, m_particleSplashEffect)
};
