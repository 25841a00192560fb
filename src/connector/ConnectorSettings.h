#pragma once

#include "platform/json/Record.h"

#include <string>

namespace OstrelConnector {

// The address of the backend, and the keys that the game shares with it. Read from the resource
// "settings/backend.json": a released build ships its own, the repository holds values for development only. Never
// logged.
struct ConnectorSettings {
    std::string productionUrl; // without "/api/"; empty: the game starts a backend of its own
    std::string stagingUrl;
    std::string applicationKey;
    std::string sharedKey; // AES, 32 bytes as hex
    std::string fileIv;    // 16 bytes as hex; files written with another can't be read
    std::string signingPrefix;
    std::string passwordSalt;
    FIELDS(ConnectorSettings, productionUrl, stagingUrl, applicationKey, sharedKey, fileIv, signingPrefix, passwordSalt)

    // Returns the settings of the current world. Throws if the resource is missing or broken, since nothing can be
    // stored or sent without it.
    static const ConnectorSettings& Current();
};

} // namespace OstrelConnector
