#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"
#include "platform/objects/Operations.h"

#include <vector>

// A streak that carries points from a tile to its player's score.
class ScoreTrail : public Component {
public:
    void SetupTrail(const Transform& target, float duration);
    // Flies to the target of `SetupTrail`, then destroys the object. Called by the trail's clip.
    void StartTrail();

private:
    float m_bend = 200;          // the largest distance from the straight line, to either side
    std::vector<Vector3> m_path; // without the starting point
    float m_trailDuration = 0;
    PUBLISH(ScoreTrail, Component, m_bend)
    OPERATIONS(Component, StartTrail)
};
