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

// What the backend has to know of a booster: its price in energy, and how rare it is.
struct Card {
    std::string name;
    int32_t manaCost = 0;
    RarityLevel rariry = RarityLevel::Common;
    FIELDS(Card, manaCost, rariry)
};

// The game's configuration: what clients get, and the backend keeps to itself.
struct Configuration {
    // Every file of the resource folder "backend", named after the file. "{year}" in it stands for the current one.
    std::vector<OstrelConnector::Settings::SettingProperty> documents;

    GameConfig game;
    CommerceConfig commerce;
    ProductConfig products;
    ShopConfig shop;
    TournamentConfig tournaments;
    OneTimeGiftConfig gifts;
    std::vector<Card> cards; // all of the game, by name
    int32_t terms = HelpDesk::GetTermsNumber();

    // Built from all of the above.
    std::unique_ptr<const Catalogue> catalogue;

    explicit Configuration(int32_t year);
};
