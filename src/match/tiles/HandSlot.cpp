#include "match/tiles/HandSlot.h"

#include "match/tiles/PlayerHand.h"

REGISTER_COMPONENT(HandSlot)
