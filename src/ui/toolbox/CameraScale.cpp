/*
 * Registers the component, which sets its scale once, on start.
 */
#include "ui/toolbox/CameraScale.h"

REGISTER_COMPONENT(CameraScale)
