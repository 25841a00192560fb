/*
 * Registers the item's component; its functions are defined in the header.
 */
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(ClickableItem)
