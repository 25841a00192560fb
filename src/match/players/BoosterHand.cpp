/*
 * Registers the two booster components with the platform's object system.
 */
#include "match/players/BoosterHand.h"

REGISTER_COMPONENT(BoosterHand)
REGISTER_COMPONENT(BoosterQueue)
