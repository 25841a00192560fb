/*
 * Keeps the settings that the backend sends to the client, in memory and in the persistence, and
 * turns their text properties into typed values. `Init` loads the copy stored earlier, so the
 * persistence must exist by then; the request at login later replaces both copies. Property
 * lookups go through `FindProperty`, which reads the stored copy, while `GetSettings` prefers the
 * one in memory.
 */
#include "services/settings/CommonMethods.h"

#include "platform/device/Device.h"
#include "platform/log/Debug.h"
#include "platform/objects/Time.h"
#include "platform/objects/WorldValue.h"
#include "services/KestrinHost.h"
#include "services/Methods.h"
#include "services/player/UserMethods.h"

#include <strings.h>

#include <sstream>

using OstrelConnector::Settings;

namespace {

constexpr const char* Key = "client_settings"; // of the stored settings

struct State {
    std::shared_ptr<Settings> settings; // null until some have come
    int64_t offsetTimestamp = 0;        // when they came, on the game's clock
};
const WorldValue<State> s_state;

// `Init` may pass null here: the time is set even then, so a timestamp other than 0 doesn't prove
// that there are settings.
void UseSettings(std::shared_ptr<Settings> settings)
{
    s_state->settings = std::move(settings);
    s_state->offsetTimestamp = Time::Milliseconds();
}

std::shared_ptr<Settings> StoredSettings()
{
    const auto persistence = Methods::Persistence();
    if (!persistence) return nullptr;
    const auto settings = persistence->Get<Settings>(Key);
    if (!settings) Debug::Log("Common - No persisted client settings");
    return settings;
}

// Keeps spaces and empty parts, except after a last comma: "a,,b," gives "a", "" and "b". An empty
// text gives no parts.
std::vector<std::string> SplitAtCommas(const std::string& text)
{
    std::vector<std::string> parts;
    std::istringstream stream(text);
    for (std::string part; std::getline(stream, part, ',');)
        parts.push_back(part);
    return parts;
}

} // namespace

void CommonMethods::Init() { UseSettings(Methods::Persistence()->Get<Settings>(Key)); }

void CommonMethods::InitOnLogin() { ReadClientSettings(); }

void CommonMethods::ReadClientSettings()
{
    OstrelConnector::RequestSettings request;
    request.user = UserMethods::Player();
    // Goes before all waiting requests: their answers may depend on the server's time, which comes with the settings.
    Methods::QueueExecutor()->QueueRequestFirst(request, [](const std::shared_ptr<Settings>& settings, const auto&) {
        // Asks again, since the splash screen waits for the settings.
        if (!settings) return KestrinHost::Instance()->RetryLater(&ReadClientSettings);
        UseSettings(settings);
        // Property lookups see the new values only from here on, as they read the stored copy.
        Methods::Persistence()->Put(Key, settings);
    });
}

std::shared_ptr<Settings> CommonMethods::GetSettings()
{
    return s_state->settings ? s_state->settings : StoredSettings();
}

int64_t CommonMethods::GetOffsetTimestamp() { return s_state->offsetTimestamp; }

std::optional<CommonMethods::Properties> CommonMethods::ClientProperties()
{
    const auto settings = StoredSettings();
    if (!settings || !settings->properties) return {};
    Properties properties;
    // A property without a value counts as present with an empty text, so the text and list
    // getters don't use their fallback for it.
    for (const Settings::SettingProperty& property : *settings->properties)
        if (!property.key.empty()) properties.emplace(property.key, property.value.value_or(""));
    return properties;
}

int32_t CommonMethods::GetClientProperty(std::string_view key, int32_t fallback)
{
    // A missing key and a text that gives no number both end in the fallback.
    return ReadJson<int32_t>(FindProperty(key).value_or("")).value_or(fallback);
}

bool CommonMethods::GetClientProperty(std::string_view key, bool fallback)
{
    const std::string text = FindProperty(key).value_or("");
    // Upper and lower case are equal, but other spellings don't count: "TRUE" gives true, while
    // "1" gives the fallback.
    if (strcasecmp(text.c_str(), "true") == 0) return true;
    return strcasecmp(text.c_str(), "false") == 0 ? false : fallback;
}

std::string CommonMethods::GetClientProperty(std::string_view key, std::string fallback)
{
    return FindProperty(key).value_or(std::move(fallback));
}

std::vector<std::string> CommonMethods::GetClientProperty(std::string_view key, std::vector<std::string> fallback)
{
    const std::optional<std::string> text = FindProperty(key);
    return text ? SplitAtCommas(*text) : fallback;
}

std::vector<int32_t> CommonMethods::GetClientProperty(std::string_view key, std::vector<int32_t> fallback)
{
    const std::optional<std::string> text = FindProperty(key);
    if (!text) return fallback;
    // The brackets make a JSON array of the text: "3,5" becomes [3,5]. One bad entry, as in "3,x",
    // discards the whole list for the fallback.
    return ReadJson<std::vector<int32_t>>("[" + *text + "]").value_or(std::move(fallback));
}

std::optional<std::vector<Settings::BannerCampaign>> CommonMethods::BannerCampaigns()
{
    const auto settings = StoredSettings();
    return settings ? settings->bannerCampaigns : std::nullopt;
}

OptionalText CommonMethods::AdConfig()
{
    const auto settings = StoredSettings();
    return settings ? settings->adConfig : std::nullopt;
}

// Prefers the document for this platform, such as "GameConfig1@android".
std::optional<std::string> CommonMethods::FindDocument(std::string_view key)
{
    const std::string platform = Device::Current().GetPlatform();
    // On other platforms only the plain key is tried. An empty platform document still wins over
    // the plain one, since just a missing key leads on.
    if (platform == "android" || platform == "ios" || platform == "webgl")
        if (auto text = FindProperty(std::string(key) + "@" + platform)) return text;
    return FindProperty(key);
}

std::optional<std::string> CommonMethods::FindProperty(std::string_view key)
{
    const std::optional<Properties> properties = ClientProperties();
    if (!properties) return {};
    const auto found = properties->find(key);
    // Returns a copy of the text, because the map is built anew for each call and ends with it.
    return found == properties->end() ? std::nullopt : std::optional(found->second);
}

void CommonMethods::LogUnreadable(std::string_view key, const std::string& error)
{
    Debug::LogError("the setting " + std::string(key) + " can't be read: " + error);
}
