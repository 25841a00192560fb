#pragma once

#include "platform/drawing/Bounds.h"

#include <string_view>

class SceneObject;
class Transform;

// Measures what a tree of objects shows, and switches its renderers and colliders on and off.
namespace DisplayUtils {

// Returns the bounds, in the world, of what the object and the active objects below it show. They include the object's
// position if the object itself shows nothing.
Bounds GetRendererBoundsOfSceneObjectAndAllChildren(const SceneObject& object);
// Returns the bounds relative to `transform`, whose origin they always include. Renderers that are switched off count,
// too, but not particles, trails, and what is below an inactive object. Empty if nothing is left.
Bounds GetRendererBoundsInChildren(const Transform& transform);
// Merges the bounds that each renderer has in its own space, without regard to positions. Includes inactive objects.
Bounds GetMeshBoundsOfSceneObjectAndAllChildren(const SceneObject& object);

// These change the target itself and, with `includeAllChildren`, the active objects below it.
void SetRendererState(SceneObject& target, bool includeAllChildren, bool state);
void DisableRenderer(SceneObject& target, bool includeAllChildren = true);
void EnableRenderer(SceneObject& target, bool includeAllChildren = true);
void SetColliderState(SceneObject& target, bool includeAllChildren, bool state);
void DisableCollider(SceneObject& target, bool includeAllChildren = true);
void EnsableCollider(SceneObject& target, bool includeAllChildren = true);
void DisableRendererAndCollider(SceneObject& target, bool includeAllChildren = true);
void EnableRendererAndCollider(SceneObject& target, bool includeAllChildren = true);
void SetSortingLayerName(SceneObject& target, std::string_view sortingLayerName, bool includeAllChildren = true);
void SetLayer(SceneObject& target, std::string_view layer, bool includeAllChildren = true);

} // namespace DisplayUtils
