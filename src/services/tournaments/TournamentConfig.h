#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

enum class BackgroundColor : int32_t { Blue = 0, Yellow = 1, Green = 2 };
ENUMERATORS(BackgroundColor, Blue, Yellow, Green)

// Names of products by the number of wins that they are given for; an empty one stands for nothing.
using ProductsByWins = std::optional<std::vector<std::string>>;

// One ladder of prizes.
struct TournamentTier {
    std::string id;
    std::string entryFeeProduct; // its first price is the fee; empty: free
    bool firstEntryFree = false; // each year
    ProductsByWins oneTimeProducts;
    ProductsByWins rewardProducts;
    FIELDS(TournamentTier, id, entryFeeProduct, firstEntryFree, oneTimeProducts, rewardProducts)

    // Records of wins are kept for each tier and year.
    std::string GetPersistenceId() const;
};

struct Tournament {
    std::string headerKey; // its title's text
    // In UTC. An empty date never comes, or never passes.
    std::string startDate;
    std::string endDate;
    std::string lastDateToEnter;
    int32_t daysBeforeToShow = 5;
    bool tutorial = false; // for new players
    BackgroundColor backgroundColor = BackgroundColor::Blue;
    ProductsByWins overallOneTimeRewards; // once a year, in whichever tier
    int32_t maxLosses = 3;
    int32_t maxWins = 12;
    bool depricated = false; // only who plays it still sees it
    std::vector<TournamentTier> tournamentTiers;
    FIELDS(Tournament, headerKey, startDate, endDate, lastDateToEnter, daysBeforeToShow, tutorial, backgroundColor,
           overallOneTimeRewards, maxLosses, maxWins, depricated, tournamentTiers)

    // Milliseconds since 1970. An empty or unreadable date is the year 1.
    int64_t GetStartDate() const;
    int64_t GetEndDate() const;
    int64_t GetLastDateToEnter() const;

    bool HasTournamentStarted() const; // and not ended
    bool IsTournamentOpenForEntry() const;
    bool HasTournamentEnded() const;
};

// The document "TournamentConfig1" of the server's settings.
struct TournamentConfig {
    std::vector<Tournament> tournaments;
    FIELDS(TournamentConfig, tournaments)
};
