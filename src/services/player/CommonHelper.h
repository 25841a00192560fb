#pragma once

#include <cstdint>
#include <string>
#include <string_view>

class CommonHelper {
public:
    // Whether the player has yet to play it.
    static bool IsTutorial();
    // Introduction matches played.
    static int32_t IntroMatchCount();
    // Milliseconds since 1970 by the server's clock; by the device's until the server has told its own.
    static int64_t GetCurrentServerTime();
    // The same as the player's document counts it.
    static int64_t GetCurrentServerTicks();
    // The same moment as a clock on the player's wall shows it, with the offset that holds there at that time.
    static int64_t TimestampInMilliSecondsLocalTime(int64_t milliseconds);
    static int64_t GetLocalOffset(int64_t milliseconds);
    // What players call the currency; empty for an unknown one.
    static std::string GetCurrencyString(std::string_view currencyId);
};
