#include "services/friends/ObserverHandler.h"

REGISTER_COMPONENT(ObserverHandler)
