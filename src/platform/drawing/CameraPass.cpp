/*
 * Registers the abstract component `CameraPass`; derived classes supply `Prepare`.
 */
#include "platform/drawing/CameraPass.h"

REGISTER_COMPONENT(CameraPass)
