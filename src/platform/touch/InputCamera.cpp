#include "platform/touch/InputCamera.h"

REGISTER_COMPONENT(InputCamera)
