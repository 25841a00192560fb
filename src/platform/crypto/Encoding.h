#pragma once

#include <optional>
#include <string>
#include <string_view>

// Bytes as text and back. In `crypto` and `net`, bytes are held in strings.

enum class HexCase { Lower, Upper };
std::string ToHex(std::string_view bytes, HexCase letterCase = HexCase::Lower);
// Returns nothing unless the text consists of pairs of hex digits, in either case.
std::optional<std::string> FromHex(std::string_view text);

std::string ToBase64(std::string_view bytes);
// Returns nothing if the text has other characters, or padding in a wrong place.
std::optional<std::string> FromBase64(std::string_view text);
