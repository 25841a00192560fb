/*
 * Works on UTF-8 text as bytes. Stepping, counting and shortening find characters by their first
 * bytes, so a letter and a separate combining accent count as two. `FillText` scans for braces and
 * lets `FillPlaceholder` decide whether what is between them is valid, while upper case and the
 * repair of bad bytes are left to ICU.
 */
#include "platform/text/Text.h"

#include <unicode/bytestream.h>
#include <unicode/casemap.h>
#include <unicode/stringoptions.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <charconv>
#include <optional>

namespace {

// In UTF-8, all bytes of a character except the first have the bits 10 at the top.
bool IsInsideCharacter(char byte) { return (byte & 0xC0) == 0x80; }

// `placeholder` is the text between the braces: "0" or "0:day;days". Returns nothing if it isn't valid.
std::optional<std::string> FillPlaceholder(std::string_view placeholder,
                                           std::initializer_list<std::string_view> arguments)
{
    size_t index = 0;
    const auto [after, error] = std::from_chars(placeholder.data(), placeholder.data() + placeholder.size(), index);
    // Text that doesn't start with a digit, as in "{}" or "{name}", ends here.
    if (error != std::errc() || index >= arguments.size()) return std::nullopt;
    const std::string argument(arguments.begin()[index]);
    placeholder.remove_prefix(static_cast<size_t>(after - placeholder.data()));
    if (placeholder.empty()) return argument;

    const size_t middle = placeholder.find(';');
    // The number is gone by now: "0:day;days" has become ":day;days", with `middle` at 4.
    if (placeholder[0] != ':' || middle == std::string_view::npos) return std::nullopt;
    const bool isOne = argument == "1" || argument == "+1" || argument == "-1";
    // Here "day" is the three bytes from 1, and "days" starts at 5. All arguments but these three,
    // "0" included, take the second form.
    return argument + " " + std::string(isOne ? placeholder.substr(1, middle - 1) : placeholder.substr(middle + 1));
}

} // namespace

std::string ToUpperCase(std::string_view text)
{
    std::string upper;
    icu::StringByteSink<std::string> sink(&upper, static_cast<int32_t>(text.size()));
    UErrorCode error = U_ZERO_ERROR;
    constexpr const char* NoLanguage = "";
    constexpr uint32_t NoOptions = 0;
    icu::CaseMap::utf8ToUpper(NoLanguage, NoOptions, {text.data(), static_cast<int32_t>(text.size())}, sink,
                              /*edits=*/nullptr, error);
    return U_SUCCESS(error) ? upper : std::string(text);
}

std::string ReplaceBadBytes(std::string_view text)
{
    std::string good;
    // `fromUTF8` replaces bad bytes by "�".
    return icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())}).toUTF8String(good);
}

std::string FillText(std::string_view format, std::initializer_list<std::string_view> arguments)
{
    std::string text;
    for (size_t at = 0; at < format.size(); ++at) {
        const size_t close = format[at] == '{' ? format.find('}', at) : std::string_view::npos;
        const auto filled = close == std::string_view::npos
                                ? std::nullopt
                                : FillPlaceholder(format.substr(at + 1, close - at - 1), arguments);
        if (filled) {
            text += *filled;
            // The loop then steps past the brace. Inserted text isn't scanned, so an argument that
            // contains "{1}" stays as it is.
            at = close;
        } else {
            // Copies only this one byte, so a valid placeholder further on is still found: in
            // "{x{0}", the "{0}" is filled.
            text += format[at];
        }
    }
    return text;
}

size_t NextCharacter(std::string_view text, size_t offset)
{
    if (offset >= text.size()) return text.size();
    do
        ++offset;
    while (offset < text.size() && IsInsideCharacter(text[offset]));
    return offset;
}

size_t PreviousCharacter(std::string_view text, size_t offset)
{
    if (offset == 0) return 0;
    do
        --offset;
    while (offset > 0 && IsInsideCharacter(text[offset]));
    return offset;
}

size_t CountCharacters(std::string_view text)
{
    // "größe" has 7 bytes, 2 of them inside characters, which gives 5.
    return text.size() - static_cast<size_t>(std::ranges::count_if(text, IsInsideCharacter));
}

std::string Shorten(std::string text, size_t longest, size_t kept)
{
    if (CountCharacters(text) <= longest) return text;
    size_t end = 0;
    // For "größe" and a `kept` of 3, `end` goes 1, 2, 4, as "ö" has two bytes. At the end of the
    // text it stays there, so a large `kept` does no harm.
    for (size_t i = 0; i < kept; ++i)
        end = NextCharacter(text, end);
    return text.substr(0, end) + "...";
}
