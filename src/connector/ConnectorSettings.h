#pragma once

#include "platform/json/Record.h"

#include <string>

namespace OstrelConnector {

// What the game and its backend have agreed on. Read from the resource "settings/backend.json": a released build ships
// its own, the repository holds values for development only. Never logged.
struct ConnectorSettings {
    std::string productionUrl; // without "/api/"; empty: the game starts a backend of its own
    std::string stagingUrl;
    std::string applicationKey;
    std::string sharedKey; // AES, 32 bytes as hex
    std::string fileIv;    // 16 bytes as hex; files written with another can't be read
    std::string signingPrefix;
    std::string passwordSalt;
    FIELDS(ConnectorSettings, productionUrl, stagingUrl, applicationKey, sharedKey, fileIv, signingPrefix, passwordSalt)

    // The current world's. Throws when the resource is missing or broken: without it nothing can be stored or sent.
    static const ConnectorSettings& Current();
};

} // namespace OstrelConnector
