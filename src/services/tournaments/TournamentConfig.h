#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <string>
#include <vector>

enum class BackgroundColor : int32_t { Blue = 0, Yellow = 1, Green = 2 };
ENUMERATORS(BackgroundColor, Blue, Yellow, Green)

// One ladder of prizes. The lists of products have an entry for each number of wins, which may be empty.
struct TournamentTier {
    std::string id;
    std::string entryFeeProduct; // empty: free
    bool firstEntryFree = false;
    std::vector<std::string> oneTimeProducts;
    std::vector<std::string> rewardProducts;
    FIELDS(TournamentTier, id, entryFeeProduct, firstEntryFree, oneTimeProducts, rewardProducts)
};

// Dates are in UTC.
struct Tournament {
    std::string headerKey; // its title's text
    std::string startDate;
    std::string endDate;
    std::string lastDateToEnter;
    int32_t daysBeforeToShow = 5;
    bool tutorial = false; // for new players
    BackgroundColor backgroundColor = BackgroundColor::Blue;
    std::vector<std::string> overallOneTimeRewards; // products, one for each number of wins
    int32_t maxLosses = 3;
    int32_t maxWins = 12;
    bool depricated = false; // only who plays it still sees it
    std::vector<TournamentTier> tournamentTiers;
    FIELDS(Tournament, headerKey, startDate, endDate, lastDateToEnter, daysBeforeToShow, tutorial, backgroundColor,
           overallOneTimeRewards, maxLosses, maxWins, depricated, tournamentTiers)
};

// The document "TournamentConfig1" of the server's settings.
struct TournamentConfig {
    std::vector<Tournament> tournaments;
    FIELDS(TournamentConfig, tournaments)
};
