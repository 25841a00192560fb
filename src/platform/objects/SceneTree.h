#pragma once

#include "platform/objects/Scenes.h"
#include "platform/objects/WorldValue.h"

#include <memory>
#include <string>
#include <vector>

// The scene objects of one world and the components to call every frame. For the engine; the game uses `Scenes`.
class SceneTree {
public:
    static SceneTree& Current();

    void Step(StepPhase phase);

    void AddToFrameLists(Component& component);
    void RemoveFromFrameLists(Component& component);

    // Runs the ending hooks, empties every reference and keeps the memory until the end of the frame.
    void End(SceneObject& object);
    void End(Component& component);
    void EndLater(SceneObject& object, double time) { m_endings.push_back({object, time}); }

    std::shared_ptr<SceneLoad> Load(std::string_view name, bool inBackground, bool held);

    void SetFocus(bool hasFocus);
    void SetPaused(bool paused);
    void Quit();

    std::vector<std::unique_ptr<SceneObject>> roots;
    std::string sceneName;
    Event<const std::string&> onLoaded;
    int32_t nextId = 1;
    bool hasQuit = false; // what is made from then on stays inactive

private:
    struct Ending {
        Ref<SceneObject> object;
        double time;
    };

    // Components in the order in which they became active. Removing one leaves a gap, which is closed between frames.
    struct FrameList {
        uint32_t Component::* place;
        std::vector<Component*> components;
        bool hasGaps = false;

        void Add(Component& component);
        void Remove(Component& component);
        void RemoveGaps();
    };

    template <class... Arguments>
    void Tell(void (Component::*hook)(Arguments...), Arguments... arguments);
    static void CallLastHooks(Component& component);
    void StartNewComponents();
    void EndDue();
    void AdvanceLoad();
    void Enter(SceneLoad& load);
    void EndAll(bool keptToo);

    FrameList m_starting{&Component::m_startPlace};
    FrameList m_updating{&Component::m_updatePlace};
    FrameList m_lateUpdating{&Component::m_lateUpdatePlace};
    std::vector<Ending> m_endings;
    std::vector<std::unique_ptr<SceneObject>> m_endedObjects;
    std::vector<std::unique_ptr<Component>> m_endedComponents;
    std::shared_ptr<SceneLoad> m_load;
};
