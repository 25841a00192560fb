#include "tests/support/Player.h"

REGISTER_COMPONENT(Hands)
