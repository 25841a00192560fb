/*
 * Percent-encodes byte by byte, so a character outside ASCII becomes several escapes: "é" gives
 * "%c3%a9".
 */
#include "platform/text/Address.h"

std::string EscapeForAddress(std::string_view text)
{
    constexpr std::string_view Kept = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~*()";
    constexpr std::string_view Digits = "0123456789abcdef";
    std::string escaped;
    for (const char c : text) {
        // A negative `char` would give a wrong index into `Digits`.
        const auto byte = static_cast<unsigned char>(c);
        if (Kept.find(c) != Kept.npos)
            escaped += c;
        else
            (escaped += '%').append({Digits[byte >> 4], Digits[byte & 15]});
    }
    return escaped;
}
