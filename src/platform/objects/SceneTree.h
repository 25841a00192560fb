#pragma once

#include "platform/objects/Scenes.h"
#include "platform/objects/WorldValue.h"

#include <memory>
#include <string>
#include <vector>

// The scene objects of one world and the components that want its frames. The engine's own; the game uses `Scenes`.
class SceneTree {
public:
    static SceneTree& Current();

    void Step(StepPhase phase);

    void WantFrames(Component& component);
    void NoMoreFrames(Component& component);

    // Runs the ending hooks, empties every reference and keeps the memory until the end of the frame.
    void End(SceneObject& object);
    void End(Component& component);
    void EndLater(Object& object, double time);

    std::shared_ptr<SceneLoad> Load(std::string_view name, bool inBackground, bool held);
    void ForEachComponent(void (*call)(Component&, bool), bool value);
    void Quit();

    ~SceneTree();

    std::vector<std::unique_ptr<SceneObject>> roots;
    std::vector<SceneObject*> kept; // through scene loads
    std::string sceneName;
    Event<const std::string&> onLoaded;
    int32_t nextId = 1;

    static void SendFocus(Component& component, bool hasFocus) { component.OnFocus(hasFocus); }
    static void SendPause(Component& component, bool paused) { component.OnPause(paused); }

private:
    struct Ending {
        Ref<Object> object;
        double time;
    };

    // Components in the order in which they became active. Entries empty themselves and are closed up between frames.
    struct FrameList {
        std::vector<Component*> components;
        bool hasGaps = false;
        void Add(Component& component) { components.push_back(&component); }
        void Remove(Component& component);
        void CloseUp();
    };

    void StartNewComponents();
    void EndDue();
    void AdvanceLoad();
    void Enter(SceneLoad& load);
    void EndAll(bool keptToo);

    FrameList m_starting;
    FrameList m_updating;
    FrameList m_lateUpdating;
    std::vector<Ending> m_endings;
    std::vector<std::unique_ptr<SceneObject>> m_endedObjects;
    std::vector<std::unique_ptr<Component>> m_endedComponents;
    std::shared_ptr<SceneLoad> m_load;
};
