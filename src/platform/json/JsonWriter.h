#pragma once

#include "platform/json/JsonValue.h"

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

// Writes JSON text, without spaces, in the order of the calls:
//     JsonWriter json;
//     json.BeginObject().Name("userId").Integer(7).Name("premium").Null().EndObject();
class JsonWriter {
public:
    JsonWriter& BeginObject() { return Open('{'); }
    JsonWriter& EndObject() { return Close('}'); }
    JsonWriter& BeginArray() { return Open('['); }
    JsonWriter& EndArray() { return Close(']'); }
    JsonWriter& Name(std::string_view name);

    JsonWriter& Null() { return Raw("null"); }
    JsonWriter& Bool(bool value) { return Raw(value ? "true" : "false"); }
    JsonWriter& Integer(int64_t value) { return Raw(std::to_string(value)); }
    JsonWriter& Unsigned(uint64_t value) { return Raw(std::to_string(value)); }
    // Writes the shortest text that is read back as the same number; null for infinity, which JSON doesn't have.
    JsonWriter& Number(double value);
    JsonWriter& Number(float value);
    // Replaces bytes that aren't UTF-8: one bad name must not make a whole document unreadable.
    JsonWriter& Text(std::string_view value);
    JsonWriter& Value(const JsonValue& value);
    // Writes a text that is JSON already.
    JsonWriter& Raw(std::string_view json);

    const std::string& Result() const { return m_text; }
    std::string Take() { return std::move(m_text); } // the result; leaves the writer without it

private:
    JsonWriter& Open(char bracket);
    JsonWriter& Close(char bracket);
    void Separate();
    void Quote(std::string_view text);

    std::string m_text;
    bool m_needsComma = false;
};
