#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Transform.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Which position, rotation and scale an object keeps when it gets another parent: those relative to the parent, or
// those in the world.
enum class KeptTransform : bool { Local, World };

// A thing in the scene: a name, a transform, components and children. The scene owns its objects, an object owns its
// components and children; everybody else holds a `Ref`.
class SceneObject final : public Object {
public:
    // The new object is active at once. Without a parent, it stands at the top of the current scene.
    static SceneObject& Create(std::string_view name, SceneObject* parent = nullptr);

    // Copies an object, which may be a loaded template, with its components, published fields and children. Where these
    // refer to each other, the copies do so, too. The copy has the same local position, or `position` in the world.
    static SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr);
    static SceneObject& Instantiate(const SceneObject& original, Vector3 position, SceneObject* parent = nullptr);
    // Copies a template, such as "letter_tile". If there is none, logs an error and returns an empty object.
    static SceneObject& Instantiate(std::string_view templateName, SceneObject* parent = nullptr);
    // Copies the component's whole object, and returns the copy's component.
    template <std::derived_from<Component> T>
    static T& Instantiate(const T& original, SceneObject* parent = nullptr)
    {
        return *Instantiate(original.GetObject(), parent).template GetComponent<T>();
    }

    // Empties every `Ref` to the object at once. Its memory stays until the end of the frame, so an object may destroy
    // itself.
    void Destroy();
    void DestroyAtEndOfFrame();
    void DestroyLater(float seconds);
    static void Destroy(Component& component);

    const std::string& GetName() const { return m_name; }
    void SetName(std::string_view name) { m_name = name; }
    const std::string& GetTag() const { return m_tag; }
    void SetTag(std::string_view tag) { m_tag = tag; }
    // Each camera draws the objects on its layers.
    const std::string& GetLayer() const { return m_layer; }
    void SetLayer(std::string_view layer) { m_layer = layer; }
    void SetLayerOfTree(std::string_view layer);
    // Different for every object of a world, copies included.
    int32_t GetInstanceId() const { return m_id; }

    // `IsActiveSelf` is the object's own switch; `IsActive` is true only if all its parents are switched on as well.
    bool IsActiveSelf() const { return m_activeSelf; }
    bool IsActive() const { return m_active; }
    void SetActive(bool active);

    Transform& GetTransform() const { return const_cast<Transform&>(m_transform); }
    SceneObject* GetParent() const { return m_parent; }
    // Without a parent, the object stands at the top of the scene.
    void SetParent(SceneObject* parent, KeptTransform kept = KeptTransform::World);
    size_t GetChildCount() const { return m_children.size(); }
    SceneObject& GetChild(size_t index) const { return *m_children[index]; }
    size_t GetSiblingIndex() const;
    void SetSiblingIndex(size_t index);
    // Finds an object below this one by its path, such as "face/letter", even if it is inactive. Null if there is none.
    SceneObject* Find(std::string_view path) const;
    bool IsWithin(const SceneObject& ancestor) const;

    // Moves the object to the top of the scene, and keeps it when another scene is loaded.
    void KeepAcrossScenes();

    template <class T>
    T& AddComponent();
    Component* AddComponent(const ComponentType& type);

    template <class T>
    T* GetComponent() const
    {
        return Find<T>([](T*) { return true; });
    }
    template <class T>
    std::vector<T*> GetComponents() const
    {
        std::vector<T*> found;
        Find<T>([&](T* component) {
            found.push_back(component);
            return false;
        });
        return found;
    }
    // Looks at this object first, then at its parent, and so on upwards.
    template <class T>
    T* GetComponentInParent() const
    {
        for (const SceneObject* object = this; object; object = object->m_parent)
            if (T* component = object->GetComponent<T>()) return component;
        return nullptr;
    }
    // Looks at this object first, then at each child with all that is below it.
    template <class T>
    T* GetComponentInChildren(bool includeInactive = ActiveOnly) const
    {
        if (!includeInactive && !m_active) return nullptr;
        if (T* component = GetComponent<T>()) return component;
        for (const auto& child : m_children)
            if (T* component = child->GetComponentInChildren<T>(includeInactive)) return component;
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetComponentsInChildren(bool includeInactive = ActiveOnly) const
    {
        std::vector<T*> found;
        VisitComponents<T>(includeInactive, [&](T& component) { found.push_back(&component); });
        return found;
    }
    // Calls the function for each component that `GetComponentsInChildren` finds. The function must not change the
    // tree.
    template <class T, class Function>
    void VisitComponents(bool includeInactive, Function&& function) const
    {
        if (!includeInactive && !m_active) return;
        Find<T>([&](T* component) {
            function(*component);
            return false;
        });
        for (const auto& child : m_children)
            child->VisitComponents<T>(includeInactive, function);
    }
    // Finds the component of a class that may be incomplete to the caller, and returns it as a pointer to that class.
    // `found` gets the same component as a `Component`. Null if there is none.
    void* FindComponent(TypeKey type, Component** found = nullptr) const;
    const std::vector<std::unique_ptr<Component>>& Components() const { return m_components; }

    ~SceneObject() override;

private:
    friend class Component;
    friend class SceneTree;
    friend class Template;
    friend class TemplateFile;
    friend class Transform;

    explicit SceneObject(std::string_view name);

    // Offers this object's components of class T to `accepts`, and returns the first for which it returns true.
    template <class T, class Function>
    T* Find(Function&& accepts) const;
    // The copy is inactive until `AddToScene`. A prototype is part of a template.
    std::unique_ptr<SceneObject> Copy(bool asPrototype = false) const;
    std::unique_ptr<SceneObject> CopyObjects(bool asPrototype, std::vector<LifeRecord*>& copied) const;
    void CopyFields(const SceneObject& original);
    // Without a `position` in the world, the object keeps its local one.
    static SceneObject& AddToScene(std::unique_ptr<SceneObject> object, SceneObject* parent, const Vector3* position);
    SceneObject& Adopt(std::unique_ptr<SceneObject> child);
    std::unique_ptr<SceneObject> Detach();
    // Works out whether the tree's objects are active, and calls the hooks that are due.
    void UpdateActive();
    void SetActiveInTree(std::vector<Component*>& changed); // adds the components of all objects that change

    std::string m_name;
    std::string m_tag;
    std::string m_layer = "Default";
    int32_t m_id;
    bool m_activeSelf = true;
    bool m_active = false;
    bool m_prototype = false; // part of a loaded template, which never wakes and is only copied
    bool m_kept = false;      // stays when another scene is loaded
    SceneObject* m_parent = nullptr;
    Transform m_transform;
    std::vector<std::unique_ptr<Component>> m_components;
    std::vector<std::unique_ptr<SceneObject>> m_children;
};

template <class T, class Function>
T* SceneObject::Find(Function&& accepts) const
{
    if constexpr (std::is_same_v<T, Transform>) {
        T* transform = &GetTransform();
        return accepts(transform) ? transform : nullptr;
    } else if constexpr (std::is_base_of_v<Component, T>) {
        static_assert(std::is_same_v<typename T::PublishedAs, T>, "end the component class with PUBLISH");
        for (const auto& component : m_components)
            if (!component->IsDestroyed() && component->GetType().Is(KeyOf<T>()))
                if (T* found = static_cast<T*>(component.get()); accepts(found)) return found;
    } else { // T is an interface that components may implement
        for (const auto& component : m_components)
            if (!component->IsDestroyed())
                if (T* found = dynamic_cast<T*>(component.get()); found && accepts(found)) return found;
    }
    return nullptr;
}

template <class T>
T& SceneObject::AddComponent()
{
    return *static_cast<T*>(AddComponent(T::StaticType()));
}

template <class T>
T* Component::GetComponent() const
{
    return m_object->GetComponent<T>();
}
template <class T>
T* Component::GetComponentInParent() const
{
    return m_object->GetComponentInParent<T>();
}
template <class T>
T* Component::GetComponentInChildren(bool includeInactive) const
{
    return m_object->GetComponentInChildren<T>(includeInactive);
}
