/*
 * Registers the component type that `Player` adds to its "sequences" object.
 */
#include "tests/support/Player.h"

REGISTER_COMPONENT(SequenceOwner)
