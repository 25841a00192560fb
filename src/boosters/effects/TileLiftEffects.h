#pragma once

#include "boosters/effects/BaseEffect.h"

class ActiveLetterTile;

// Lifts tiles, holds them, and drops them back. An effect with the instance type `One` lifts all its targets; any other
// effect lifts only its first target.
class TileLiftEffect : public BaseEffect {
protected:
    void OnStart() override;
    // The sum of the two pauses is the same for all tiles: they rise one by one, but come down together.
    virtual void Animate(ActiveLetterTile& tile, float pauseBefore, float pauseAbove) {}

private:
    PUBLISH(TileLiftEffect, BaseEffect)
};

// The tile grows in two jerks while its score counts up to what it is worth now.
class TileGrowEffect : public TileLiftEffect {
protected:
    void Animate(ActiveLetterTile& tile, float pauseBefore, float pauseAbove) override;

private:
    PUBLISH(TileGrowEffect, TileLiftEffect)
};

// The tile floats up slowly, swaying, while its score counts up.
class TileAscendEffect : public TileLiftEffect {
protected:
    void Animate(ActiveLetterTile& tile, float pauseBefore, float pauseAbove) override;

private:
    Ref<SceneObject> m_particleEffect; // stays with the tile
    PUBLISH(TileAscendEffect, TileLiftEffect, m_particleEffect)
};

// The tile rises, and is slammed back onto its place.
class TileSlamEffect : public TileLiftEffect {
protected:
    void Animate(ActiveLetterTile& tile, float pauseBefore, float pauseAbove) override;

private:
    PUBLISH(TileSlamEffect, TileLiftEffect)
};

// Like `TileSlamEffect`, but the tile hovers for a while, as the booster's definition says.
class TileHooverAndSlamEffect : public TileLiftEffect {
protected:
    void Animate(ActiveLetterTile& tile, float pauseBefore, float pauseAbove) override;

private:
    float m_liftDuration = 0.5f;
    float m_hooverDuration = 1;
    float m_slamDuration = 0.5f;
    float m_hooverScale = 1.2f;
    Vector3 m_hooverOffset{0, 110, -100};
    Vector3 m_hooverMidOffset{0, 110, -100}; // passed on the way back
    bool m_applyHooverRotation = false;      // to the other player's tiles
    Vector3 m_hooverRotation{0, 0, 0};
    PUBLISH(TileHooverAndSlamEffect, TileLiftEffect)
    SET_BY_BOOSTERS(TileHooverAndSlamEffect, ("liftDuration", m_liftDuration), ("hooverDuration", m_hooverDuration),
                    ("slamDuration", m_slamDuration), ("hooverScale", m_hooverScale), ("hooverOffset", m_hooverOffset),
                    ("hooverMidOffset", m_hooverMidOffset), ("applyHooverRotation", m_applyHooverRotation),
                    ("hooverRotation", m_hooverRotation))
};
