/*
 * Resets the object's world x and y to 0 on disabling.
 */
#include "ui/toolbox/ZeroPosition.h"

#include "platform/objects/Transform.h"

REGISTER_COMPONENT(ZeroPosition)

void ZeroPosition::OnDisable() { GetTransform().SetPosition({0, 0, GetTransform().GetPosition().z}); }
