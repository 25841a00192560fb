#pragma once

#include "connector/Settings.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The server's settings, as the last reply gave them, and the named documents in them.
class CommonMethods {
public:
    using Properties = std::map<std::string, std::string, std::less<>>;

    static void Init();
    static void InitOnLogin();
    static void ReadClientSettings();

    // Null before the first reply ever.
    static std::shared_ptr<OstrelConnector::Settings> GetSettings();
    // The monotonic clock when the settings were taken.
    static int64_t GetOffsetTimestamp();

    static std::optional<Properties> ClientProperties();
    // A document of the settings, preferably the one for this platform. Members that it lacks keep T's defaults.
    // Returns `fallback` if the document is missing or can't be read.
    template <class T>
    static T GetClientProperty(std::string_view key, T fallback)
    {
        const std::optional<std::string> text = FindDocument(key);
        if (!text) return fallback;
        std::string error;
        std::optional<T> value = ReadJson<T>(*text, &error);
        if (!value) ReportBroken(key, error);
        return value.value_or(std::move(fallback));
    }

    // Plain values.
    static int32_t GetClientProperty(std::string_view key, int32_t fallback);
    static bool GetClientProperty(std::string_view key, bool fallback);
    static std::string GetClientProperty(std::string_view key, std::string fallback);
    static std::vector<int32_t> GetClientProperty(std::string_view key, std::vector<int32_t> fallback);
    static std::vector<std::string> GetClientProperty(std::string_view key, std::vector<std::string> fallback);

    static std::optional<std::vector<OstrelConnector::Settings::BannerCampaign>> BannerCampaigns();
    static OptionalText AdConfig();

private:
    static std::optional<std::string> FindDocument(std::string_view key);
    static std::optional<std::string> FindPlain(std::string_view key);
    static void ReportBroken(std::string_view key, const std::string& error);
};
