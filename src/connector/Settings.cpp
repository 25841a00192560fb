/*
 * Looks up a setting by its key and converts its text strictly to a bool.
 */
#include "connector/Settings.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

namespace OstrelConnector {

bool Settings::SettingProperty::ToBool() const
{
    if (!value) return false;
    std::string text;
    // The unsigned type matters: std::tolower is undefined for negative values other than EOF.
    for (const unsigned char character : *value)
        text += static_cast<char>(std::tolower(character));
    // For text of white space only, npos is capped to the size and everything is erased. Below,
    // npos + 1 then wraps to 0, and the empty text ends in the exception.
    text.erase(0, std::min(text.find_first_not_of(" \t\r\n"), text.size()));
    text.erase(text.find_last_not_of(" \t\r\n") + 1);
    if (text != "true" && text != "false")
        throw std::invalid_argument("the setting " + key + " is neither true nor false");
    return text == "true";
}

const Settings::SettingProperty* Settings::GetProperty(std::string_view key) const
{
    if (!properties) return nullptr;
    const auto found = std::ranges::find(*properties, key, &SettingProperty::key);
    // Points into the vector, so it is valid only until `properties` changes.
    return found == properties->end() ? nullptr : &*found;
}

} // namespace OstrelConnector
