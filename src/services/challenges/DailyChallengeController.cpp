#include "services/challenges/DailyChallengeController.h"

REGISTER_COMPONENT(DailyChallengeController)
