#pragma once

#include "realtime/room/IProtoObject.h"
#include "realtime/schema/end_state_generated.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

struct TWPublicUserState;

// How a match has ended for one player.
struct EndStateForPlayer {
    PlayerEndGameStatusProto m_status = PlayerEndGameStatusProto::DoNotUse;
    int32_t m_gainedCoins = 0;
    std::shared_ptr<TWPublicUserState> m_prevPublicClientUserState; // before the match
    std::shared_ptr<TWPublicUserState> m_newPublicClientUserState;
    std::optional<std::string> m_prevPublicClientStringState; // both states again, as the texts that the room has sent
    std::optional<std::string> m_newPublicClientStringState;
    int64_t resetTimeInUtc = 0; // when coins can be won again, in Unix milliseconds; 0 if they can be won now
};

// The result of a match, which its room publishes at the end.
class EndState : public IProtoObject {
public:
    static const char* GetEndStateId() { return "EndState"; }

    void FromBytes(std::span<const uint8_t> bytes) override;
    // Always throws, since only a room writes the result.
    std::vector<uint8_t> ToBytes() const override;

    // How the match has ended for the player on this device.
    const EndStateForPlayer& GetLocalPlayerEndState() const;

    // In the order of the players in the match's `GameState`.
    EndStateForPlayer m_player1EndState;
    EndStateForPlayer m_player2EndState;
};
