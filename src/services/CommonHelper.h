#pragma once

#include <cstdint>

class CommonHelper {
public:
    // Whether the player has yet to play it.
    static bool IsTutorial();
    // Introduction matches played.
    static int32_t IntroMatchCount();
};
