#pragma once

#include "matchscreen/flow/GamePlayer.h"

// The other player, mirrored from the room.
class OpponentGamePlayer : public GamePlayer {
    PUBLISH(OpponentGamePlayer, GamePlayer)
};
