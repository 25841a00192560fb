/*
 * Registers the base component of the result screen's rows.
 */
#include "matchscreen/rewards/Reward.h"

REGISTER_COMPONENT(Reward)
