/*
 * Turns the stored hand into boosters for a match, keeps the player's records and streaks, and
 * works out which document layout this build writes. Two hands exist side by side: the stored one,
 * and a local copy that is filled from it once and then changes on its own. Apart from a repaired
 * hand, nothing here saves the document, so that is left to the caller.
 */
#include "services/player/TWUserState.h"

#include "realtime/schema/end_state_generated.h"
#include "services/Methods.h"
#include "services/boosters/BoosterLoader.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "services/settings/InboxConfigMethods.h"
#include "words/Points.h"

#include <algorithm>

namespace {

constexpr size_t HandSize = 3;

} // namespace

// Filled from the stored hand when there is no local one yet, then padded or cut to three names: a
// stored {"A"} gives {"A", "", ""}. Later changes to `SelectedBoosters` don't reach it.
TWUserState::List& TWUserState::GetSelectedBoostersLocal()
{
    if (!SelectedBoostersLocal) {
        SelectedBoostersLocal = SelectedBoosters.value_or(List());
        SelectedBoostersLocal->resize(HandSize);
    }
    return *SelectedBoostersLocal;
}

// Clears only the hand that the player is choosing. The stored one stays.
void TWUserState::ClearSelectedBoosters() { SelectedBoostersLocal = List(HandSize); }

std::vector<std::shared_ptr<const Booster>> TWUserState::ConvertedSelectedBoosters()
{
    const BoosterLoader& loader = *BoosterLoader::Instance();
    std::vector<std::shared_ptr<const Booster>> boosters;
    if (SelectedBoosters && SelectedBoosters->size() >= HandSize) {
        boosters = loader.GetBoostersWithNames(*SelectedBoosters);
        for (auto& booster : boosters)
            if (!booster) booster = loader.GetRandomBoosterFromStartSet(boosters);
        // A slot is still null if no replacement was found, and the loop below reads through each
        // pointer.
        std::erase(boosters, nullptr);
    } else {
        boosters = loader.GetStartBoosters();
    }

    List names;
    for (const auto& booster : boosters)
        names.push_back(booster->boosterInternalName);
    // Without this return, every call for the player's own document would save it again.
    if (SelectedBoosters == names) return boosters;
    // The selection was incomplete, or had unknown boosters.
    if (this == &UserMethods::PlayerState())
        UserMethods::SetBoosters(names); // also saves the document
    else
        SelectedBoosters = names; // a bot's document, which isn't saved
    return boosters;
}

void TWUserState::UpdatePlayedWord(const std::string& word, int32_t score, int32_t playedTiles,
                                   const std::vector<int32_t>& tileScores)
{
    // A word that only equals the best score doesn't replace it: the earlier one stays.
    if (score > BestWordScore) {
        BestWord = word;
        BestWordTilePoints = tileScores;
        BestWordScore = score;
    }
    PlayedTiles += playedTiles;
}

void TWUserState::UpdateGameCompleted(PlayerEndGameStatusProto endStatus, int32_t score)
{
    BestGameScore = std::max(BestGameScore, score);
    AccumulatedScore = Points::Sum(AccumulatedScore, score);
    switch (endStatus) {
    case PlayerEndGameStatusProto::Won:
        ++GamesWon;
        // The streak grows before the comparison: with both at 4, both become 5.
        BestWinStreak = std::max(BestWinStreak, ++CurrentWinStreak);
        CurrentLooseStreak = 0;
        break;
    case PlayerEndGameStatusProto::Lost:
    case PlayerEndGameStatusProto::Resigned:
    case PlayerEndGameStatusProto::Left:
        CurrentWinStreak = 0;
        ++CurrentLooseStreak;
        break;
    // A draw neither ends nor extends a streak.
    case PlayerEndGameStatusProto::Draw:
        ++GamesDraw;
        break;
    default:
        CurrentWinStreak = 0;
    }
}

// If entries with the layouts 2 and 3 both fit, in this order, the result is 3; in the reverse
// order it is 2.
int32_t TWUserState::GetPlayerStateVersion()
{
    int32_t result = UserStateVersion;
    const auto* queue = Methods::QueueExecutor();
    const auto& versions = GameConfigMethods::GetGameConfig().versionsUpdatingPlayerState;
    if (!queue || !versions) return result;
    const std::string ownVersion = queue->Version.value_or("");
    // If several entries fit, the last one counts.
    for (const VersionWithUpdatedPlayerState& version : *versions)
        if (InboxConfigMethods::CompareVersions(version.versionNumber, ownVersion) <= 0 &&
            version.userStateVersion > UserStateVersion)
            result = version.userStateVersion;
    return result;
}
