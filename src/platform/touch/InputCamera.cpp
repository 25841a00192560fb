#include "platform/touch/InputCamera.h"

// Its functions are in `TouchInput.cpp`, where the enabled cameras are listed.
REGISTER_COMPONENT(InputCamera)
