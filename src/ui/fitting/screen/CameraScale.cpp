/*
 * Registers the `CameraScale` component and has no other code.
 */
#include "ui/fitting/screen/CameraScale.h"

REGISTER_COMPONENT(CameraScale)
