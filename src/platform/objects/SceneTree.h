#pragma once

#include "platform/objects/Scenes.h"
#include "platform/objects/WorldValue.h"

#include <memory>
#include <string>
#include <vector>

// The scene objects of one world, and the components to call every frame. Only for the engine: the game uses `Scenes`.
class SceneTree {
public:
    static SceneTree& Current();

    void Step(StepPhase phase);

    void AddToFrameLists(Component& component);
    void RemoveFromFrameLists(Component& component);

    // Calls OnDisable and OnDestroy, empties every `Ref`, and keeps the memory until the end of the frame.
    void Destroy(SceneObject& object);
    void Destroy(Component& component);
    // `time` is one of `Time::Now`; if it has passed, the object is destroyed at the end of this frame.
    void DestroyAt(SceneObject& object, double time) { m_scheduledDestructions.push_back({object, time}); }

    std::shared_ptr<SceneLoad> Load(std::string_view name);
    std::shared_ptr<SceneLoad> LoadInBackground(std::string_view name, bool holdActivation);

    void SetFocus(bool hasFocus);
    void SetPaused(bool paused);
    void Quit();

    std::vector<std::unique_ptr<SceneObject>> roots;
    std::string sceneName;
    Event<const std::string&> onLoaded;
    int32_t nextId = 1;
    bool hasQuit = false; // set by `Quit`; objects that are created later stay inactive

private:
    struct ScheduledDestruction {
        Ref<SceneObject> object;
        double time;
    };

    // Components in the order in which they became active. Removing one leaves a gap, which is closed between frames.
    struct FrameList {
        uint32_t Component::* index; // the member that holds a component's index in this list
        std::vector<Component*> components;
        bool hasGaps = false;

        void Add(Component& component);
        void Remove(Component& component);
        void RemoveGaps();
    };

    template <class... Arguments>
    void CallHook(void (Component::*hook)(Arguments...), Arguments... arguments);
    static void CallLastHooks(Component& component);
    void StartNewComponents();
    void DestroyDue();
    void AdvanceLoad();
    void SwitchTo(SceneLoad& load);
    enum class KeptObjects { Spare, Destroy }; // what happens to those with `KeepAcrossScenes`
    void DestroyAll(KeptObjects keptObjects);

    FrameList m_starting{&Component::m_startIndex};
    FrameList m_updating{&Component::m_updateIndex};
    FrameList m_lateUpdating{&Component::m_lateUpdateIndex};
    std::vector<ScheduledDestruction> m_scheduledDestructions;
    std::vector<std::unique_ptr<SceneObject>> m_destroyedObjects;
    std::vector<std::unique_ptr<Component>> m_destroyedComponents;
    std::shared_ptr<SceneLoad> m_load;
};
