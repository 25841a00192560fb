#pragma once

#include "platform/crypto/Crypto.h"

#include <cstddef>
#include <string>
#include <string_view>

// A random code that players type: none of its letters and digits is taken for another.
inline std::string RandomTypedCode(size_t length)
{
    constexpr std::string_view Characters = "abcdefghijkmnpqrstuvwxyz23456789";
    std::string code;
    for (const unsigned char byte : Crypto::RandomBytes(length))
        code += Characters[byte % Characters.size()];
    return code;
}
