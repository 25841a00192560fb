#include "platform/json/JsonWriter.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

template <typename T>
std::string ShortestText(T value)
{
    if (!std::isfinite(value)) return "null";
    char buffer[64];
    std::string text(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
    // A whole number gets a decimal point, so that it is read back as a floating-point number.
    if (text.find_first_of(".e") == text.npos) text += ".0";
    return text;
}

// Whether a character is written as it is. Any byte beyond ASCII is not, since it may be no valid UTF-8.
bool IsPlain(unsigned char character)
{
    return character >= ' ' && character < 0x7f && character != '"' && character != '\\';
}

} // namespace

JsonWriter& JsonWriter::Name(std::string_view name)
{
    Separate();
    Quote(name);
    m_text += ':';
    m_needsComma = false;
    return *this;
}

JsonWriter& JsonWriter::Number(double value) { return Raw(ShortestText(value)); }
JsonWriter& JsonWriter::Number(float value) { return Raw(ShortestText(value)); }

JsonWriter& JsonWriter::Text(std::string_view value)
{
    Separate();
    Quote(value);
    return *this;
}

JsonWriter& JsonWriter::Value(const JsonValue& value)
{
    if (value.IsObject()) {
        BeginObject();
        for (size_t index = 0; index < value.Size(); ++index)
            Name(value.Name(index)).Value(value[index]);
        return EndObject();
    }
    if (value.IsArray()) {
        BeginArray();
        for (size_t index = 0; index < value.Size(); ++index)
            Value(value[index]);
        return EndArray();
    }
    if (value.IsText()) return Text(value.AsText());
    if (value.IsBool()) return Bool(value.AsBool());
    if (value.IsInteger()) {
        const uint64_t positive = value.AsUnsigned(); // 0 for a negative number
        return positive > 0 ? Unsigned(positive) : Integer(value.AsInteger());
    }
    return value.IsNumber() ? Number(value.AsNumber()) : Null();
}

JsonWriter& JsonWriter::Raw(std::string_view json)
{
    Separate();
    m_text += json;
    return *this;
}

JsonWriter& JsonWriter::Open(char bracket)
{
    Separate();
    m_text += bracket;
    m_needsComma = false;
    return *this;
}

JsonWriter& JsonWriter::Close(char bracket)
{
    m_text += bracket;
    m_needsComma = true;
    return *this;
}

void JsonWriter::Separate()
{
    if (m_needsComma) m_text += ',';
    m_needsComma = true;
}

void JsonWriter::Quote(std::string_view text)
{
    if (std::ranges::all_of(text, IsPlain)) {
        m_text += '"';
        m_text += text;
        m_text += '"';
        return;
    }
    constexpr int OnOneLine = -1;
    m_text +=
        nlohmann::json(text).dump(OnOneLine, ' ', /*ensure_ascii=*/false, nlohmann::json::error_handler_t::replace);
}
