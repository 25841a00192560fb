/*
 * Registers the component `Hands` here, so that including the header elsewhere doesn't repeat this
 * registration.
 */
#include "tests/peers/realtime/Player.h"

REGISTER_COMPONENT(Hands)
