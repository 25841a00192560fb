#include "platform/files/Preferences.h"

#include "platform/json/JsonValue.h"
#include "platform/json/JsonWriter.h"
#include "platform/log/Debug.h"
#include "platform/objects/WorldValue.h"

namespace {

constexpr std::string_view FileName = "preferences.json";

// In a world that runs in real time, a thread writes the file, so that no frame waits for the disk.
struct WorldPreferences : Preferences {
    WorldPreferences() : Preferences(DataFolder(World::Current().DataFolder()), World::Current().Options().inRealTime)
    {
    }
};
const WorldValue<WorldPreferences> s_preferences;

} // namespace

Preferences& Preferences::Current() { return *s_preferences; }

Preferences::Preferences(const DataFolder& folder, bool savesInBackground) : m_writer(folder, savesInBackground)
{
    const std::optional<std::string> text = folder.Read(FileName);
    if (!text) return;
    std::string error;
    const std::optional<JsonValue> json = JsonValue::Parse(*text, &error);
    if (!json)
        Debug::LogError("can't read " + (folder.Path() / FileName).string() + ", all preferences are reset: " + error);
    for (size_t index = 0; json && index < json->Size(); ++index) {
        const JsonValue value = (*json)[index];
        if (value.IsText()) m_values.emplace(json->Name(index), std::string(value.AsText()));
        if (value.IsInteger()) m_values.emplace(json->Name(index), value.AsInteger());
    }
}

std::string Preferences::Get(std::string_view key, std::string_view fallback) const
{
    const auto found = m_values.find(key);
    const std::string* text = found == m_values.end() ? nullptr : std::get_if<std::string>(&found->second);
    return text ? *text : std::string(fallback);
}

int64_t Preferences::Get(std::string_view key, int64_t fallback) const
{
    const auto found = m_values.find(key);
    const int64_t* number = found == m_values.end() ? nullptr : std::get_if<int64_t>(&found->second);
    return number ? *number : fallback;
}

void Preferences::Delete(std::string_view key)
{
    const auto found = m_values.find(key);
    if (found == m_values.end()) return;
    m_values.erase(found);
    m_changed = true;
}

void Preferences::DeleteAll()
{
    m_values.clear();
    m_changed = true;
}

void Preferences::Save()
{
    if (!m_changed) return;
    JsonWriter json;
    json.BeginObject();
    for (const auto& [key, value] : m_values) {
        json.Name(key);
        if (const auto* text = std::get_if<std::string>(&value))
            json.Text(*text);
        else
            json.Integer(std::get<int64_t>(value));
    }
    json.EndObject();
    m_writer.Write(FileName, json.Take());
    m_changed = false;
}

void Preferences::Change(std::string_view key, Value value)
{
    const auto found = m_values.find(key);
    if (found != m_values.end() && found->second == value) return;
    m_values.insert_or_assign(std::string(key), std::move(value));
    m_changed = true;
}
