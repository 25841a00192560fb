#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Random.h"

// How fast a clip plays: as authored, or a little different each time.
struct MinMax {
    bool Enabled = false;
    float Min = 0.9f;
    float Max = 1.1f;
    FIELDS(MinMax, Enabled, Min, Max)

    float Pick() const { return Enabled ? Random::Range(Min, Max) : 1; }
};
