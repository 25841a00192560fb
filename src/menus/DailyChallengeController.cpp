#include "menus/DailyChallengeController.h"
