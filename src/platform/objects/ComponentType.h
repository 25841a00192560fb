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

// Inside a component class: its name in templates, its base, and the fields that templates may set and copies take
// along. Ends in `private:`. The class's .cpp has REGISTER_COMPONENT(Class), so that only one file compiles the rest.
#define PUBLISH(Class, Base, ...)                                                                                      \
public:                                                                                                                \
    using PublishedAs = Class;                                                                                         \
    using PublishedBase = Base;                                                                                        \
    static constexpr std::string_view PublishedName = #Class;                                                          \
    static constexpr std::string_view PublishedNames = #__VA_ARGS__;                                                   \
    static const ComponentType& StaticType();                                                                          \
    const ComponentType& GetType() const override;                                                                     \
    template <class Visitor>                                                                                           \
    decltype(auto) VisitPublished(Visitor&& visit)                                                                     \
    {                                                                                                                  \
        return visit(__VA_ARGS__);                                                                                     \
    }                                                                                                                  \
                                                                                                                       \
private:

// Belongs in one .cpp, after the class and outside of functions.
#define REGISTER_COMPONENT(Class)                                                                                      \
    const ComponentType& Class::StaticType()                                                                           \
    {                                                                                                                  \
        static const ComponentType type = ComponentType::Make<Class, PublishedBase>(                                   \
            PublishedName, PublishedNames,                                                                             \
            {.start = !std::is_same_v<decltype(&Class::OnStart), void (Component::*)()>,                               \
             .update = !std::is_same_v<decltype(&Class::OnUpdate), void (Component::*)()>,                             \
             .lateUpdate = !std::is_same_v<decltype(&Class::OnLateUpdate), void (Component::*)()>});                   \
        return type;                                                                                                   \
    }                                                                                                                  \
    const ComponentType& Class::GetType() const { return StaticType(); }                                               \
    [[maybe_unused]] static const bool UNIQUE_NAME(s_isRegistered, __LINE__) = ComponentType::Add(&Class::StaticType);

#define UNIQUE_NAME(name, line) UNIQUE_NAME_JOINED(name, line)
#define UNIQUE_NAME_JOINED(name, line) name##line
