/*
 * Registers `ObserverHandler` as a component and has no other code.
 */
#include "social/ObserverHandler.h"

REGISTER_COMPONENT(ObserverHandler)
