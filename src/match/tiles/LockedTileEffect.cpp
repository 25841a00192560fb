/*
 * Registers the lock effect; its closing and opening animations come from `Padlock`.
 */
#include "match/tiles/LockedTileEffect.h"

REGISTER_COMPONENT(LockedTileEffect)
