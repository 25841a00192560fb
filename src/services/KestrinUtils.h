#pragma once

#include "platform/objects/WorldValue.h"

class KestrinUtils {
public:
    // The game plays with nobody there. Begun in the debug menu, which production builds haven't got, and ended with
    // the game.
    static bool IsAutoPlayOn() { return *s_isAutoPlayOn; }
    static void StartAutoPlay() { s_isAutoPlayOn = true; }

private:
    static inline const WorldValue<bool> s_isAutoPlayOn{false};
};
