#pragma once

#include <cstdint>
#include <string>
#include <string_view>

class CommonHelper {
public:
    // Whether the player hasn't finished the tutorial yet.
    static bool IsTutorial();
    // How many introduction matches the player has yet to play.
    static int32_t IntroMatchCount();
    // Milliseconds since 1970 by the server's clock; by the device's until the server has told its own.
    static int64_t GetCurrentServerTime();
    // The same in ticks, as the player's document counts time.
    static int64_t GetCurrentServerTicks();
    // Converts a time to the player's local time, with the UTC offset that holds at that moment.
    static int64_t TimestampInMilliSecondsLocalTime(int64_t milliseconds);
    static int64_t GetLocalOffset(int64_t milliseconds);
    // What players call the currency; empty for an unknown one.
    static std::string GetCurrencyString(std::string_view currencyId);
};
