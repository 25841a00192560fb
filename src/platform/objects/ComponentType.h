#pragma once

#include "platform/objects/PublishedField.h"

#include <memory>
#include <span>
#include <string_view>
#include <tuple>
#include <vector>

class Component;

// Which of these three hooks of `Component` a class overrides. A hook that isn't overridden is never called, so it
// costs nothing.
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
    std::vector<PublishedField> fields; // those of the base classes first

    bool Is(TypeKey key) const
    {
        for (const Ancestor& ancestor : m_ancestors)
            if (ancestor.key == key) return true;
        return false;
    }
    // Returns the component as a pointer to the class with that key; null if it isn't of that class.
    void* Cast(Component* component, TypeKey key) const
    {
        for (const Ancestor& ancestor : m_ancestors)
            if (ancestor.key == key) return ancestor.cast(component);
        return nullptr;
    }
    const PublishedField* FindField(std::string_view fieldName) const;
    std::unique_ptr<Component> Create() const { return m_create ? m_create() : nullptr; } // null for an abstract class
    bool IsAbstract() const { return !m_create; }

    // The registered class with that name; null if there is none.
    static const ComponentType* Find(std::string_view name);
    // Always returns true, so that initialising a static variable can register a class.
    static bool Register(const ComponentType& (*getType)());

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

// Returns "a" and "b" for "a, b".
std::vector<std::string_view> SplitNames(std::string_view names);

// References to the component's published fields, without those of its base classes.
template <class Class>
auto TieFields(Class& component)
{
    return component.VisitPublished([](auto&... fields) { return std::tie(fields...); });
}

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

        using Fields = decltype(TieFields(std::declval<Class&>()));
        const auto names = SplitNames(fieldNames);
        // Adds a PublishedField for each of the class's own fields.
        [&]<size_t... Index>(std::index_sequence<Index...>) {
            (type.fields.push_back(PublishedField::Make<std::remove_reference_t<std::tuple_element_t<Index, Fields>>>(
                 names[Index],
                 [](Component& component) -> void* {
                     return &std::get<Index>(TieFields(static_cast<Class&>(component)));
                 })),
             ...);
        }(std::make_index_sequence<std::tuple_size_v<Fields>>());
    }
    if constexpr (std::is_default_constructible_v<Class> && !std::is_abstract_v<Class>)
        type.m_create = []() -> std::unique_ptr<Component> { return std::make_unique<Class>(); };
    return type;
}

// Stands in a component class: gives its name in templates, its base, and the fields that templates may set and that
// are copied with the component. What follows in the class is private. The class's .cpp needs
// REGISTER_COMPONENT(Class). `PublishedAs` lets the compiler notice a class without a PUBLISH of its own.
#define PUBLISH(Class, Base, ...)                                                                                      \
public:                                                                                                                \
    using PublishedAs = Class;                                                                                         \
    using PublishedBase = Base;                                                                                        \
    static constexpr std::string_view PublishedName = #Class;                                                          \
    static constexpr std::string_view PublishedFieldNames = #__VA_ARGS__;                                              \
    static const ComponentType& StaticType();                                                                          \
    const ComponentType& GetType() const override;                                                                     \
    template <class Visitor>                                                                                           \
    decltype(auto) VisitPublished(Visitor&& visit)                                                                     \
    {                                                                                                                  \
        return visit(__VA_ARGS__);                                                                                     \
    }                                                                                                                  \
                                                                                                                       \
private:

// Defines what PUBLISH declares, and makes the class known to templates. Stands in one .cpp, outside of functions. A
// class overrides a hook if, for example, `&Class::OnStart` isn't a member of `Component` itself.
#define REGISTER_COMPONENT(Class)                                                                                      \
    const ComponentType& Class::StaticType()                                                                           \
    {                                                                                                                  \
        static const ComponentType type = ComponentType::Make<Class, PublishedBase>(                                   \
            PublishedName, PublishedFieldNames,                                                                        \
            {.start = !std::is_same_v<decltype(&Class::OnStart), void (Component::*)()>,                               \
             .update = !std::is_same_v<decltype(&Class::OnUpdate), void (Component::*)()>,                             \
             .lateUpdate = !std::is_same_v<decltype(&Class::OnLateUpdate), void (Component::*)()>});                   \
        return type;                                                                                                   \
    }                                                                                                                  \
    const ComponentType& Class::GetType() const { return StaticType(); }                                               \
    [[maybe_unused]] static const bool UNIQUE_NAME(s_isRegistered, __LINE__) =                                         \
        ComponentType::Register(&Class::StaticType);

#define UNIQUE_NAME(name, line) UNIQUE_NAME_JOINED(name, line)
#define UNIQUE_NAME_JOINED(name, line) name##line
