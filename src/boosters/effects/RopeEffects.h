#pragma once

#include "boosters/effects/BaseEffect.h"

class CatmullRomSpline;

// Ropes, drawn as strips along curves.

// A rope that is thrown from the player's side towards the other one, waving.
class RopeEffect : public BaseEffect {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<CatmullRomSpline> m_spline;
    float m_duration = 0.9f;
    float m_length = 2.5f; // in segments of the curve
    float m_time = 0;
    PUBLISH(RopeEffect, BaseEffect, m_spline, m_duration, m_length)
    SET_BY_BOOSTERS(RopeEffect, ("duration", m_duration))
};

// A loop that is laid around its target and pulled tight.
class RopeKnotEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    Sequence Tie();

    Ref<CatmullRomSpline> m_spline;
    Vector2 m_size{1, 1}; // of the loop, relative to the target
    PUBLISH(RopeKnotEffect, BaseEffect, m_spline, m_size)
};
