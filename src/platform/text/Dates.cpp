/*
 * Converts between texts and milliseconds, reckoning in GMT in both directions so that the
 * machine's time zone has no influence. Reading tries fixed formats in turn, and writing leaves
 * the pattern to ICU.
 */
#include "platform/text/Dates.h"

#include <unicode/smpdtfmt.h>

#include <chrono>
#include <ctime>
#include <iomanip>
#include <locale>
#include <memory>
#include <sstream>

std::optional<int64_t> ReadDate(std::string_view text)
{
    for (const char* format :
         {"%Y-%m-%dT%H:%M:%S", "%Y-%m-%d %H:%M:%S", "%Y-%m-%dT%H:%M", "%Y-%m-%d", "%m/%d/%Y %H:%M:%S", "%m/%d/%Y"}) {
        std::istringstream stream{std::string(text)};
        stream.imbue(std::locale::classic());
        std::tm parts = {};
        // The format must use up the whole text; otherwise "%Y-%m-%d" would accept a longer text
        // and lose its time.
        if (!(stream >> std::get_time(&parts, format)) || stream.peek() != std::char_traits<char>::eof()) continue;
        // A copy, because `timegm` corrects `parts` in place: 2026-02-30 becomes March 2, and 2
        // differs from 30.
        const std::tm written = parts;
        const std::time_t seconds = timegm(&parts);
        // `timegm` turns the 30th of February into a day in March: such a date isn't valid.
        if (parts.tm_mday == written.tm_mday) return seconds * int64_t{1000};
    }
    return {};
}

int32_t YearOf(int64_t date)
{
    const std::chrono::sys_time<std::chrono::milliseconds> time{std::chrono::milliseconds(date)};
    // `floor` also rounds dates before 1970 down: -1 belongs to 1969.
    return static_cast<int32_t>(std::chrono::year_month_day(std::chrono::floor<std::chrono::days>(time)).year());
}

std::string FormatDate(int64_t date, const char* pattern, const std::string& locale)
{
    UErrorCode error = U_ZERO_ERROR;
    icu::SimpleDateFormat format(pattern, icu::Locale(locale.c_str()), error);
    format.setTimeZone(*icu::TimeZone::getGMT());
    icu::UnicodeString written;
    // After an ICU error, the result is empty.
    if (U_SUCCESS(error)) format.format(static_cast<UDate>(date), written);
    std::string text;
    return written.toUTF8String(text);
}

std::string ShortWeekday(int64_t date, const std::string& locale) { return FormatDate(date, "EEE", locale); }
