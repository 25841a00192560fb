#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Dates as people write them. Numbers are milliseconds since 1970, and written dates carry no time zone: the caller
// must know which one they mean.

// "2026-07-01T18:00:00", "2026-07-01 18:00:00", "07/01/2026 18:00:00", or the day alone. None for what is no such date.
std::optional<int64_t> ReadDate(std::string_view text);

int32_t YearOf(int64_t date);

// "EEE, dd MMM, HH:mm" becomes "Sun, 28 Dec, 19:04", in the language of the locale ("sv", "en_US"). The letters are
// ICU's.
std::string FormatDate(int64_t date, const char* pattern, const std::string& locale);

// The usual short form in the language of the locale: "Mon", or "mån" for "sv_SE".
std::string ShortWeekday(int64_t date, const std::string& locale);
