#pragma once

#include "platform/objects/ComponentType.h"
#include "platform/objects/Object.h"
#include "platform/objects/Sequence.h"

#include <concepts>
#include <vector>

class SceneObject;
class Transform;

// For the functions that look for components in a tree: whether inactive objects count.
inline constexpr bool ActiveOnly = false;
inline constexpr bool IncludeInactive = true;

// A piece of behaviour on a scene object. Derived classes end with PUBLISH(Class, Base, authored fields…), and
// their .cpp has REGISTER_COMPONENT(Class).
//
// The hooks are called in this order:
// - OnWake, once, and OnEnable: within the call that creates the object or makes it active
// - OnStart, once: later, but before the first update
// - OnUpdate and OnLateUpdate: in every frame
// - OnDisable, then OnDestroy
class Component : public Object {
public:
    using PublishedAs = Component; // derived classes get theirs from PUBLISH
    static const ComponentType& StaticType();
    virtual const ComponentType& GetType() const { return StaticType(); }

    SceneObject& GetObject() const { return *m_object; }
    Transform& GetTransform() const;

    // The component's own switch. A component is updated while it is enabled and its object is active.
    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return m_live; }

    template <class T>
    T* GetComponent() const;
    template <class T>
    T* GetComponentInParent() const;
    template <class T>
    T* GetComponentInChildren(bool includeInactive = ActiveOnly) const;

    // Runs the sequence at once up to its first wait. It ends with this component or when the object is deactivated,
    // but goes on if only the component is disabled. On an inactive object it doesn't start.
    RunningSequence StartSequence(Sequence sequence);
    // For a lambda that is a coroutine: keeps its captures until the sequence has ended.
    template <class Function>
        requires std::same_as<std::invoke_result_t<Function&>, Sequence>
    RunningSequence StartSequence(Function function)
    {
        auto kept = std::make_shared<Function>(std::move(function));
        Sequence sequence = (*kept)();
        return RunSequence(std::move(sequence), std::move(kept));
    }
    void StopAllSequences();
    // Calls the function after some seconds, unless the component is destroyed or its object deactivated before then.
    RunningSequence CallLater(float seconds, std::function<void()> function);

    // Calls the operation that authored data names; false if the class has none of that name. See Operations.h.
    virtual bool CallOperation(std::string_view name) { return false; }

protected:
    virtual void OnWake() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    // These three concern the whole game: all components of active objects get them, disabled components too.
    virtual void OnFocus(bool hasFocus) {}
    virtual void OnPause(bool paused) {}
    virtual void OnQuit() {}

private:
    friend class SceneObject;
    friend class SceneTree;
    friend class Template;
    friend class TemplateFile;

    // `kept` stays in memory until the sequence has ended.
    RunningSequence RunSequence(Sequence sequence, std::shared_ptr<void> kept);
    // Calls OnWake, OnEnable or OnDisable if the component or its object has been switched on or off.
    void CallActivityHooks();

    SceneObject* m_object = nullptr;
    std::vector<std::shared_ptr<SequenceState>> m_sequences;
    bool m_enabled = true;
    bool m_woken = false;
    bool m_started = false;
    bool m_live = false; // active and enabled; OnEnable has been called
    bool m_destructionBegun = false;

    // The component's indices in the scene tree's lists of the components to start, update and late-update.
    uint32_t m_startIndex = 0;
    uint32_t m_updateIndex = 0;
    uint32_t m_lateUpdateIndex = 0;
};
