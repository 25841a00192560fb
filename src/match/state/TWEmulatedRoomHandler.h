#pragma once

#include "platform/objects/Ref.h"
#include "realtime/room/EmulatedRoomHandler.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

class ExecutableBooster;
class GamePlayer;
struct TWUserState;

// The room of a match that takes place on this device alone, against a bot. It creates the match's first state, and
// sets the times at which each turn begins and ends.
class TWEmulatedRoomHandler : public OstrelRTP::EmulatedRoomHandler {
public:
    // Call it when the board of the running match is set up. `turns` is the number of turns of both players together.
    TWEmulatedRoomHandler(int32_t turns, const std::array<Ref<GamePlayer>, 2>& playersInOrder);

    // Returns the cards that the player has chosen for the match.
    static std::vector<std::shared_ptr<ExecutableBooster>> GetBoostersForUser(TWUserState& userState);

protected:
    std::vector<uint8_t> ProcessStateUpdate(const std::string& stateKey, std::vector<uint8_t> stateBytes) override;
};
