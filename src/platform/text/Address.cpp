#include "platform/text/Address.h"

std::string EscapeForAddress(std::string_view text)
{
    constexpr std::string_view Digits = "0123456789ABCDEF";
    std::string escaped;
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        if ((c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '.') {
            escaped += c;
        } else {
            escaped += '%';
            escaped += Digits[byte >> 4];
            escaped += Digits[byte & 15];
        }
    }
    return escaped;
}
