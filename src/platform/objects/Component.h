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
// Life: OnWake (once, at first activation, inside the creating call) → OnEnable → OnStart (once, before the first
// update, never inside the creating call) → OnUpdate, OnLateUpdate → OnDisable → OnDestroy.
class Component : public Object {
public:
    using PublishedAs = Component;
    static const ComponentType& StaticType();
    virtual const ComponentType& GetType() const { return StaticType(); }

    SceneObject& GetObject() const { return *m_object; }
    Transform& GetTransform() const;

    // Its own switch. A component works while it is enabled and its object is active.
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
    // For lambdas: keeps what they captured until the sequence has ended.
    template <class Function>
        requires std::same_as<std::invoke_result_t<Function&>, Sequence>
    RunningSequence StartSequence(Function function)
    {
        auto kept = std::make_shared<Function>(std::move(function));
        Sequence sequence = (*kept)();
        return RunSequence(std::move(sequence), std::move(kept));
    }
    void StopAllSequences();
    // Calls the function after that many seconds, unless the object is destroyed or deactivated before then.
    RunningSequence CallLater(float seconds, std::function<void()> function);

    // Calls an operation by its name, as authored data does; false if there is none of that name. See Operations.h.
    virtual bool CallOperation(std::string_view name) { return false; }

protected:
    virtual void OnWake() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    // For changes of the whole game: called on every component of the active objects, disabled ones too.
    virtual void OnFocus(bool hasFocus) {}
    virtual void OnPause(bool paused) {}
    virtual void OnQuit() {}

private:
    friend class SceneObject;
    friend class SceneTree;
    friend class Template;
    friend class TemplateFile;

    RunningSequence RunSequence(Sequence sequence, std::shared_ptr<void> kept);
    void UpdateLive(); // wakes, enables or disables it to match its own switch and its object's

    SceneObject* m_object = nullptr;
    std::vector<std::shared_ptr<SequenceState>> m_sequences;
    bool m_enabled = true;
    bool m_woken = false;
    bool m_started = false;
    bool m_live = false;
    bool m_ended = false; // its last hooks have begun, or none were due

    // Its indices in the scene tree's lists of components to call every frame.
    uint32_t m_startPlace = 0;
    uint32_t m_updatePlace = 0;
    uint32_t m_lateUpdatePlace = 0;
};
