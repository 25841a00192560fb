#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <string>
#include <vector>

namespace OstrelRTP {

// The address of a server, and what identifies this client there. `initPayload` and `encryptionKey` are base64, and
// secrets: never log them.
struct ConnectionParameters {
    std::string ip; // or a host name
    int port = 0;
    std::string initPayload;
    std::string encryptionKey;

    std::vector<uint8_t> GetInitPayload() const;
    std::vector<uint8_t> GetEncryptionKey() const;

    FIELDS(ConnectionParameters, ip, port, initPayload, encryptionKey)
};

} // namespace OstrelRTP
