#pragma once

#include "platform/objects/Math.h"

class SceneObject;

// Coins, gems or bolts that fly in a swarm from one place of the world to another, above whatever is on the screen.
struct FlyingIcons {
    const SceneObject& icon; // one of them, with sparks below it
    int amount = 0;
    float duration = 1;      // seconds for a flight as long as the screen is high
    float variation = 0.25f; // the part of `duration` by which each icon's time may differ
    bool whirl = false;

    // They end with `parent`. Returns the seconds until the swarm has arrived; 0 for none.
    float Fly(SceneObject& parent, Vector3 from, Vector3 to) const;

    // It has arrived: only its sparks stay for a moment.
    static void Land(SceneObject& icon);
};
