#pragma once

#include "connector/OstrelCache.h"

#include <cstdint>
#include <string>
#include <vector>

namespace OstrelConnector {

// A player, as the backend shows them to everybody.
struct User : CachedResponse {
    int64_t userId = 0;
    OptionalText username;              // begins with "auto" until the player chooses a name
    OptionalText userNameForTag;        // the name that the player chose; none until then
    OptionalText userNameDigitTag;      // the number behind the name
    OptionalText publicClientReadState; // a document, as JSON text
    int32_t avatarId = 0;               // stored, but not used by the game
    OptionalText facebookId;
    bool useFacebookImage = false;
    int32_t avatarId2 = 0; // 1: the player has uploaded a picture
    OptionalText applicationAvatarUrl;

    // Tells players with the same name apart.
    std::string GetTag() const { return "#" + userNameDigitTag.value_or("0000"); }
    OptionalText GetUsernameStripped() const; // without its line breaks
    // Returns a new document if there is none, or none that can be read.
    template <class T>
    T GetPublicClientReadState() const
    {
        return ReadJson<T>(publicClientReadState.value_or("null")).value_or(T());
    }
    std::string CacheIdentifier() const override { return std::to_string(userId); }

    // "usernameStripped" is only written, never read.
    VIRTUAL_FIELDS(User, CachedResponse, userId, username, userNameForTag, userNameDigitTag, publicClientReadState,
                   ("usernameStripped", GetUsernameStripped()), avatarId, facebookId, useFacebookImage, avatarId2,
                   applicationAvatarUrl)
};

struct FacebookIdsForBusiness {
    OptionalText appId;
    OptionalText appScopedUserId;
    FIELDS(FacebookIdsForBusiness, appId, appScopedUserId)
};

struct ABTest {
    OptionalText data;
    OptionalText group;
    OptionalText name;
    FIELDS(ABTest, data, group, name)
};

// A product that the player owns.
struct Item {
    std::string name;
    int32_t count = 0;
    FIELDS(Item, name, count)
};

// The player of this device, with all that the login needs. The backend can send more than the game uses, such as
// `sex`, `payer` or `abTests`.
struct SessionUser : User {
    OptionalText password; // its hash
    OptionalText email;
    OptionalText session;
    OptionalText deviceId;
    OptionalText facebookAccessToken;
    OptionalText facebookTokenForBusiness;
    OptionalText facebookName;
    OptionalText sex;
    OptionalText locale;
    OptionalText deviceToken;
    OptionalText firebaseToken;
    std::optional<std::vector<std::string>> ostrelTags;
    bool payer = false;
    std::optional<std::vector<FacebookIdsForBusiness>> facebookIdsForBusiness;
    std::optional<std::vector<int32_t>> applications;
    std::optional<std::vector<ABTest>> abTests;
    std::optional<std::vector<Item>> inventory;

    VIRTUAL_FIELDS(SessionUser, User, password, email, session, deviceId, facebookAccessToken, facebookTokenForBusiness,
                   facebookName, sex, locale, deviceToken, firebaseToken, ostrelTags, payer, facebookIdsForBusiness,
                   applications, abTests, inventory)
};

} // namespace OstrelConnector
