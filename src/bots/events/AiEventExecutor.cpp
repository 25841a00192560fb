#include "bots/events/AiEventExecutor.h"

REGISTER_COMPONENT(AiEventExecutor)
