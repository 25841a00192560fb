/*
 * Registers the booster card's padlock, whose behaviour comes from `Padlock`.
 */
#include "boosters/cards/LockedBoosterEffect.h"

REGISTER_COMPONENT(LockedBoosterEffect)
