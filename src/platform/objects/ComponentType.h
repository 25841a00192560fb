#pragma once

#include "platform/objects/PublishedField.h"

#include <memory>
#include <span>
#include <string_view>
#include <tuple>
#include <vector>

class Component;

// Which hooks a component class has of its own, so that the others cost nothing.
struct ComponentHooks {
    bool start = false;
    bool update = false;
    bool lateUpdate = false;
};

// What the engine knows of a component class: its name in templates, its bases and its published fields.
class ComponentType {
public:
    std::string_view name;
    ComponentHooks hooks;
    std::vector<PublishedField> fields; // the bases' first

    bool Is(TypeKey key) const
    {
        for (const Ancestor& ancestor : m_ancestors)
            if (ancestor.key == key) return true;
        return false;
    }
    // The component as the class with that key; null if it isn't one.
    void* Cast(Component* component, TypeKey key) const
    {
        for (const Ancestor& ancestor : m_ancestors)
            if (ancestor.key == key) return ancestor.cast(component);
        return nullptr;
    }
    const PublishedField* FindField(std::string_view fieldName) const;
    std::unique_ptr<Component> Create() const { return m_create ? m_create() : nullptr; }
    bool IsAbstract() const { return !m_create; }

    // The class with that name; null if there is none.
    static const ComponentType* Find(std::string_view name);
    static bool Add(const ComponentType& (*type)());

    template <class Class, class Base>
    static ComponentType Make(std::string_view name, std::string_view fieldNames, ComponentHooks hooks);

private:
    struct Ancestor {
        TypeKey key;
        void* (*cast)(Component*);
    };
    std::vector<Ancestor> m_ancestors; // the class itself first
    std::unique_ptr<Component> (*m_create)() = nullptr;
};

std::vector<std::string_view> SplitNames(std::string_view names);

template <class Class, class Base>
ComponentType ComponentType::Make(std::string_view name, std::string_view fieldNames, ComponentHooks hooks)
{
    ComponentType type;
    type.name = name;
    type.hooks = hooks;
    type.m_ancestors.push_back(
        {KeyOf<Class>(), [](Component* component) -> void* { return static_cast<Class*>(component); }});
    if constexpr (!std::is_same_v<Class, Component>) {
        const ComponentType& base = Base::StaticType();
        type.m_ancestors.insert(type.m_ancestors.end(), base.m_ancestors.begin(), base.m_ancestors.end());
        type.fields = base.fields;

        using Fields = decltype(std::declval<Class&>().PublishedFields());
        const auto names = SplitNames(fieldNames);
        [&]<size_t... Index>(std::index_sequence<Index...>) {
            (type.fields.push_back(PublishedField::Make<std::remove_reference_t<std::tuple_element_t<Index, Fields>>>(
                 names[Index],
                 [](Component& component) -> void* {
                     return &std::get<Index>(static_cast<Class&>(component).PublishedFields());
                 })),
             ...);
        }(std::make_index_sequence<std::tuple_size_v<Fields>>());
    }
    if constexpr (std::is_default_constructible_v<Class> && !std::is_abstract_v<Class>)
        type.m_create = []() -> std::unique_ptr<Component> { return std::make_unique<Class>(); };
    return type;
}

// Inside a component class: its name in templates, its base, and the fields that templates may set and copies take
// along. Ends in `private:`.
#define PUBLISH(Class, Base, ...)                                                                                      \
public:                                                                                                                \
    using PublishedAs = Class;                                                                                         \
    static const ComponentType& StaticType()                                                                           \
    {                                                                                                                  \
        static const ComponentType type = ComponentType::Make<Class, Base>(                                            \
            #Class, #__VA_ARGS__,                                                                                      \
            {.start = !std::is_same_v<decltype(&Class::OnStart), void (Component::*)()>,                               \
             .update = !std::is_same_v<decltype(&Class::OnUpdate), void (Component::*)()>,                             \
             .lateUpdate = !std::is_same_v<decltype(&Class::OnLateUpdate), void (Component::*)()>});                   \
        return type;                                                                                                   \
    }                                                                                                                  \
    const ComponentType& GetType() const override { return StaticType(); }                                             \
    auto PublishedFields() { return std::tie(__VA_ARGS__); }                                                           \
                                                                                                                       \
private:                                                                                                               \
    static inline const bool s_published = ComponentType::Add(&StaticType);
