/*
 * Builds, copies and rearranges the tree of objects, and works out which of them are active.
 * `Create` and `Instantiate` pass their inactive objects through `AddToScene`, which gives them an
 * owner and a place, resolves their references and only then lets them wake. A copy is made in two
 * passes over trees of the same shape: the first builds the objects and notes each copy in the
 * original's life record, the second copies the fields while those notes exist. Changes of
 * activity are also worked out for a whole tree before the first hook runs.
 */
#include "platform/objects/SceneObject.h"

#include "platform/log/Debug.h"
#include "platform/objects/SceneTree.h"
#include "platform/objects/Template.h"
#include "platform/objects/Time.h"
#include "platform/objects/WorldValue.h"

#include <algorithm>
#include <utility>

namespace {

const WorldValue<std::vector<Component*>> s_changed;  // the list that `UpdateActive` fills, kept only for its memory
constexpr const Vector3* SameLocalPosition = nullptr; // for `AddToScene`

} // namespace

SceneObject::SceneObject(std::string_view name) : m_name(name), m_id(SceneTree::Current().nextId++)
{
    m_transform.m_object = this;
}

SceneObject::~SceneObject() = default;

SceneObject& SceneObject::Create(std::string_view name, SceneObject* parent)
{
    return AddToScene(std::unique_ptr<SceneObject>(new SceneObject(name)), parent, SameLocalPosition);
}

SceneObject& SceneObject::Instantiate(const SceneObject& original, SceneObject* parent)
{
    return AddToScene(original.Copy(), parent, SameLocalPosition);
}

SceneObject& SceneObject::Instantiate(const SceneObject& original, Vector3 position, SceneObject* parent)
{
    return AddToScene(original.Copy(), parent, &position);
}

SceneObject& SceneObject::Instantiate(std::string_view templateName, SceneObject* parent)
{
    return Instantiate(Template::Get(templateName), parent);
}

SceneObject& SceneObject::AddToScene(std::unique_ptr<SceneObject> object, SceneObject* parent, const Vector3* position)
{
    // Moving the pointer leaves the object where it is, so this reference outlasts the change of
    // owner.
    SceneObject& entered = *object;
    if (parent)
        parent->Adopt(std::move(object));
    else
        SceneTree::Current().roots.push_back(std::move(object));
    // Must follow the choice of parent: the position is meant in the world, and the parent's
    // transform decides which local position gives it.
    if (position) entered.m_transform.SetPosition(*position);
    Template::ResolveSceneReferences(entered); // fields that refer to other objects of the scene
    // A hook called here may destroy the object. The returned reference still points to valid
    // memory then, until the clean step.
    entered.UpdateActive();
    return entered;
}

// ---- copies ----

// A prototype is part of a template: it never wakes, and is only copied.
std::unique_ptr<SceneObject> SceneObject::Copy(bool asPrototype) const
{
    std::vector<LifeRecord*> copied; // of the originals; they know the copies until this function ends
    std::unique_ptr<SceneObject> copy = CopyObjects(asPrototype, copied);
    // Needs the copies of the whole tree, since a field may refer to an object that comes later in
    // it.
    copy->CopyFields(*this);
    if (m_prototype) Template::CopySceneReferences(*this, *copy);
    // A note left behind would lead a later copy of some other tree, which merely refers to these
    // originals, to this copy.
    for (LifeRecord* life : copied)
        life->copy = nullptr;
    return copy;
}

std::unique_ptr<SceneObject> SceneObject::CopyObjects(bool asPrototype, std::vector<LifeRecord*>& copied) const
{
    // `CopyFields` needs the copy of an object if a `Ref` within the tree refers to the original. An object without a
    // life record has never been referred to.
    const auto remember = [&](const Object& original, Object& copy) {
        if (!original.HasLifeRecord()) return;
        original.Life()->copy = &copy;
        copied.push_back(original.Life());
    };

    // The id, `m_active` and `m_kept` aren't taken over: the copy gets its own id, starts inactive
    // and isn't marked as kept.
    std::unique_ptr<SceneObject> copy(new SceneObject(m_name));
    copy->m_tag = m_tag;
    copy->m_layer = m_layer;
    copy->m_activeSelf = m_activeSelf;
    copy->m_prototype = asPrototype;
    copy->m_transform.m_position = m_transform.m_position;
    copy->m_transform.m_rotation = m_transform.m_rotation;
    copy->m_transform.m_scale = m_transform.m_scale;
    remember(*this, *copy);
    remember(m_transform, copy->m_transform);

    copy->m_components.reserve(m_components.size());
    // The order must stay that of the original, as `CopyFields` pairs components and children by
    // their index.
    for (const auto& component : m_components) {
        Component& added = *copy->m_components.emplace_back(component->GetType().Create());
        added.m_object = copy.get();
        added.m_enabled = component->m_enabled;
        remember(*component, added);
    }
    copy->m_children.reserve(m_children.size());
    for (const auto& child : m_children) {
        copy->m_children.push_back(child->CopyObjects(asPrototype, copied));
        copy->m_children.back()->m_parent = copy.get();
    }
    return copy;
}

void SceneObject::CopyFields(const SceneObject& original)
{
    for (size_t i = 0; i < m_components.size(); ++i)
        for (const PublishedField& field : m_components[i]->GetType().fields)
            field.copy(field.address(*original.m_components[i]), field.address(*m_components[i]));
    for (size_t i = 0; i < m_children.size(); ++i)
        m_children[i]->CopyFields(*original.m_children[i]);
}

// ---- destruction ----

void SceneObject::Destroy() { SceneTree::Current().Destroy(*this); }
void SceneObject::DestroyAtEndOfFrame() { SceneTree::Current().DestroyAt(*this, 0); } // 0: due already
void SceneObject::DestroyLater(float seconds) { SceneTree::Current().DestroyAt(*this, Time::Now() + seconds); }
void SceneObject::Destroy(Component& component) { SceneTree::Current().Destroy(component); }

// ---- activity ----

void SceneObject::SetActive(bool active)
{
    // The switch is stored even if a parent is inactive, and takes effect when that parent becomes
    // active.
    m_activeSelf = active;
    UpdateActive();
}

void SceneObject::UpdateActive()
{
    // This function is called very often, so it reuses the list's memory. The components' hooks may call it again, and
    // then find an empty list in `s_changed`.
    std::vector<Component*> changed = std::exchange(*s_changed, {});
    // The list still holds the components of an earlier call. Clearing it drops them but keeps the
    // capacity.
    changed.clear();
    // All flags are set before any hook runs, so a hook finds the tree in its new state and can
    // change it without disturbing the walk.
    SetActiveInTree(changed);
    // A component that one of the hooks destroys stays in memory until the end of the frame.
    for (Component* component : changed)
        component->CallActivityHooks();
    *s_changed = std::move(changed);
}

void SceneObject::SetActiveInTree(std::vector<Component*>& changed)
{
    // For an object at the top, `hasQuit` takes the place of the parent: once it is set, no tree
    // can become active again.
    const bool parentIsActive = m_parent ? m_parent->m_active : !SceneTree::Current().hasQuit;
    const bool active = m_activeSelf && parentIsActive && !m_prototype && !IsDestroyed();
    // The objects below depend on this one only through `m_active`, so the walk can end here.
    // Switching on a child of an inactive parent, for example, changes nothing and calls no hooks.
    if (active == m_active) return;
    m_active = active;
    if (!m_transform.m_sequences.empty()) changed.push_back(&m_transform); // ends its sequences
    for (const auto& component : m_components)
        changed.push_back(component.get());
    for (const auto& child : m_children)
        child->SetActiveInTree(changed);
}

// ---- the tree ----

void SceneObject::SetLayerOfTree(std::string_view layer)
{
    m_layer = layer;
    for (const auto& child : m_children)
        child->SetLayerOfTree(layer);
}

void SceneObject::SetParent(SceneObject* parent, KeptTransform kept)
{
    if (parent == m_parent) return;
    if (IsDestroyed() || (parent && parent->IsDestroyed()))
        return Debug::LogError("can't give " + m_name + " another parent: it or the parent is destroyed");
    // Such a parent would close a circle of objects that own each other, cut off from the scene.
    if (parent && parent->IsWithin(*this))
        return Debug::LogError("can't give " + m_name + " a parent that is the object itself or below it");
    // These are values in the world, which depend on the old parent, so they are read before the
    // object leaves it.
    const Vector3 position = m_transform.GetPosition();
    const Quaternion rotation = m_transform.GetRotation();
    const Vector3 scale = m_transform.GetScale();

    std::unique_ptr<SceneObject> self = Detach();
    if (parent)
        parent->Adopt(std::move(self));
    else
        SceneTree::Current().roots.push_back(std::move(self));
    m_transform.MarkMoved();

    if (kept == KeptTransform::World) {
        const Vector3 outer = parent ? parent->m_transform.GetScale() : Vector3(1);
        const auto divide = [](float a, float b) { return b == 0 ? a : a / b; }; // 0: the parent is scaled to nothing
        m_transform.SetPosition(position);
        m_transform.SetRotation(rotation);
        // A scale of 6 in the world becomes a local 3 under a parent scaled by 2, and stays 6
        // under one scaled by 0.
        m_transform.SetLocalScale({divide(scale.x, outer.x), divide(scale.y, outer.y), divide(scale.z, outer.z)});
    }
    // The new parent may differ in activity from the old one. Hooks run last, so they see the
    // final place and transform.
    UpdateActive();
}

SceneObject& SceneObject::Adopt(std::unique_ptr<SceneObject> child)
{
    child->m_parent = this;
    return *m_children.emplace_back(std::move(child));
}

// Hands the ownership to the caller, who must store it: the object and all below it are deleted
// with the returned pointer. The object must be in its parent's list or among the roots, as the
// search result is used unchecked.
std::unique_ptr<SceneObject> SceneObject::Detach()
{
    auto& siblings = m_parent ? m_parent->m_children : SceneTree::Current().roots;
    const auto found = std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get);
    std::unique_ptr<SceneObject> self = std::move(*found);
    siblings.erase(found);
    m_parent = nullptr;
    return self;
}

size_t SceneObject::GetSiblingIndex() const
{
    const auto& siblings = m_parent ? m_parent->m_children : SceneTree::Current().roots;
    return static_cast<size_t>(std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get) -
                               siblings.begin());
}

void SceneObject::SetSiblingIndex(size_t index)
{
    auto& siblings = m_parent ? m_parent->m_children : SceneTree::Current().roots;
    const auto from = siblings.begin() + static_cast<ptrdiff_t>(GetSiblingIndex());
    // An index beyond the end means the last place. The rotation moves the objects in between by
    // one and keeps their order: of a, b, c, d, moving a to 2 gives b, c, a, d, and moving d to 1
    // gives a, d, b, c.
    const auto to = siblings.begin() + static_cast<ptrdiff_t>(std::min(index, siblings.size() - 1));
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
}

SceneObject* SceneObject::Find(std::string_view path) const
{
    const size_t slash = path.find('/');
    // For "face/letter" this is "face", and the child of that name looks for "letter". Without a
    // slash it is the whole path. Only the first child with a matching name is searched.
    const std::string_view first = path.substr(0, slash);
    for (const auto& child : m_children)
        if (child->m_name == first)
            return slash == std::string_view::npos ? child.get() : child->Find(path.substr(slash + 1));
    return nullptr;
}

// An object counts as within itself, which `SetParent` and `SceneTree::Destroy` rely on.
bool SceneObject::IsWithin(const SceneObject& ancestor) const
{
    for (const SceneObject* object = this; object; object = object->m_parent)
        if (object == &ancestor) return true;
    return false;
}

void SceneObject::KeepAcrossScenes()
{
    // Only the roots are asked for `m_kept` when the scene changes, so the object has to become
    // one.
    SetParent(nullptr);
    m_kept = true;
}

Component* SceneObject::AddComponent(const ComponentType& type)
{
    std::unique_ptr<Component> component = type.Create();
    if (!component) {
        Debug::LogError("can't create a component of the abstract class " + std::string(type.name));
        return nullptr;
    }
    Component& added = *m_components.emplace_back(std::move(component));
    // Set before the hooks, which may ask for the object. `added` stays valid even if they add
    // components and the vector moves its pointers.
    added.m_object = this;
    added.CallActivityHooks();
    return &added;
}

void* SceneObject::FindComponent(TypeKey type, Component** found) const
{
    // The transform is a member and not in `m_components`, so the loop below would miss it.
    if (type == KeyOf<Transform>()) {
        if (found) *found = &GetTransform();
        return &GetTransform();
    }
    for (const auto& component : m_components)
        if (void* cast = component->IsDestroyed() ? nullptr : component->GetType().Cast(component.get(), type)) {
            // The two results may be different addresses if the class has several bases, so
            // `found` can't be derived from the untyped pointer.
            if (found) *found = component.get();
            return cast;
        }
    return nullptr;
}
