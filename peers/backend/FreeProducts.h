#pragma once

#include "connector/Commerce.h"
#include "peers/backend/Books.h"
#include "peers/backend/Configuration.h"

#include <cstdint>
#include <string>

// Names of rules for `Books::Claim`. The first two are followed by the product's name.
inline const std::string TaskRule = "task ";
inline const std::string TournamentEntryRule = "entry ";
inline const std::string TournamentWinRule = "won";      // each win that no prize has paid yet
inline const std::string InvitedFriendsRule = "invited"; // each friend who came by the player's invitation

// A player's request for something that costs nothing.
struct FreeClaim {
    const Configuration& configuration;
    Books& books;
    int64_t player = 0;
    int32_t experience = 0;
    int64_t now = 0;
};

// Whether the player may have the product for nothing, now. If so, that is noted: gifts are given once, level-ups once
// a level, a card for each opened pack, and so on. What no rule allows can't be had at all.
bool ClaimFreeProduct(const FreeClaim& call, const OstrelConnector::CommerceProduct& product);
