/*
 * Registers HandSlot as a component and adds no behaviour of its own.
 */
#include "matchscreen/tiles/HandSlot.h"

#include "match/PlayerHand.h"

REGISTER_COMPONENT(HandSlot)
