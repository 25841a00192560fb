#pragma once

#include "connector/Settings.h"
#include "peers/backend/Catalogue.h"
#include "peers/backend/HelpDesk.h"
#include "services/boosters/BoosterEnums.h"
#include "services/commerce/CommerceConfig.h"
#include "services/commerce/ProductConfigMethods.h"
#include "services/commerce/ShopConfigMethods.h"
#include "services/settings/GameConfig.h"
#include "services/settings/OneTileGiftConfigMethods.h"
#include "services/tournaments/TournamentConfig.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// A booster card, as far as the backend has to know it.
struct Card {
    std::string name;     // taken from the file's name, not from its content
    int32_t manaCost = 0; // also the card's price in energy
    RarityLevel rariry = RarityLevel::Common;
    FIELDS(Card, manaCost, rariry)
};

// The game's configuration: the documents that clients get, and the parts of them that the backend itself needs.
struct Configuration {
    // The text of every file in the resource folder "backend", by the file's name. "{year}" is replaced by the year.
    std::vector<OstrelConnector::Settings::SettingProperty> documents;

    GameConfig game;
    CommerceConfig commerce;
    ProductConfig products;
    ShopConfig shop;
    TournamentConfig tournaments;
    OneTimeGiftConfig gifts;
    std::vector<Card> cards;                    // all cards of the game, in the order of their names
    int32_t terms = HelpDesk::GetTermsNumber(); // the number of the current terms of service

    // Built from all of the above.
    std::unique_ptr<const Catalogue> catalogue;

    explicit Configuration(int32_t year);
};
