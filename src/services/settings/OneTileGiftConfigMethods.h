#pragma once

#include "services/settings/LocalizedMessage.h"

#include <cstdint>
#include <string>
#include <vector>

enum class OneTimeGiftType : int32_t { Tileback = 0, Gems = 1, Gold = 2 };
ENUMERATORS(OneTimeGiftType, Tileback, Gems, Gold)

struct OneTimeGift {
    int32_t platform = -1; // 1 Android, 2 iOS, 3 the web, -1 all
    OneTimeGiftType giftType = OneTimeGiftType::Tileback;
    int32_t giftAmount = 0;      // of gems or gold, as the popup shows it
    OptionalText giftProductKey; // the product that is given
    OptionalText uniqueGiftKey;  // the preference that is set once the gift was claimed
    OptionalText startDate;      // this and `endDate` are in the device's local time
    OptionalText endDate;
    std::vector<LocalizedMessage> translations;
    FIELDS(OneTimeGift, platform, giftType, giftAmount, giftProductKey, uniqueGiftKey, startDate, endDate, translations)
};

// The document "OneTimeGiftConfig" of the server's settings.
struct OneTimeGiftConfig {
    std::vector<OneTimeGift> gifts;
    FIELDS(OneTimeGiftConfig, gifts)
};

// Gifts that every player gets once: "tile" in the name stands for "time".
class OneTileGiftConfigMethods {
public:
    static void Init();
    static OneTimeGiftConfig GetConfig(); // parses the document anew
    static std::vector<OneTimeGift> GetAllGifts();
    static std::vector<OneTimeGift> GetAllValidGiftsForPlayer(); // the gifts that can be given now
};
