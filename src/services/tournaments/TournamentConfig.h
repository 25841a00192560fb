#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

enum class BackgroundColor : int32_t { Blue = 0, Yellow = 1, Green = 2 };
ENUMERATORS(BackgroundColor, Blue, Yellow, Green)

// Names of products by the number of wins that they are given for; an empty name stands for no product.
using ProductsByWins = std::optional<std::vector<std::string>>;

// One level of a tournament, with its own fee, and a prize for each number of wins.
struct TournamentTier {
    std::string id;
    std::string entryFeeProduct;    // the product's first price is the fee; empty if there is none
    bool firstEntryFree = false;    // each year
    ProductsByWins oneTimeProducts; // given once a year
    ProductsByWins rewardProducts;
    FIELDS(TournamentTier, id, entryFeeProduct, firstEntryFree, oneTimeProducts, rewardProducts)

    // Records of wins are kept for each tier and year.
    std::string GetPersistenceId(int32_t year) const { return id + "_" + std::to_string(year); }
};

// A date in UTC, parsed only once because screens ask for it every frame.
struct TournamentDate {
    std::string text;
    int64_t time; // milliseconds since 1970; the year 1 if the text is empty or unreadable

    TournamentDate(std::string written = "");
    bool IsEmpty() const { return text.empty(); }
};
void ReadValue(const JsonValue& json, TournamentDate& date);
void WriteValue(JsonWriter& json, const TournamentDate& date);

// Where a tournament stands at a moment.
struct TournamentSeason {
    bool isUnderWay = true;
    bool isOpenForEntry = true;
    bool hasEnded = false;
    int32_t year = 0; // the year under which the wins of a run are recorded
};

// A tournament takes place once a year, or always. Players choose one of its tiers.
struct Tournament {
    std::string headerKey; // the key of the title's text
    // An empty date sets no limit.
    TournamentDate startDate;
    TournamentDate endDate;
    TournamentDate lastDateToEnter;
    int32_t daysBeforeToShow = 5; // how long before its start the tournament is announced
    bool tutorial = false;        // for new players
    BackgroundColor backgroundColor = BackgroundColor::Blue;
    ProductsByWins overallOneTimeRewards; // once a year, in whichever tier
    int32_t maxLosses = 3;                // a run ends after so many losses, or after `maxWins` wins
    int32_t maxWins = 12;
    bool depricated = false; // only players who take part in it still see it
    std::vector<TournamentTier> tournamentTiers;
    FIELDS(Tournament, headerKey, startDate, endDate, lastDateToEnter, daysBeforeToShow, tutorial, backgroundColor,
           overallOneTimeRewards, maxLosses, maxWins, depricated, tournamentTiers)

    int64_t GetStartDate() const { return startDate.time; }
    int64_t GetEndDate() const { return endDate.time; }
    int64_t GetLastDateToEnter() const { return lastDateToEnter.time; }

    // The backend uses this function, too.
    TournamentSeason GetSeason(int64_t now) const;
    // These are about the current server time.
    bool HasTournamentStarted() const; // and not ended
    bool IsTournamentOpenForEntry() const;
    bool HasTournamentEnded() const;
};

// The document "TournamentConfig1" of the server's settings.
struct TournamentConfig {
    std::vector<Tournament> tournaments;
    FIELDS(TournamentConfig, tournaments)
};
