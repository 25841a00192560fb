#pragma once

#include "services/bots/AIScript.h"
#include "services/bots/BotProfiles.h"
#include "words/TilebagBotDistribution.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct TWUserState;
struct TarnwickUser;

// The seed of the tile bag in one language.
struct LocalicedSeeds {
    Language m_language = Language::en;
    int32_t m_seed = -1; // -1: any seed will do
    FIELDS(LocalicedSeeds, m_language, m_seed)
};

// How a bot plays and whom it plays against. Authored in assets/bots/NAME.json; each match works on a copy of its own.
struct AIBehaviour : AIScript, std::enable_shared_from_this<AIBehaviour> {
    static constexpr int64_t UserId = -1; // of all bots

    // Only Tutorial changes how the bot plays. The others are just logged.
    enum class AIDifficulty : int32_t { Tutorial = 0, Normal = 1, Better = 2, Hard = 3, WordNinja = 4 };
    enum class StartOrder : int32_t { Random = 0, AIStarts = 1, PlayerStarts = 2 };

    BotProfile m_botProfile;
    StartOrder m_startOrder = StartOrder::Random; // of matches without a server
    int32_t m_levelSpanLow = 0;                   // the levels of players whom the bot suits, both ends included
    int32_t m_levelSpanHigh = 30;
    int32_t m_displayLevel = 5; // the bot's level, as players see it
    int32_t m_trophySpanLow = 0;
    int32_t m_trophySpanHigh = 9000;
    bool m_dontCreateBoosters = false; // neither player gets booster cards
    float m_minimumTurnTime = 10;      // seconds that the bot thinks before it lays its word
    float m_maximumTurnTime = 60;
    bool m_randomizeTime = true; // else it always thinks for the minimum
    float m_randomTurnTimeMean = 20;
    float m_randomTurnTimeSpread = 5;
    AIDifficulty m_difficulty = AIDifficulty::Normal;
    bool m_fiddeling = true;      // tries words and misses squares, as people do
    std::string m_socialBehavior; // the name of another behaviour, whose events are added to `m_AiEvents`
    std::vector<std::string> m_selectedBoosters;   // the bot's cards, by internal name
    bool m_useFixedTileBag = false;                // deals the letters of `m_tileBag`, in that order
    std::vector<LocalicedSeeds> m_tileBagSeeds;    // of matches without a server
    std::vector<TilebagBotDistribution> m_tileBag; // one for each language
    std::vector<AIEvent> m_AiEvents;               // the bot's script
    FIELDS(AIBehaviour, m_botProfile, m_startOrder, m_levelSpanLow, m_levelSpanHigh, m_displayLevel, m_trophySpanLow,
           m_trophySpanHigh, m_dontCreateBoosters, m_minimumTurnTime, m_maximumTurnTime, m_randomizeTime,
           m_randomTurnTimeMean, m_randomTurnTimeSpread, m_difficulty, m_fiddeling, m_socialBehavior,
           m_selectedBoosters, m_useFixedTileBag, m_tileBagSeeds, m_tileBag, m_AiEvents)

    // In templates "bot:NAME".
    static constexpr std::string_view AssetPrefix = "bot";
    static std::shared_ptr<const AIBehaviour> Load(std::string_view name);

    const std::string& GetName() const { return m_botProfile.m_name; }
    int32_t GetTileBackId() const { return m_botProfile.m_tileBack; }
    const std::string& GetAvatarURL() const { return m_botProfile.avatarUrl; }
    void SetBotProfile(const BotProfile& profile) { m_botProfile = profile; }
    std::vector<AIEvent>& GetAIEvents() { return m_AiEvents; }
    bool IsFiddelingOn() const { return m_fiddeling; }
    StartOrder GetStartOrder() const { return m_startOrder; }
    AIDifficulty GetDifficulty() const { return m_difficulty; }
    void SetDifficulty(AIDifficulty difficulty) { m_difficulty = difficulty; }
    bool GetDontCreateBoosters() const { return m_dontCreateBoosters; }
    const std::vector<std::string>& GetSelectedBoosters() const { return m_selectedBoosters; }
    bool IsUsedFixedTileBag() const { return m_useFixedTileBag; }
    bool Suits(int32_t level, int32_t trophies) const;

    // Returns -1 if any seed will do.
    int32_t GetTileBagSeedForLanguage(Language language) const;
    // Returns a player's document with the bot's tile back and cards.
    TWUserState GetAITarnwickPlayerState() const;
    // Returns the user that the bot pretends to be. The first call creates this user, with about as many trophies as
    // the player has.
    const std::shared_ptr<TarnwickUser>& GetAITarnwickUser();
    // Draws how many seconds the bot thinks in a turn.
    float GetTurnTime() const;
    void CloneSocialBehavior(); // adds the events of `m_socialBehavior`

private:
    std::shared_ptr<TarnwickUser> m_user;
};

ENUMERATORS(AIBehaviour::AIDifficulty, Tutorial, Normal, Better, Hard, WordNinja)
ENUMERATORS(AIBehaviour::StartOrder, Random, AIStarts, PlayerStarts)
