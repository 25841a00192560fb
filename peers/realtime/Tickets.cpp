/*
 * Issues random tickets that lead a connecting client to its `ServedClient`, which they don't keep
 * alive: a ticket lapses with its client.
 */
#include "peers/realtime/Tickets.h"

#include "peers/realtime/ServedClient.h"
#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"

#include <algorithm>

void Tickets::SetAddress(std::string ip, int port)
{
    m_ip = std::move(ip);
    m_port = port;
}

OstrelRTP::ConnectionParameters Tickets::Issue(const std::shared_ptr<ServedClient>& client)
{
    if (m_tickets.size() >= m_cleanUpSize) {
        std::erase_if(m_tickets, [](const auto& ticket) { return ticket.second.client.expired(); });
        // Doubling keeps clean-ups rare: if 100 tickets remain, the next one comes at 200; if 10
        // remain, at 64.
        m_cleanUpSize = std::max<size_t>(64, 2 * m_tickets.size());
    }
    const std::string payload = Crypto::RandomBytes(24); // the first thing that the client sends
    const std::string key = Crypto::RandomBytes(16);     // encrypts everything after it
    m_tickets[payload] = {{key.begin(), key.end()}, client};
    return {m_ip, m_port, ToBase64(payload), ToBase64(key)};
}

const Tickets::Ticket* Tickets::Find(std::span<const uint8_t> initPayload) const
{
    const std::string_view payload(reinterpret_cast<const char*>(initPayload.data()), initPayload.size());
    const auto found = m_tickets.find(payload);
    // A lapsed ticket can stay in the map until the next clean-up, so it has to be ruled out here.
    return found == m_tickets.end() || found->second.client.expired() ? nullptr : &found->second;
}
