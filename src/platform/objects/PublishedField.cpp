/*
 * Turns the JSON of published fields into vectors, colours and asset names, and throws a JsonError
 * if the shape is wrong. The vector overloads and the list form of a colour share ReadVector,
 * which writes into the caller's value number by number.
 */
#include "platform/objects/PublishedField.h"

#include <charconv>

namespace {

template <class Vector>
void ReadVector(const JsonValue& json, Vector& value)
{
    constexpr auto Length = static_cast<size_t>(Vector::length());
    // So [5, 7] is enough for a Vector3, and leaves its z as it was.
    constexpr size_t Required = std::min<size_t>(Length, 2); // numbers after these may be left out
    if (!json.IsArray() || json.Size() > Length || json.Size() < Required)
        throw JsonError(json, "expects a list of " + std::to_string(Length) + " numbers");
    for (size_t i = 0; i < json.Size(); ++i)
        ReadValue(json[i], value[static_cast<int>(i)]);
}

} // namespace

void ReadValue(const JsonValue& json, Vector2& value) { ReadVector(json, value); }
void ReadValue(const JsonValue& json, Vector3& value) { ReadVector(json, value); }
void ReadValue(const JsonValue& json, Vector4& value) { ReadVector(json, value); }

void ReadValue(const JsonValue& json, Color& value)
{
    if (json.IsText()) {
        const std::string_view digits = json.AsText();
        uint32_t number = 0;
        const auto [end, fault] = std::from_chars(digits.data(), digits.data() + digits.size(), number, /*base=*/16);
        // from_chars stops at the first character that isn't a hex digit, so `end` reveals
        // trailing text.
        if (fault != std::errc() || end != digits.data() + digits.size() || (digits.size() != 6 && digits.size() != 8))
            throw JsonError(json, "expects a colour of six or eight hex digits");
        // "F8EDD580" gives the colour F8EDD5 and alpha 0x80 / 255, about 0.5.
        value = digits.size() == 6 ? Color::Hex(number) : Color::Hex(number >> 8).WithAlpha((number & 255) / 255.0f);
        return;
    }
    // Starts with ones, so that a list without alpha is opaque.
    Vector4 parts(1);
    ReadVector(json, parts);
    value = {parts.x, parts.y, parts.z, parts.w};
}

std::string_view ReadAssetName(const JsonValue& json, std::string_view prefix)
{
    const std::string_view text = json.AsText();
    // The size test keeps the index after it in range, and also rejects "clip:" without a name.
    if (!text.starts_with(prefix) || text.size() <= prefix.size() + 1 || text[prefix.size()] != ':')
        throw JsonError(json, "expects \"" + std::string(prefix) + ":NAME\"");
    return text.substr(prefix.size() + 1);
}
