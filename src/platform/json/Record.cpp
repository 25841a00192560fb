#include "platform/json/Record.h"

namespace {

// Some servers send numbers as texts, such as "12". Returns false if the JSON isn't such a text.
template <typename T>
bool ReadNumberText(const JsonValue& json, T& value)
{
    const std::string_view text = json.AsText();
    if (text.empty()) return false;
    const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), value);
    return fault == std::errc() && end == text.data() + text.size();
}

} // namespace

// In the functions below, null and an absent member leave the value as it is.

void ReadNumber(const JsonValue& json, int64_t& value)
{
    if (json.IsNull() || ReadNumberText(json, value)) return;
    value = json.AsInteger(1); // a 1 may be the fallback: then the next call returns its own, 2
    if (value == 1 && json.AsInteger(2) == 2) throw JsonError(json, "expects a whole number");
}

void ReadNumber(const JsonValue& json, uint64_t& value)
{
    if (json.IsNull() || ReadNumberText(json, value)) return;
    value = json.AsUnsigned(1); // as above
    if (value == 1 && json.AsUnsigned(2) == 2) throw JsonError(json, "expects a whole number that is not negative");
}

void ReadNumber(const JsonValue& json, double& value)
{
    if (json.IsNull() || ReadNumberText(json, value)) return;
    if (!json.IsNumber()) throw JsonError(json, "expects a number");
    value = json.AsNumber();
}

void ReadValue(const JsonValue& json, std::string& value)
{
    if (json.IsNull()) return;
    if (json.IsObject() || json.IsArray()) throw JsonError(json, "expects a text");
    if (json.IsText())
        value = json.AsText();
    else
        value = JsonWriter().Value(json).Take(); // a number, true or false, as it is written in JSON
}

void ReadValue(const JsonValue& json, bool& value)
{
    if (json.IsNull()) return;
    if (json.IsBool())
        value = json.AsBool();
    else if (json.AsText() == "true" || json.AsText() == "false")
        value = json.AsText() == "true";
    else if (json.IsInteger())
        value = json.AsInteger() != 0;
    else
        throw JsonError(json, "expects true or false");
}
