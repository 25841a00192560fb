/*
 * Sets the target once, at start, to a fixed number.
 */
#include "app/startup/TargetFrameRate.h"

#include "platform/objects/Time.h"

REGISTER_COMPONENT(TargetFrameRate)

void TargetFrameRate::OnStart() { Time::SetTargetFrameRate(60); }
