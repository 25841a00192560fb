#pragma once

#include "platform/objects/WorldValue.h"

class KestrinUtils {
public:
    // Whether the game plays match after match by itself. Started from the debug menu, which production builds haven't
    // got, and never stopped.
    static bool IsAutoPlayOn() { return *s_isAutoPlayOn; }
    static void StartAutoPlay() { *s_isAutoPlayOn = true; }

private:
    static inline const WorldValue<bool> s_isAutoPlayOn{false};
};
