#pragma once

#include "platform/touch/BoxCollider.h"

// The touch layer's own view of the colliders of the current world.
const std::vector<BoxCollider*>& EnabledColliders();
// What a finger would touch first: the nearer one, and of two equally near ones the later in the tree.
bool IsNearer(const ColliderHit& hit, const ColliderHit& than);
bool IsLaterInTree(const SceneObject& object, const SceneObject& than);
