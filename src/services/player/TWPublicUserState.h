#pragma once

#include "platform/json/Record.h"

#include <cstdint>

// What the backend tells everybody about a player. Only the backend changes it.
struct TWPublicUserState {
    int32_t userExperience = 0;
    FIELDS(TWPublicUserState, userExperience)

    static TWPublicUserState GetPublicUserStateFromString(const OptionalText& text)
    {
        return ReadJson<TWPublicUserState>(text.value_or("null")).value_or(TWPublicUserState());
    }
    static std::string GetStringFromTWPublicUserState(const TWPublicUserState& state) { return WriteJson(state); }
};

// What the player's client tells everybody.
struct TWPublicReadWriteUserState {
    int32_t Version = 0; // one more with every save
    int64_t Owner = -1;  // a user id; -1 if the document belongs to nobody yet
    int32_t trophies = 0;
    FIELDS(TWPublicReadWriteUserState, Version, Owner, trophies)

    static TWPublicReadWriteUserState GetPublicReadWriteUserStateFromString(const OptionalText& text)
    {
        return ReadJson<TWPublicReadWriteUserState>(text.value_or("null")).value_or(TWPublicReadWriteUserState());
    }
    static std::string GetStringFromTWPublicUserState(const TWPublicReadWriteUserState& state)
    {
        return WriteJson(state);
    }
};
