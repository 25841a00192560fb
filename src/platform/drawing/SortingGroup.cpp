/*
 * Registers the component, which publishes no fields of its own.
 */
#include "platform/drawing/SortingGroup.h"

REGISTER_COMPONENT(SortingGroup)
