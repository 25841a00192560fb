#pragma once

#include "platform/objects/WorldValue.h"

class KestrinUtils {
public:
    // Auto play: the game plays match after match by itself, for tests. Only the debug menu starts it, and nothing
    // stops it.
    static bool IsAutoPlayOn() { return *s_isAutoPlayOn; }
    static void StartAutoPlay() { *s_isAutoPlayOn = true; }

private:
    static inline const WorldValue<bool> s_isAutoPlayOn{false};
};
