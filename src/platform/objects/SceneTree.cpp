/*
 * Takes a world's objects through the phases of a frame: it starts and updates components,
 * destroys what is due, switches scenes and frees memory. The hooks registered with `World` lead
 * to `Step`, which works on lists that components join and leave through `AddToFrameLists` and
 * `RemoveFromFrameLists`. Destruction has two stages: the last hooks run and references become
 * empty at once, while the memory waits for the clean phase, so that running code and plain
 * pointers survive until then. A load builds its roots outside the tree, over several frames if
 * need be, and `SwitchTo` brings them in together.
 */
#include "platform/objects/SceneTree.h"

#include "platform/log/Debug.h"
#include "platform/objects/Template.h"
#include "platform/objects/Time.h"

#include <algorithm>
#include <chrono>
#include <limits>

namespace {

const WorldValue<SceneTree> s_tree;

// The hook isn't told its phase, so each phase gets a function of its own.
template <StepPhase Phase>
void StepTree(World&, double)
{
    s_tree->Step(Phase);
}

// The variable exists for its initialiser, which registers the steps during static initialisation.
[[maybe_unused]] const bool s_hooked = World::AddStepHook(StepPhase::Start, StepTree<StepPhase::Start>) &&
                                       World::AddStepHook(StepPhase::Update, StepTree<StepPhase::Update>) &&
                                       World::AddStepHook(StepPhase::LateUpdate, StepTree<StepPhase::LateUpdate>) &&
                                       World::AddStepHook(StepPhase::Scenes, StepTree<StepPhase::Scenes>) &&
                                       World::AddStepHook(StepPhase::Clean, StepTree<StepPhase::Clean>);

template <class Accepts>
void CollectComponents(const SceneObject& object, std::vector<Component*>& found, Accepts accepts)
{
    for (const auto& component : object.Components())
        if (accepts(*component)) found.push_back(component.get());
    for (size_t i = 0; i < object.GetChildCount(); ++i)
        CollectComponents(object.GetChild(i), found, accepts);
}

} // namespace

SceneTree& SceneTree::Current() { return *s_tree; }

void SceneTree::Step(StepPhase phase)
{
    switch (phase) {
    case StepPhase::Start:
        StartNewComponents();
        break;
    case StepPhase::Update: {
        // The count is taken first, so components added by a hook wait for the next frame. Access
        // by index survives growth of the list, and a component that leaves meanwhile becomes a
        // null that is skipped.
        const size_t count = m_updating.components.size();
        for (size_t i = 0; i < count; ++i)
            if (Component* component = m_updating.components[i]; component && component->m_started)
                component->OnUpdate();
        break;
    }
    case StepPhase::LateUpdate: {
        StartNewComponents(); // objects that this frame has created must be in place before it is drawn
        const size_t count = m_lateUpdating.components.size();
        for (size_t i = 0; i < count; ++i)
            if (Component* component = m_lateUpdating.components[i]; component && component->m_started)
                component->OnLateUpdate();
        break;
    }
    case StepPhase::Scenes:
        DestroyDue();
        AdvanceLoad();
        break;
    case StepPhase::Clean:
        // The lists are emptied first, as the destructors may add further objects to them. The memory of those stays
        // for another frame.
        std::exchange(m_destroyedComponents, {}).clear();
        std::exchange(m_destroyedObjects, {}).clear();
        // Closing the gaps shifts components, which would upset a loop over the list, so it is
        // left to this phase.
        m_updating.RemoveGaps();
        m_lateUpdating.RemoveGaps();
        break;
    default:
        break;
    }
}

void SceneTree::StartNewComponents()
{
    // The list may grow meanwhile: components that an `OnStart` creates are started, too.
    for (size_t i = 0; i < m_starting.components.size(); ++i)
        if (Component* component = m_starting.components[i]) {
            m_starting.components[i] = nullptr;
            // Set before `OnStart`: if that disables the component, `RemoveFromFrameLists` must
            // not look for it in this list any more. Components without an `OnStart` are marked
            // too, since only started ones are updated.
            component->m_started = true;
            if (component->GetType().hooks.start) component->OnStart();
        }
    m_starting.components.clear();
    m_starting.hasGaps = false;
}

void SceneTree::AddToFrameLists(Component& component)
{
    const ComponentHooks& hooks = component.GetType().hooks;
    if (hooks.update) m_updating.Add(component);
    if (hooks.lateUpdate) m_lateUpdating.Add(component);
    if (!component.m_started) m_starting.Add(component);
}

void SceneTree::RemoveFromFrameLists(Component& component)
{
    const ComponentHooks& hooks = component.GetType().hooks;
    if (hooks.update) m_updating.Remove(component);
    if (hooks.lateUpdate) m_lateUpdating.Remove(component);
    if (!component.m_started) m_starting.Remove(component);
}

void SceneTree::FrameList::Add(Component& component)
{
    // `index` is a pointer to a member, namely the field in which the component remembers its
    // place in this list. A component can be in several lists at once, so each needs its own
    // field.
    component.*index = static_cast<uint32_t>(components.size());
    components.push_back(&component);
}

void SceneTree::FrameList::Remove(Component& component)
{
    // Erasing the entry would make the places that later components remember wrong. The component
    // must be in the list.
    components[component.*index] = nullptr;
    hasGaps = true;
}

void SceneTree::FrameList::RemoveGaps()
{
    if (!std::exchange(hasGaps, false)) return;
    std::erase(components, nullptr);
    // The places have shifted: if a, null, c becomes a, c, then c must now remember 1 instead of
    // 2.
    for (size_t i = 0; i < components.size(); ++i)
        components[i]->*index = static_cast<uint32_t>(i);
}

void SceneTree::Destroy(SceneObject& object)
{
    if (object.IsDestroyed()) return;
    if (object.m_prototype) return Debug::LogError("a template can't be destroyed: " + object.GetName());
    object.SetActive(false);

    // The hooks may move other objects into the tree, so this is repeated until all components in it have had their
    // last hooks. The hooks may also move objects out of the tree, which then live on, or destroy `object` themselves.
    std::vector<Component*> ending;
    const auto isDue = [](const Component& component) { return component.m_woken && !component.m_destructionBegun; };
    // The comma makes collecting part of the condition. The rounds come to an end because
    // `CallLastHooks` marks each component it is given, and marked ones aren't due.
    while (CollectComponents(object, ending, isDue), !ending.empty())
        for (Component* component : std::exchange(ending, {}))
            if (component->GetObject().IsWithin(object)) CallLastHooks(*component);
    // A hook has already destroyed and detached the object, which can't be done twice.
    if (object.IsDestroyed()) return;

    // `self` is the lambda, which calls itself for each child.
    const auto endLives = [](const auto& self, SceneObject& ended) -> void {
        ended.EndLife();
        ended.m_transform.EndLife();
        for (const auto& component : ended.m_components) {
            // Components that never woke weren't collected above, so they are marked here, and a
            // later `Destroy` leaves them alone.
            component->m_destructionBegun = true;
            component->EndLife();
        }
        for (const auto& child : ended.m_children)
            self(self, *child);
    };
    endLives(endLives, object);
    // The children stay attached and are freed together with the object.
    m_destroyedObjects.push_back(object.Detach());
}

void SceneTree::Destroy(Component& component)
{
    // Also true while the component's last hooks run, so a hook that destroys its own component
    // has no further effect.
    if (component.m_destructionBegun) return;
    CallLastHooks(component);
    if (component.IsDestroyed()) return; // one of its hooks has destroyed the whole object
    component.EndLife();

    auto& siblings = component.GetObject().m_components;
    const auto found = std::ranges::find(siblings, &component, &std::unique_ptr<Component>::get);
    // The pointer is moved out before its entry is erased, or the component would be deleted while
    // its own code may be running.
    m_destroyedComponents.push_back(std::move(*found));
    siblings.erase(found);
}

void SceneTree::CallLastHooks(Component& component)
{
    if (std::exchange(component.m_destructionBegun, true)) return;
    component.CallActivityHooks(); // disables the component, whatever its own switch says
    // A component that never woke gets no `OnDestroy` either.
    if (component.m_woken) component.OnDestroy();
}

void SceneTree::DestroyDue()
{
    for (size_t i = 0; i < m_scheduledDestructions.size(); ++i)
        if (m_scheduledDestructions[i].time <= Time::Now() + 1e-6) // the sum of the frames' times isn't exact
            if (SceneObject* object = std::exchange(m_scheduledDestructions[i].object, nullptr).Get()) Destroy(*object);
    // Drops the entries emptied above, and those whose object was destroyed in another way before
    // its time.
    std::erase_if(m_scheduledDestructions, [](const ScheduledDestruction& scheduled) { return !scheduled.object; });
}

std::shared_ptr<SceneLoad> SceneTree::Load(std::string_view name)
{
    // A new load replaces the pending one. Its roots never entered the tree, so they are freed
    // without any hooks, and holders of the old load can see that it was dropped.
    if (m_load) {
        m_load->m_dropped = true;
        m_load->m_roots.clear();
    }
    m_load = std::make_shared<SceneLoad>();
    m_load->m_name = name;
    m_load->m_templates = Template::OfScene(name);
    return m_load;
}

std::shared_ptr<SceneLoad> SceneTree::LoadInBackground(std::string_view name, bool holdActivation)
{
    const std::shared_ptr<SceneLoad> load = Load(name);
    load->m_inBackground = true;
    load->m_held = holdActivation;
    return load;
}

void SceneTree::AdvanceLoad()
{
    if (!m_load) return;
    // Keeps the load alive when `m_load` is reset or replaced during the switch.
    const std::shared_ptr<SceneLoad> load = m_load;
    const auto isBuilt = [&] { return load->m_roots.size() == load->m_templates.size(); };
    // A load in the background builds one template a frame or, in real time, as many as it can begin within 10 ms.
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::milliseconds(World::Current().Options().inRealTime ? 10 : 0);
    while (!isBuilt()) {
        // The number of finished roots is also the index of the next template: with one root
        // built, template 1 follows.
        load->m_roots.push_back(Template::Get(load->m_templates[load->m_roots.size()]).Copy());
        // Checked after building, so each frame makes progress even with a limit of 0 ms. A load
        // in the foreground goes on until it is complete.
        if (load->m_inBackground && Clock::now() >= end) break;
    }
    load->m_loaded = isBuilt();
    if (!load->m_loaded || load->m_held) return;
    // Reset before the switch, whose hooks may begin another load that must not be lost.
    m_load = nullptr;
    SwitchTo(*load);
}

void SceneTree::SwitchTo(SceneLoad& load)
{
    DestroyAll(KeptObjects::Spare);
    sceneName = load.m_name;
    // All objects are in the scene before the first of them wakes.
    std::vector<SceneObject*> entered;
    for (auto& root : load.m_roots) {
        entered.push_back(root.get());
        roots.push_back(std::move(root));
    }
    // A separate loop, so that a reference to an object under a later root can be resolved.
    for (SceneObject* root : entered)
        Template::ResolveSceneReferences(*root);
    for (const Ref<SceneObject>& root : std::vector<Ref<SceneObject>>(entered.begin(), entered.end()))
        if (root) root->UpdateActive(); // a component that wakes may destroy other roots
    onLoaded(sceneName);
}

void SceneTree::DestroyAll(KeptObjects keptObjects)
{
    // Collected first, as `Destroy` takes objects out of `roots`. If a hook has already destroyed
    // one of them, its memory still exists and `Destroy` returns at once.
    std::vector<SceneObject*> ending;
    for (const auto& root : roots)
        if (keptObjects == KeptObjects::Destroy || !root->m_kept) ending.push_back(root.get());
    for (SceneObject* root : ending)
        Destroy(*root);
}

// ---- focus, pause and the end of the game ----

template <class... Arguments>
void SceneTree::CallHook(void (Component::*hook)(Arguments...), Arguments... arguments)
{
    // Asked when collecting and again right before the call, as the hook of one component may
    // deactivate or destroy another.
    const auto isCalled = [](const Component& component) {
        return component.m_woken && !component.m_destructionBegun && component.GetObject().IsActive();
    };
    std::vector<Component*> components;
    for (const auto& root : roots)
        CollectComponents(*root, components, isCalled);
    for (Component* component : components)
        if (isCalled(*component)) (component->*hook)(arguments...);
}

void SceneTree::SetFocus(bool hasFocus) { CallHook(&Component::OnFocus, hasFocus); }
void SceneTree::SetPaused(bool paused) { CallHook(&Component::OnPause, paused); }

void SceneTree::Quit()
{
    CallHook(&Component::OnQuit);
    // Set after the quit hooks, which need active objects, and before the destruction, so that
    // objects created by the last hooks stay inactive.
    hasQuit = true;
    if (m_load) m_load->m_roots.clear();
    DestroyAll(KeptObjects::Destroy);
    Step(StepPhase::Clean);
}
