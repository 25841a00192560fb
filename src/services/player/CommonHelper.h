#pragma once

#include <cstdint>

class CommonHelper {
public:
    // Whether the player has yet to play it.
    static bool IsTutorial();
    // Introduction matches played.
    static int32_t IntroMatchCount();
    // Milliseconds since 1970 by the server's clock; by the device's until the server has told its own.
    static int64_t GetCurrentServerTime();
};
