#pragma once

#include "services/settings/LocalizedMessage.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// New users are those who have started with the current version of the game.
enum class InboxMessageForUsers : int32_t { AllUsers = 0, OnlyNewUsers = 1, OnlyOldUsers = 2 };
ENUMERATORS(InboxMessageForUsers, AllUsers, OnlyNewUsers, OnlyOldUsers)

struct InboxMessageConfig {
    OptionalText title;
    OptionalText date;
    int32_t platform = -1; // 1 Android, 2 iOS, 3 the web, -1 all
    // The versions of the game that the message is for; all if these are empty.
    OptionalText version;        // only this version
    OptionalText minVersion;     // this and later versions
    OptionalText excludeVersion; // not this version
    InboxMessageForUsers forUsers = InboxMessageForUsers::AllUsers;
    OptionalText message;
    bool useImage = false;
    bool hideDate = false;
    std::vector<LocalizedMessage> translations;
    FIELDS(InboxMessageConfig, title, date, platform, version, minVersion, excludeVersion, forUsers, message, useImage,
           hideDate, translations)
};

// The document "InboxConfig" of the server's settings.
struct InboxConfig {
    std::vector<InboxMessageConfig> messages;
    FIELDS(InboxConfig, messages)
};

// The developers' messages to the players.
class InboxConfigMethods {
public:
    static void Init();
    static InboxConfig GetConfig(); // parses the document anew
    static std::vector<InboxMessageConfig> GetAllMessages();
    static std::vector<InboxMessageConfig> GetAllValidMessageForPlayer();

    static bool IsValidForVersion(const InboxMessageConfig& message);
    // Returns a number below, at or above 0, like `strcmp`. "1.2" comes before "1.2.0".
    static int CompareVersions(std::string_view a, std::string_view b);
    // Stores the version of the game that was first started on this device.
    static void StoreRegisterVersionInbox();
};
