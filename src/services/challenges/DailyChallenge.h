#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

// A challenge, as it is authored in assets/challenges/NAME.json. Players' documents refer to it by that name.
class DailyChallenge {
public:
    // What the player has to do.
    enum class Quest : int32_t {
        WinGame = 0,
        PlayGame = 1,
        PlayTile = 2,
        TutorialGame = 3,
        ActivateBoosters = 10,
        UseBoosterWithName = 11,
        TotalScoreAbove = 20,
        SelectProfilePicture = 23,
        PlayTournamentGames = 30,
        PlayFriendGame = 31,
    };
    struct Objective {
        Quest m_quest = Quest::WinGame;
        int32_t m_value = 0;       // `TotalScoreAbove`: the score that has to be passed
        std::string m_stringValue; // `UseBoosterWithName`: the card that has to be played
        FIELDS(Objective, m_quest, m_value, m_stringValue)
        Quest GetQuest() const { return m_quest; }
    };

    std::string name;
    std::string m_title = "Title"; // for authors only
    std::string m_localisationKey; // the text has a placeholder for the target
    int32_t m_targetAmount = 1;
    Objective m_objective;
    FIELDS(DailyChallenge, m_title, m_localisationKey, m_targetAmount, m_objective)

    // In templates "challenge:long_daily_quest".
    static constexpr std::string_view AssetPrefix = "challenge";
    static std::shared_ptr<const DailyChallenge> Load(std::string_view name);

    const std::string& GetTitle() const { return m_title; }
    const std::string& GetLocalisedKey() const { return m_localisationKey; }
    const Objective& GetObjective() const { return m_objective; }
    // How much has to be done. The server's settings can override it for the long challenge.
    int32_t GetTarget() const;
};
ENUMERATORS(DailyChallenge::Quest, WinGame, PlayGame, PlayTile, TutorialGame, ActivateBoosters, UseBoosterWithName,
            TotalScoreAbove, SelectProfilePicture, PlayTournamentGames, PlayFriendGame)
