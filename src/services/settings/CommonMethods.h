#pragma once

#include "connector/Settings.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The server's settings: the latest that have come, and the values and documents in them, by their names.
class CommonMethods {
public:
    using Properties = std::map<std::string, std::string, std::less<>>;

    static void Init();               // loads the settings that an earlier run of the game has stored
    static void InitOnLogin();        // calls `ReadClientSettings`
    static void ReadClientSettings(); // asks the backend for new settings

    // Null if this device has never got any settings.
    static std::shared_ptr<OstrelConnector::Settings> GetSettings();
    // What `Time::Milliseconds` returned when the settings came.
    static int64_t GetOffsetTimestamp();

    // All values and documents of the settings, as texts.
    static std::optional<Properties> ClientProperties();
    // Reads a document of the settings, preferably the one for this platform. Members that the document lacks keep T's
    // defaults. Returns `fallback` if the document is missing or can't be read.
    template <class T>
    static T GetClientProperty(std::string_view key, T fallback)
    {
        const std::optional<std::string> text = FindDocument(key);
        if (!text) return fallback;
        std::string error;
        std::optional<T> value = ReadJson<T>(*text, &error);
        if (!value) LogUnreadable(key, error);
        return value.value_or(std::move(fallback));
    }

    // Read a plain value, whatever the platform. The elements of a list are separated by commas.
    static int32_t GetClientProperty(std::string_view key, int32_t fallback);
    static bool GetClientProperty(std::string_view key, bool fallback);
    static std::string GetClientProperty(std::string_view key, std::string fallback);
    static std::vector<int32_t> GetClientProperty(std::string_view key, std::vector<int32_t> fallback);
    static std::vector<std::string> GetClientProperty(std::string_view key, std::vector<std::string> fallback);

    static std::optional<std::vector<OstrelConnector::Settings::BannerCampaign>> BannerCampaigns();
    static OptionalText AdConfig();

private:
    static std::optional<std::string> FindDocument(std::string_view key);
    static std::optional<std::string> FindProperty(std::string_view key);
    static void LogUnreadable(std::string_view key, const std::string& error);
};
