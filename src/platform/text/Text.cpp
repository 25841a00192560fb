#include "platform/text/Text.h"

#include <unicode/bytestream.h>
#include <unicode/casemap.h>
#include <unicode/stringoptions.h>

#include <algorithm>
#include <charconv>

namespace {

bool IsInsideCharacter(char byte) { return (byte & 0xC0) == 0x80; }

} // namespace

std::string ToUpperCase(std::string_view text)
{
    std::string upper;
    icu::StringByteSink<std::string> sink(&upper, static_cast<int32_t>(text.size()));
    UErrorCode error = U_ZERO_ERROR;
    icu::CaseMap::utf8ToUpper("", 0, {text.data(), static_cast<int32_t>(text.size())}, sink, nullptr, error);
    return U_SUCCESS(error) ? upper : std::string(text);
}

std::string FillText(std::string_view format, std::initializer_list<std::string_view> arguments)
{
    std::string text;
    const char* end = format.data() + format.size();
    for (size_t at = 0; at < format.size(); ++at) {
        if (format[at] == '{') {
            size_t index = 0;
            const auto [after, error] = std::from_chars(format.data() + at + 1, end, index);
            if (error == std::errc() && after != end && *after == '}' && index < arguments.size()) {
                text += arguments.begin()[index];
                at = static_cast<size_t>(after - format.data());
                continue;
            }
        }
        text += format[at];
    }
    return text;
}

size_t NextCharacter(std::string_view text, size_t place)
{
    if (place >= text.size()) return text.size();
    do
        ++place;
    while (place < text.size() && IsInsideCharacter(text[place]));
    return place;
}

size_t PreviousCharacter(std::string_view text, size_t place)
{
    if (place == 0) return 0;
    do
        --place;
    while (place > 0 && IsInsideCharacter(text[place]));
    return place;
}

size_t CountCharacters(std::string_view text)
{
    return text.size() - static_cast<size_t>(std::ranges::count_if(text, IsInsideCharacter));
}
