/*
 * Selects the messages that suit this player from the settings' inbox document, which is kept
 * parsed and read again whenever new settings come. A message stays if its platform, its version
 * limits and its audience all fit. The audience test compares the running version with a
 * preference that `Init` writes once, so the first version on the device stays known after
 * updates.
 */
#include "services/settings/InboxConfigMethods.h"

#include "platform/files/Preferences.h"
#include "services/settings/ConfigDocument.h"
#include "services/settings/PlatformCode.h"

#include <algorithm>

namespace {

const ConfigDocument<InboxConfig> s_config("InboxConfig");
constexpr const char* RegisterVersionKey = "RegisterVersion"; // preference: the first version started on this device

std::string AppVersion()
{
    const auto* queue = Methods::QueueExecutor();
    return queue ? queue->Version.value_or("") : "";
}

// Returns the parts of a version: 1, 2 and 0 for "1.2.0".
std::vector<int32_t> ReadVersion(std::string_view text)
{
    std::vector<int32_t> numbers;
    // With `<=`, a separator at the end still adds a last part, and an empty text gives one part
    // instead of none. Parts that can't be read count as 0.
    for (size_t begin = 0; begin <= text.size();) {
        const size_t end = std::min(text.find_first_of(".,", begin), text.size());
        numbers.push_back(ReadJson<int32_t>(text.substr(begin, end - begin)).value_or(0));
        begin = end + 1;
    }
    return numbers;
}

// With 1.1 stored and 1.2 running, the comparison gives -1 and the player is old. Equal versions
// make the player new until the next update. A stored version later than the running one fits
// neither group.
bool IsForAudience(InboxMessageForUsers audience)
{
    const Preferences& preferences = Preferences::Current();
    const bool hasFirstVersion = preferences.Has(RegisterVersionKey);
    // Below 0 if the first version is older than the current one.
    const int firstToCurrent =
        InboxConfigMethods::CompareVersions(preferences.Get(RegisterVersionKey, ""), AppVersion());
    switch (audience) {
    case InboxMessageForUsers::AllUsers:
        return true;
    case InboxMessageForUsers::OnlyNewUsers:
        return !hasFirstVersion || firstToCurrent == 0;
    case InboxMessageForUsers::OnlyOldUsers:
        return hasFirstVersion && firstToCurrent < 0;
    }
    return false;
}

} // namespace

void InboxConfigMethods::Init()
{
    s_config.Init();
    StoreRegisterVersionInbox();
}

InboxConfig InboxConfigMethods::GetConfig() { return s_config.Read(); }
std::vector<InboxMessageConfig> InboxConfigMethods::GetAllMessages() { return s_config.Get().messages; }

std::vector<InboxMessageConfig> InboxConfigMethods::GetAllValidMessageForPlayer()
{
    // This is a copy, so erasing from it leaves the kept document whole.
    std::vector<InboxMessageConfig> messages = GetAllMessages();
    std::erase_if(messages, [](const InboxMessageConfig& message) {
        return !IsForThisPlatform(message.platform) || !IsValidForVersion(message) || !IsForAudience(message.forUsers);
    });
    return messages;
}

bool InboxConfigMethods::IsValidForVersion(const InboxMessageConfig& message)
{
    const std::string ownVersion = AppVersion();
    // Compared as text, so "1.2" doesn't fit a running "1.2.0". The two checks below compare
    // number by number.
    if (message.version && *message.version != ownVersion) return false;
    if (message.minVersion && CompareVersions(ownVersion, *message.minVersion) < 0) return false;
    return !message.excludeVersion || CompareVersions(ownVersion, *message.excludeVersion) != 0;
}

int InboxConfigMethods::CompareVersions(std::string_view a, std::string_view b)
{
    const std::vector<int32_t> first = ReadVersion(a), second = ReadVersion(b);
    // Vectors compare part by part as numbers, so "1.10" comes after "1.9".
    return first < second ? -1 : first == second ? 0 : 1;
}

void InboxConfigMethods::StoreRegisterVersionInbox()
{
    Preferences& preferences = Preferences::Current();
    // Overwriting the value after an update would turn old users into new ones.
    if (preferences.Has(RegisterVersionKey)) return;
    preferences.Set(RegisterVersionKey, AppVersion());
    preferences.Save();
}
