#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Dates as texts and as numbers, which are milliseconds since 1970. These functions know no time zones: a text in local
// time gives a number in local time, and the other way round.

// Reads "2026-07-01T18:00:00", "2026-07-01 18:00:00", "07/01/2026 18:00:00", or the day alone. Returns nothing if the
// text is no such date.
std::optional<int64_t> ReadDate(std::string_view text);

int32_t YearOf(int64_t date);

// The pattern "EEE, dd MMM, HH:mm" gives "Sun, 28 Dec, 19:04", in the language of the locale ("sv", "en_US"). Its
// letters are those of ICU's date formats.
std::string FormatDate(int64_t date, const char* pattern, const std::string& locale);

// The usual short form in the language of the locale: "Mon", or "mån" for "sv_SE".
std::string ShortWeekday(int64_t date, const std::string& locale);
