#include "collection/packs/RevealCardEffect.h"

REGISTER_COMPONENT(RevealCardEffect)
