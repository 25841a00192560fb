#include "bots/events/AiEventExecutor.h"
