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

// The room of a match against a bot. It begins with the match's first state, and gives every turn a clock of its own.
class TWEmulatedRoomHandler : public OstrelRTP::EmulatedRoomHandler {
public:
    // In the running match, whose board and bag are set up. `turns` are those of both players.
    TWEmulatedRoomHandler(int32_t turns, const std::array<Ref<GamePlayer>, 2>& playersInOrder);

    // The cards that a player brings into a match.
    static std::vector<std::shared_ptr<ExecutableBooster>> GetBoostersForUser(TWUserState& userState);

protected:
    std::vector<uint8_t> ProcessStateUpdate(const std::string& stateKey, std::vector<uint8_t> stateBytes) override;
};
