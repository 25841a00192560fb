/*
 * Merges the bounds of renderers over a tree of objects, and applies settings to a tree. The
 * measuring functions collect into an optional box, which tells "nothing found yet" from a box at
 * the origin. Two of them leave the walk to `VisitComponents`; `GetRendererBoundsInChildren` walks
 * the tree by itself, as it has to carry a matrix down. The setters all end in `ForEach`, which
 * treats the target apart from the objects below it.
 */
#include "ui/display/DisplayUtils.h"

#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/Renderer.h"
#include "platform/drawing/Trail.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/BoxCollider.h"

#include <optional>

namespace {

// Grows `bounds` until it holds `other`. The first box is taken as it is, since starting from a
// default box could pull the origin in. For example, x from 2 to 3 and then x from 5 to 6 give x
// from 2 to 6.
void Include(std::optional<Bounds>& bounds, const Bounds& other)
{
    if (!bounds) {
        bounds = other;
        return;
    }
    bounds->Include(other.min);
    bounds->Include(other.max);
}

// `measure` chooses between the bounds in the world and those in the renderer's own space. Without
// a renderer, the result is a box without size at the object's position, so callers have a value
// to start from.
Bounds OwnBoundsOrPosition(const SceneObject& object, Bounds (Renderer::*measure)() const)
{
    if (const Renderer* renderer = object.GetComponent<Renderer>()) return (renderer->*measure)();
    const Vector3 position = object.GetTransform().GetPosition();
    return {position, position};
}

// `toRoot` converts from the object's space to that of the tree's root. Converting by way of the world would fail while
// a parent has the scale 0, as a popup has before it appears.
void MeasureTree(const SceneObject& object, const Matrix4& toRoot, std::optional<Bounds>& bounds)
{
    const Renderer* renderer = object.GetComponent<Renderer>();
    // Particles and trails come and go: no space is kept free for them.
    const bool isShortLived = dynamic_cast<const ParticleSystem*>(renderer) || dynamic_cast<const Trail*>(renderer);
    // A cast of null gives null, so an object without a renderer doesn't count as short-lived and
    // needs the test of its own here.
    if (renderer && !isShortLived) Include(bounds, renderer->GetLocalBounds().Moved(toRoot));
    if (!object.IsActiveSelf()) return; // leaves out only what is below the object
    // The child's matrix stands on the right because it is applied first: from the child's space
    // to this object's, then on to the root's. Without scale or rotation, a child at x = 10 with a
    // child at x = 5 puts the latter's origin at x = 15.
    for (size_t i = 0; i < object.GetChildCount(); ++i)
        MeasureTree(object.GetChild(i), toRoot * object.GetChild(i).GetTransform().GetLocalMatrix(), bounds);
}

// `T` is named by the caller, `Function` is deduced. The functions passed in this file set fixed
// values, so calling one twice for the same component changes nothing.
template <class T, class Function>
void ForEach(SceneObject& target, bool includeAllChildren, Function function)
{
    if (T* own = target.GetComponent<T>()) function(*own); // even if the target is inactive
    if (includeAllChildren) target.VisitComponents<T>(ActiveOnly, function);
}

} // namespace

Bounds DisplayUtils::GetRendererBoundsOfSceneObjectAndAllChildren(const SceneObject& object)
{
    // Filled from the start, which is why the dereference at the end needs no check.
    std::optional<Bounds> bounds = OwnBoundsOrPosition(object, &Renderer::GetBounds);
    object.VisitComponents<Renderer>(ActiveOnly, [&](Renderer& renderer) { Include(bounds, renderer.GetBounds()); });
    return *bounds;
}

Bounds DisplayUtils::GetRendererBoundsInChildren(const Transform& transform)
{
    std::optional<Bounds> bounds;
    // Starts with the identity, so the position, rotation and scale of `transform` itself don't
    // enter the result.
    MeasureTree(transform.GetObject(), /*toRoot=*/Matrix4(1), bounds);
    // Has to come before the origin is included, or an empty tree would no longer be recognised.
    if (!bounds) return {};
    bounds->Include({0, 0, 0}); // the origin of `transform`
    return *bounds;
}

// Two meshes that are 10 wide and centred on their own origins give a width of 10, however far
// apart they stand.
Bounds DisplayUtils::GetMeshBoundsOfSceneObjectAndAllChildren(const SceneObject& object)
{
    std::optional<Bounds> bounds = OwnBoundsOrPosition(object, &Renderer::GetLocalBounds);
    object.VisitComponents<Renderer>(IncludeInactive,
                                     [&](Renderer& renderer) { Include(bounds, renderer.GetLocalBounds()); });
    return *bounds;
}

void DisplayUtils::SetRendererState(SceneObject& target, bool includeAllChildren, bool state)
{
    ForEach<Renderer>(target, includeAllChildren, [=](Renderer& renderer) { renderer.SetEnabled(state); });
}
void DisplayUtils::DisableRenderer(SceneObject& target, bool includeAllChildren)
{
    SetRendererState(target, includeAllChildren, false);
}
// No earlier state is remembered: a renderer that was already off before `DisableRenderer` is
// switched on as well. Objects below the target that have become inactive in the meantime are
// passed over and keep their state.
void DisplayUtils::EnableRenderer(SceneObject& target, bool includeAllChildren)
{
    SetRendererState(target, includeAllChildren, true);
}

void DisplayUtils::SetColliderState(SceneObject& target, bool includeAllChildren, bool state)
{
    ForEach<BoxCollider>(target, includeAllChildren, [=](BoxCollider& collider) { collider.SetEnabled(state); });
}
void DisplayUtils::DisableCollider(SceneObject& target, bool includeAllChildren)
{
    SetColliderState(target, includeAllChildren, false);
}
void DisplayUtils::EnsableCollider(SceneObject& target, bool includeAllChildren)
{
    SetColliderState(target, includeAllChildren, true);
}

void DisplayUtils::DisableRendererAndCollider(SceneObject& target, bool includeAllChildren)
{
    DisableRenderer(target, includeAllChildren);
    DisableCollider(target, includeAllChildren);
}
void DisplayUtils::EnableRendererAndCollider(SceneObject& target, bool includeAllChildren)
{
    EnableRenderer(target, includeAllChildren);
    EnsableCollider(target, includeAllChildren);
}

void DisplayUtils::SetSortingLayerName(SceneObject& target, std::string_view sortingLayerName, bool includeAllChildren)
{
    // Copies only the view, not the characters, which is enough because the function is used up
    // before this call returns.
    ForEach<Renderer>(target, includeAllChildren,
                      [=](Renderer& renderer) { renderer.SetSortingLayer(sortingLayerName); });
}

void DisplayUtils::SetLayer(SceneObject& target, std::string_view layer, bool includeAllChildren)
{
    // Goes by `Transform` to reach objects that have neither a renderer nor a collider, as the
    // layer belongs to the object.
    ForEach<Transform>(target, includeAllChildren,
                       [=](Transform& transform) { transform.GetObject().SetLayer(layer); });
}
