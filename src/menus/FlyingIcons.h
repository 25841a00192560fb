#pragma once

#include "platform/objects/Math.h"

class SceneObject;

// Coins, gems or bolts that fly in a swarm from one position in the world to another, in front of everything else.
struct FlyingIcons {
    const SceneObject& icon; // the template of a single icon; a child may show sparks
    int amount = 0;
    float duration = 1;      // seconds for a flight as long as the screen is high
    float variation = 0.25f; // by what part each icon's flight may be longer or shorter
    bool rotates = false;    // the icons tumble as they fly

    // Starts the flight. The icons become children of `parent`. Returns about how many seconds the flight takes; 0 if
    // there are no icons.
    float Fly(SceneObject& parent, Vector3 from, Vector3 to) const;

    // Removes an icon that has arrived. Its sparks fade out first.
    static void Land(SceneObject& icon);
};
