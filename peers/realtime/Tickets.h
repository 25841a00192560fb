#pragma once

#include "realtime/connection/ConnectionParameters.h"

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

class ServedClient;

// Says who may connect to the real-time servers. A client gets a ticket for the match server from the backend, and one
// for its room from the match server. A ticket is a secret payload, which is the first thing that the client sends, and
// the key that encrypts everything after it. It is valid as long as its `ServedClient` exists.
class Tickets {
public:
    struct Ticket {
        std::vector<uint8_t> encryptionKey;
        std::weak_ptr<ServedClient> client;
    };

    // Sets where clients connect; each ticket contains it.
    void SetAddress(std::string ip, int port);

    OstrelRTP::ConnectionParameters Issue(const std::shared_ptr<ServedClient>& client);
    // Returns null if the payload is unknown, or its client no longer exists.
    const Ticket* Find(std::span<const uint8_t> initPayload) const;

private:
    std::string m_ip = "127.0.0.1";
    int m_port = 0;
    std::map<std::string, Ticket, std::less<>> m_tickets;
    size_t m_cleanUpSize = 64; // once there are so many tickets, those that are no longer valid are removed
};
