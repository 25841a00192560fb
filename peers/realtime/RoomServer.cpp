/*
 * Keeps a list of rooms, all opened with the same rules and reward function, and drops one only
 * when its own update says that it is done.
 */
#include "peers/realtime/RoomServer.h"

#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"

RoomServer::RoomServer(RoomRules rules, RewardFunction reward) : m_rules(rules), m_reward(std::move(reward)) {}

std::shared_ptr<Room> RoomServer::Open(std::array<MatchPlayer, 2> players, int64_t now)
{
    const std::string id = ToHex(Crypto::RandomBytes(16));
    return m_rooms.emplace_back(std::make_shared<Room>(id, std::move(players), m_rules, m_reward, now));
}

void RoomServer::Update(int64_t now)
{
    // `Room::Update` returns false once the room is no longer needed.
    std::erase_if(m_rooms, [now](const auto& room) { return !room->Update(now); });
}

void RoomServer::Finish()
{
    for (const auto& room : m_rooms)
        room->Finish();
}

std::optional<int32_t> RoomServer::FindTurnOf(int64_t userId) const
{
    // A room stays listed for a while after its match, but then gives no turn, so the search goes
    // on.
    for (const auto& room : m_rooms)
        if (const auto turn = room->GetTurnOf(userId)) return turn;
    return {};
}
