#pragma once

#include "platform/drawing/Bounds.h"

#include <string_view>

class SceneObject;
class Transform;

// Measures what an object tree shows, and switches it.
namespace DisplayUtils {

// In the world: what the object and the active objects below it show. Holds the object's position if it shows nothing
// itself.
Bounds GetRendererBoundsOfSceneObjectAndAllChildren(const SceneObject& object);
// Relative to `transform`, whose origin is always included. Everything that is drawn counts, switched on or not, except
// for sparks, trails and what is below an object that is switched off. Empty if there is nothing.
Bounds GetRendererBoundsInChildren(const Transform& transform);
// Each in its own space, inactive ones included.
Bounds GetMeshBoundsOfSceneObjectAndAllChildren(const SceneObject& object);

// These act on the object itself and, if asked, on the active objects below it.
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
