#pragma once

#include "platform/crypto/Crypto.h"

#include <cstddef>
#include <string>
#include <string_view>

// Returns a random code for players to type. It has no characters that are easily mistaken for another, such as 0 and
// o.
inline std::string RandomTypedCode(size_t length)
{
    constexpr std::string_view Characters = "abcdefghijkmnpqrstuvwxyz23456789";
    std::string code;
    for (const unsigned char byte : Crypto::RandomBytes(length))
        code += Characters[byte % Characters.size()];
    return code;
}
