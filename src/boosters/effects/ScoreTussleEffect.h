#pragma once

#include "boosters/effects/BaseEffect.h"
#include "platform/motion/Curve.h"

#include <cstddef>

class ActiveLetterTile;

// The points of tiles are tossed into the air, bounce there with sparks, and come back as what they are now.
class ScoreTussleEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    Sequence Toss(Ref<ActiveLetterTile> tile, size_t index);

    Curve m_lerpCurve;                    // the way there and back
    Curve m_tossBouceCurve;               // height above it
    std::vector<float> m_tossBounceTimes; // 0 … 1
    float m_minimumDuration = 2;          // in the air
    Ref<SceneObject> m_glowTemplate;      // follows the points
    Ref<SceneObject> m_sparkTemplate;
    PUBLISH(ScoreTussleEffect, BaseEffect, m_lerpCurve, m_tossBouceCurve, m_tossBounceTimes, m_minimumDuration,
            m_glowTemplate, m_sparkTemplate)
    PROPERTIES(ScoreTussleEffect, ("MinimumDuration", m_minimumDuration))
};
