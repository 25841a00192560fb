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

// An elastic ease swings past its end by up to `amplitude` (at least 1) of the way, once in `period` seconds; 0 stands
// for 0.3 of the duration. The other eases have no use for them.
struct Elastic {
    float amplitude = 1;
    float period = 0;
};

// How much of the way is done after that fraction of the time: from 0 to 1, beyond it where the ease overshoots.
float EaseAt(Ease ease, float fraction, float duration = 1, Elastic elastic = {});
