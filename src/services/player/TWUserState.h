#pragma once

#include "platform/json/Record.h"
#include "services/challenges/DailyChallengeProgress.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct Booster;
enum class PlayerEndGameStatusProto : int8_t;

// In how many games the player has used a booster.
struct BoosterUsage {
    int32_t UsedInGames = 1;
    std::string BoosterId;
    bool operator==(const BoosterUsage&) const = default;
};

struct TournamentHighestWins {
    int32_t highestWin = 0;
    std::string tournamentId;
};

// The player's private document: progress, selections, statistics, energy, offers and flags. The client owns and writes
// it. Times are counts of 100 nanoseconds since the year 1 on the server's clock.
struct TWUserState {
    using List = std::vector<std::string>;

    int32_t HighestUserStateVersionPlayedWith = 0; // the layout of this document, see `GetPlayerStateVersion`
    int32_t Version = 0;                           // one more with every save
    int64_t Owner = -1;                            // a user id; -1 if the document belongs to nobody yet
    int32_t TileBackId = 0;
    std::optional<List> SelectedBoosters; // the hand for the next match, by internal names
    std::optional<List> ActiveChallenges; // see `DailyChallengeProgress::ParseToString`
    // Earlier versions of the game had a single challenge, and stored it in these three.
    OptionalText ActiveChallenge;
    int64_t DailyChallengeTimestampEnd = 0;
    int32_t CompletedAmountOnChallenge = 0;

    List NewlyUnlockedBoosters; // cards that are still marked as new
    List RecentOpponents;       // the last one first; see `FriendsMethods::GetRecentOpponentId`
    std::optional<List> DailyCardsInShop;
    int64_t DailyCardsTimestampEnd = 0; // when the shop offers other cards
    bool TutorialPlayed = false;
    bool UserSetPassword = false;
    int32_t IntroGamesCount = 0; // introduction matches that the player has yet to play
    bool StoreLocked = false;    // between the tutorial's match and its visit to the shop
    int32_t GamesPlayed = 0;     // counted by `GameFlow`, not by `UpdateGameCompleted`
    int32_t GamesWon = 0;
    int32_t GamesDraw = 0;
    int32_t BestGameScore = 0;
    List BoosterUsageStats; // "number of games,booster"
    OptionalText BestWord;
    std::optional<std::vector<int32_t>> BestWordTilePoints;
    int32_t BestWordScore = 0;
    int32_t CurrentWinStreak = 0;
    int32_t CurrentLooseStreak = 0; // lost matches in a row
    int32_t BestWinStreak = 0;
    int32_t AccumulatedScore = 0;
    int32_t PlayedTiles = 0;
    int32_t currentEnergy = -1; // -1: not set yet
    int64_t lastEnergyGivenTimestamp = 0;
    int32_t rateusPopupShownCount = 0;
    int64_t rateusPopupShownTimestamp = 0;
    int32_t rateusPopupResponded = 0; // 0: the player hasn't answered yet
    // The tournament in which the player takes part: one run.
    List TournamentBoosterUsages; // cards that are used up
    int32_t TournamentLosses = 0;
    int32_t TournamentWins = 0;
    OptionalText TournamentUUID;      // the run's id
    bool FreeTournamentUsed = false;  // set only by earlier versions of the game
    std::string ActiveTournamentTier; // empty if there is no run
    List TournamentHighestWins;       // "tournament,wins"
    bool ActiveTournament = false;    // set only by earlier versions of the game

    int32_t totalFriendRewardsClaimed = 0;
    int32_t totalFriendsRecruited = 0;
    int64_t AdsFreeTimestamp = 0; // when advertising begins again; 0: it was never off, -1: it is off for ever
    int64_t StarterBundleEndsTimestamp = 0; // 0: the offer hasn't been shown yet
    List LastPurchasedBoosters;             // products, the last one first
    bool FirstPurchaseMade = false;         // not used by this version of the game, like the next one
    bool FirstBoosterMade = false;
    int64_t UnlimitedEnergyTimestamp = 0; // when it ends
    int32_t UnlimitedEnergyType = 0;      // 1: by the small product, 2: by the big one
    bool HasLinkedDevice = false;         // another device was linked to this account by a code

    FIELDS(TWUserState, HighestUserStateVersionPlayedWith, Version, Owner, TileBackId, SelectedBoosters,
           ActiveChallenges, ActiveChallenge, DailyChallengeTimestampEnd, CompletedAmountOnChallenge,
           NewlyUnlockedBoosters, RecentOpponents, DailyCardsInShop, DailyCardsTimestampEnd, TutorialPlayed,
           UserSetPassword, IntroGamesCount, StoreLocked, GamesPlayed, GamesWon, GamesDraw, BestGameScore,
           BoosterUsageStats, BestWord, BestWordTilePoints, BestWordScore, CurrentWinStreak, CurrentLooseStreak,
           BestWinStreak, AccumulatedScore, PlayedTiles, currentEnergy, lastEnergyGivenTimestamp, rateusPopupShownCount,
           rateusPopupShownTimestamp, rateusPopupResponded, TournamentBoosterUsages, TournamentLosses, TournamentWins,
           TournamentUUID, FreeTournamentUsed, ActiveTournamentTier, TournamentHighestWins, ActiveTournament,
           totalFriendRewardsClaimed, totalFriendsRecruited, AdsFreeTimestamp, StarterBundleEndsTimestamp,
           LastPurchasedBoosters, FirstPurchaseMade, FirstBoosterMade, UnlimitedEnergyTimestamp, UnlimitedEnergyType,
           HasLinkedDevice)

    // The hand that the player is choosing on this device: three names, of which some may be empty. Never stored.
    List& GetSelectedBoostersLocal();
    void ClearSelectedBoosters();
    std::optional<List> SelectedBoostersLocal;
    List SelectedBoostersTournamentLocal = List(3); // the same for a tournament

    // Returns the selected boosters. First repairs the selection in the document if need be. Fewer than three boosters
    // are replaced by the start set. A booster that this version of the game doesn't know is replaced by a random
    // booster of the start set.
    std::vector<std::shared_ptr<const Booster>> ConvertedSelectedBoosters();
    // Stores the word if it is the player's best, and counts its tiles.
    void UpdatePlayedWord(const std::string& word, int32_t score, int32_t playedTiles,
                          const std::vector<int32_t>& tileScores);
    // Updates the statistics and streaks. `score` is the player's own.
    void UpdateGameCompleted(PlayerEndGameStatusProto endStatus, int32_t score);
    // Counts one more game in which the booster was used.
    void UsedBooster(const Booster& booster);

    int32_t AverageScore() const { return GamesPlayed > 0 ? AccumulatedScore / GamesPlayed : 0; }
    int32_t GamesLost() const { return GamesPlayed - GamesWon - GamesDraw; }
    // In the stored order, without entries that can't be read.
    std::vector<BoosterUsage> ConvertedBoosterUsageStats() const;
    // The most used first, then by name.
    std::vector<BoosterUsage> GetAllBoosterUsageStats() const;
    std::optional<BoosterUsage> GetBoosterUsage(std::string_view boosterId) const;
    std::optional<BoosterUsage> FavouriteBooster() const;

    std::vector<::TournamentHighestWins> ConvertedTournamentHighestWins() const;
    void SetTournamentHighestWins(const std::vector<::TournamentHighestWins>& wins);

    // The daily cards, without those that this version of the game doesn't know.
    std::vector<std::shared_ptr<const Booster>> ConvertedDailyCardsInShop() const;
    void SetDailyCardsInShop(const std::vector<std::shared_ptr<const Booster>>& boosters);

    // Today's challenges; some entries may be empty. Null without a player. After changing one, call
    // `DailyChallengesUpdated` and save the document.
    std::vector<DailyChallengeProgress>* GetActiveDailyChallenges();
    int32_t GetActiveChallengeCount() const;
    void EnsureChallenge(int32_t index); // adds empty entries until there is one with this index
    DailyChallengeProgress& GetDailyChallenge(int32_t index);
    void SetDailyChallenge(int32_t index, const std::shared_ptr<const DailyChallenge>& challenge);
    void DailyChallengesUpdated();                               // writes them to `ActiveChallenges`
    void ResetChallenges();                                      // during the tutorial, its challenge begins again
    std::vector<DailyChallengeProgress> m_activeDailyChallenges; // parsed from `ActiveChallenges` at the first use

    bool HasUserUnlimitedEnergy() const { return UnlimitedEnergyEnds() > 0; }
    // How long energy stays unlimited, in milliseconds: negative once that has ended, 0 if it never was.
    int64_t UnlimitedEnergyEnds() const;

    // The layout of this document that every build understands.
    static constexpr int32_t UserStateVersion = 1;
    // The layout that this version of the game writes, according to the server's settings.
    static int32_t GetPlayerStateVersion();
};
