#pragma once

#include "platform/files/FileWriter.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <variant>

// Small settings of this device: texts and integers by key. Changes stay in memory until `Save` or the end of the game.
class Preferences {
public:
    // The current world's preferences.
    static Preferences& Current();

    explicit Preferences(const DataFolder& folder, bool savesInBackground = false);
    ~Preferences() { Save(); }
    Preferences(const Preferences&) = delete;
    Preferences& operator=(const Preferences&) = delete;

    bool Has(std::string_view key) const { return m_values.contains(key); }
    // Return the fallback if there is no value, or one of the other type.
    std::string Get(std::string_view key, std::string_view fallback) const;
    int64_t Get(std::string_view key, int64_t fallback) const;
    void Set(std::string_view key, std::string_view value) { Change(key, std::string(value)); }
    void Set(std::string_view key, int64_t value) { Change(key, value); }
    void Delete(std::string_view key);
    void DeleteAll();
    void Save();

private:
    using Value = std::variant<int64_t, std::string>;
    void Change(std::string_view key, Value value);

    FileWriter m_writer;
    std::map<std::string, Value, std::less<>> m_values;
    bool m_changed = false;
};
