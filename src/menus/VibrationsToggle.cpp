/*
 * Registers the `VibrationsToggle` component, whose code is all in its header.
 */
#include "menus/VibrationsToggle.h"

REGISTER_COMPONENT(VibrationsToggle)
