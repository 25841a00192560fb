#pragma once

#include <optional>
#include <string>
#include <string_view>

// Bytes as text. Throughout `crypto` and `net` bytes are held in strings.

enum class HexCase { Lower, Upper };
std::string ToHex(std::string_view bytes, HexCase digits = HexCase::Lower);
// Empty on anything but pairs of digits.
std::optional<std::string> FromHex(std::string_view text);

std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);
