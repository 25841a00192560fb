#pragma once

#include "platform/touch/BoxCollider.h"

// What `TouchInput` needs of the colliders, besides `BoxCollider`'s own functions.

const std::vector<BoxCollider*>& EnabledColliders();
// Whether a finger touches `hit` rather than `than`: it is nearer, or equally near and later in the tree of objects.
bool IsNearer(const ColliderHit& hit, const ColliderHit& than);
bool IsLaterInTree(const SceneObject& object, const SceneObject& than);
