/*
 * Turns bytes held in strings into hex or Base64 text and back, without shared state. Hex is
 * worked out digit by digit here, while Base64 goes through OpenSSL's block functions, with
 * stricter checks before decoding. Both decoders return an empty optional for malformed text,
 * never a partial result.
 */
#include "platform/crypto/Encoding.h"

#include <openssl/evp.h>

#include <algorithm>

std::string ToHex(std::string_view bytes, HexCase letterCase)
{
    const char* const alphabet = letterCase == HexCase::Upper ? "0123456789ABCDEF" : "0123456789abcdef";
    std::string text;
    text.reserve(bytes.size() * 2);
    // Unsigned, as a negative `char` would index before the alphabet. 0xE9 gives 14 and 9, so
    // "e9".
    for (const unsigned char byte : bytes) {
        text += alphabet[byte >> 4];
        text += alphabet[byte & 15];
    }
    return text;
}

std::optional<std::string> FromHex(std::string_view text)
{
    if (text.size() % 2 != 0) return {};
    const auto digit = [](char character) {
        if (character >= '0' && character <= '9') return character - '0';
        if (character >= 'a' && character <= 'f') return character - 'a' + 10;
        if (character >= 'A' && character <= 'F') return character - 'A' + 10;
        return -1;
    };
    std::string bytes;
    for (size_t index = 0; index < text.size(); index += 2) {
        const int high = digit(text[index]);
        const int low = digit(text[index + 1]);
        // One bad digit discards the bytes decoded so far.
        if (high < 0 || low < 0) return {};
        bytes += static_cast<char>(high * 16 + low);
    }
    return bytes;
}

std::string ToBase64(std::string_view bytes)
{
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0'); // one more for the end mark
    // The returned length leaves out the end mark, so resizing drops it: 4 bytes need room for 9
    // characters and give 8.
    text.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size())));
    return text;
}

std::optional<std::string> FromBase64(std::string_view text)
{
    // The library ignores spaces and accepts padding anywhere. Several texts could then mean the same bytes.
    const size_t digitCount = text.find_last_not_of('=') + 1; // 0 if there are no digits, as `npos` + 1 is 0
    const size_t padding = text.size() - digitCount;
    const auto isBase64Digit = [](unsigned char character) {
        return std::isalnum(character) || character == '+' || character == '/';
    };
    if (text.size() % 4 != 0 || padding > 2 || !std::ranges::all_of(text.substr(0, digitCount), isBase64Digit))
        return {};
    std::string bytes(text.size() / 4 * 3, '\0');
    const int size =
        EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                        reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
    if (size < 0) return {};
    // The decoder counts padding as zero bytes. "TQ==" gives 3 bytes, and without the 2 for
    // padding only "M" remains.
    bytes.resize(size - padding);
    return bytes;
}
