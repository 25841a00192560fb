/*
 * Registers `Reward` as a component and defines nothing else here.
 */
#include "menus/rewards/Reward.h"

REGISTER_COMPONENT(Reward)
