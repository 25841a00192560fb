/*
 * Holds a client's current link and tells the subclass when it changes.
 */
#include "peers/realtime/ServedClient.h"

#include <utility>

ServedClient::~ServedClient()
{
    if (m_link) m_link->Close();
}

void ServedClient::Connect(std::shared_ptr<ClientLink> link)
{
    // The new link is stored first, so a `Disconnect` for the old one changes nothing.
    if (const auto previous = std::exchange(m_link, std::move(link))) previous->Close();
    OnConnected();
}

void ServedClient::Disconnect(const ClientLink& link)
{
    if (m_link.get() != &link) return; // replaced by `Connect`: the client has connected again
    m_link.reset();
    OnDisconnected();
}

void ServedClient::Send(const OstrelRTP::Message& message)
{
    if (m_link) m_link->Send(message);
}
