#pragma once

#include "boosters/effects/BaseEffect.h"
#include "platform/motion/Curve.h"

#include <cstddef>

class ActiveLetterTile;

// Tosses the points of tiles into the air, where they bounce with sparks. They come back with their new values.
class ScoreTussleEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    Sequence Toss(Ref<ActiveLetterTile> tile, size_t index);

    Curve m_lerpCurve;                    // how far the points are on their way up, and then on their way back
    Curve m_tossBouceCurve;               // height of the bounces above the way up, 0 … 1
    std::vector<float> m_tossBounceTimes; // as parts of the time in the air, 0 … 1
    float m_minimumDuration = 2;          // time in the air, in seconds
    Ref<SceneObject> m_glowTemplate;      // follows the points
    Ref<SceneObject> m_sparkTemplate;
    PUBLISH(ScoreTussleEffect, BaseEffect, m_lerpCurve, m_tossBouceCurve, m_tossBounceTimes, m_minimumDuration,
            m_glowTemplate, m_sparkTemplate)
    SET_BY_BOOSTERS(ScoreTussleEffect, ("MinimumDuration", m_minimumDuration))
};
