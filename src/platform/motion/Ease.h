#pragma once

#include "platform/json/Record.h"

// How a movement spreads over its time.
enum class Ease {
    Linear,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InSine,
    OutSine,
    InOutSine,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce,
};
ENUMERATORS(Ease, Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuint, OutQuint, InOutQuint,
            InExpo, OutExpo, InOutExpo, InSine, OutSine, InOutSine, InBack, OutBack, InOutBack, InElastic, OutElastic,
            InOutElastic, InBounce, OutBounce, InOutBounce)

// How an elastic ease swings. The other eases ignore this.
struct Elastic {
    float amplitude = 1; // how strongly it swings past its end; at least 1
    float period = 0;    // seconds for one swing; 0: 0.3 of the duration
};

// Returns which fraction of the way is done after a fraction of the time. Both run from 0 to 1, but some eases go
// beyond that on their way. Only elastic eases need `duration`, in seconds.
float EaseAt(Ease ease, float fraction, float duration = 1, Elastic elastic = {});
