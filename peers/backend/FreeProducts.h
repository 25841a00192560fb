#pragma once

#include "connector/Commerce.h"
#include "peers/backend/Books.h"
#include "peers/backend/Configuration.h"

#include <cstdint>
#include <string>

// Rules for `Books::Claim` that other files need, too. To the first two, a product's name is appended.
inline const std::string TaskRule = "task ";
inline const std::string TournamentEntryRule = "entry ";
inline const std::string TournamentWinRule = "won";      // one claim for each win that hasn't been used for a prize yet
inline const std::string InvitedFriendsRule = "invited"; // one claim for each friend whom the player has invited

// Who asks for a free product, and what decides whether they get it.
struct FreeClaim {
    const Configuration& configuration;
    Books& books;
    int64_t player = 0;
    int32_t experience = 0;
    int64_t now = 0;
};

// Returns whether the player may have the product for nothing at this time. If so, also records that they got it: a
// gift is given once, a level's reward once for each level, a card once for each opened pack, and so on.
bool ClaimFreeProduct(const FreeClaim& claim, const OstrelConnector::CommerceProduct& product);
