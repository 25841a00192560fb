#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// What many rooms ask for: how far a new player has come, the server's time, and names of currencies.
class CommonHelper {
public:
    // Whether the player hasn't finished the tutorial yet.
    static bool IsTutorial();
    // How many introduction matches the player has yet to play.
    static int32_t IntroMatchCount();
    // The server's time, in milliseconds since 1970. The device's time until the server's settings have come.
    static int64_t GetCurrentServerTime();
    // The same time in ticks of 100 nanoseconds since the year 1, as in the player's document.
    static int64_t GetCurrentServerTicks();
    // Converts a UTC time to the player's local time.
    static int64_t TimestampInMilliSecondsLocalTime(int64_t milliseconds);
    // The local time's offset from UTC at the given UTC time. All in milliseconds.
    static int64_t GetLocalOffset(int64_t milliseconds);
    // The currency's name in the player's language; empty for an unknown currency.
    static std::string GetCurrencyString(std::string_view currencyId);
};
