/*
 * Registers `AdFadeout` among the platform's components.
 */
#include "app/ads/AdFadeout.h"

REGISTER_COMPONENT(AdFadeout)
