#pragma once

#include "realtime/connection/ConnectionParameters.h"

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

class ServedClient;

// Who may connect. A ticket is a secret payload with a cipher key of its own, made for one client of one server; it
// ends with that client.
class Tickets {
public:
    struct Ticket {
        std::vector<uint8_t> encryptionKey;
        std::weak_ptr<ServedClient> client;
    };

    void SetAddress(std::string ip, int port);

    OstrelRTP::ConnectionParameters Issue(const std::shared_ptr<ServedClient>& client);
    // Null if the payload is unknown, or its client is gone.
    const Ticket* Find(std::span<const uint8_t> initPayload) const;

private:
    std::string m_ip = "127.0.0.1";
    int m_port = 0;
    std::map<std::string, Ticket, std::less<>> m_tickets;
    size_t m_sizeToTidy = 64;
};
