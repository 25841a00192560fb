/*
 * Only registers the component; its class is defined in the header.
 */
#include "menus/DailyChallengeController.h"

REGISTER_COMPONENT(DailyChallengeController)
