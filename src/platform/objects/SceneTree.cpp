#include "platform/objects/SceneTree.h"

#include "platform/log/Debug.h"
#include "platform/objects/Template.h"
#include "platform/objects/Time.h"

#include <algorithm>
#include <chrono>
#include <limits>

namespace {

const WorldValue<SceneTree> s_tree;

template <StepPhase Phase>
void StepTree(World&, double)
{
    s_tree->Step(Phase);
}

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
        const size_t count = m_updating.components.size();
        for (size_t i = 0; i < count; ++i)
            if (Component* component = m_updating.components[i]; component && component->m_started)
                component->OnUpdate();
        break;
    }
    case StepPhase::LateUpdate: {
        StartNewComponents(); // what was made during this frame is already drawn in it
        const size_t count = m_lateUpdating.components.size();
        for (size_t i = 0; i < count; ++i)
            if (Component* component = m_lateUpdating.components[i]; component && component->m_started)
                component->OnLateUpdate();
        break;
    }
    case StepPhase::Scenes:
        EndDue();
        AdvanceLoad();
        break;
    case StepPhase::Clean:
        // What ends while memory is given back waits for the next frame.
        std::exchange(m_endedComponents, {}).clear();
        std::exchange(m_endedObjects, {}).clear();
        m_updating.RemoveGaps();
        m_lateUpdating.RemoveGaps();
        break;
    default:
        break;
    }
}

void SceneTree::StartNewComponents()
{
    for (size_t i = 0; i < m_starting.components.size(); ++i)
        if (Component* component = m_starting.components[i]) {
            m_starting.components[i] = nullptr;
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
    component.*place = static_cast<uint32_t>(components.size());
    components.push_back(&component);
}

void SceneTree::FrameList::Remove(Component& component)
{
    components[component.*place] = nullptr;
    hasGaps = true;
}

void SceneTree::FrameList::RemoveGaps()
{
    if (!std::exchange(hasGaps, false)) return;
    std::erase(components, nullptr);
    for (size_t i = 0; i < components.size(); ++i)
        components[i]->*place = static_cast<uint32_t>(i);
}

void SceneTree::End(SceneObject& object)
{
    if (object.IsDestroyed()) return;
    if (object.m_prototype) return Debug::LogError("a template can't be destroyed: " + object.GetName());
    object.SetActive(false);

    // The hooks may take objects out of the tree, bring others in, or end it themselves.
    std::vector<Component*> ending;
    const auto isDue = [](const Component& component) { return component.m_woken && !component.m_ended; };
    while (CollectComponents(object, ending, isDue), !ending.empty())
        for (Component* component : std::exchange(ending, {}))
            if (component->GetObject().IsWithin(object)) CallLastHooks(*component);
    if (object.IsDestroyed()) return;

    const auto empty = [](const auto& self, SceneObject& ended) -> void {
        ended.EndLife();
        ended.m_transform.EndLife();
        for (const auto& component : ended.m_components) {
            component->m_ended = true;
            component->EndLife();
        }
        for (const auto& child : ended.m_children)
            self(self, *child);
    };
    empty(empty, object);
    m_endedObjects.push_back(object.Detach());
}

void SceneTree::End(Component& component)
{
    if (component.m_ended) return;
    CallLastHooks(component);
    if (component.IsDestroyed()) return; // by one of its hooks
    component.EndLife();

    auto& siblings = component.GetObject().m_components;
    const auto found = std::ranges::find(siblings, &component, &std::unique_ptr<Component>::get);
    m_endedComponents.push_back(std::move(*found));
    siblings.erase(found);
}

void SceneTree::CallLastHooks(Component& component)
{
    if (std::exchange(component.m_ended, true)) return;
    component.UpdateLive(); // off for good, even if another hook has switched it on again
    if (component.m_woken) component.OnDestroy();
}

void SceneTree::EndDue()
{
    for (size_t i = 0; i < m_endings.size(); ++i)
        if (m_endings[i].time <= Time::Now() + 1e-6)
            if (SceneObject* object = std::exchange(m_endings[i].object, nullptr).Get()) End(*object);
    std::erase_if(m_endings, [](const Ending& ending) { return !ending.object; });
}

std::shared_ptr<SceneLoad> SceneTree::Load(std::string_view name, bool inBackground, bool held)
{
    if (m_load) {
        m_load->m_dropped = true;
        m_load->m_roots.clear();
    }
    m_load = std::make_shared<SceneLoad>();
    m_load->m_name = name;
    m_load->m_templates = Template::OfScene(name);
    m_load->m_inBackground = inBackground;
    m_load->m_held = held;
    return m_load;
}

void SceneTree::AdvanceLoad()
{
    if (!m_load) return;
    const std::shared_ptr<SceneLoad> load = m_load;
    const auto isBuilt = [&] { return load->m_roots.size() == load->m_templates.size(); };
    // In the background it leaves most of a frame to what is on screen.
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::milliseconds(World::Current().Options().inRealTime ? 10 : 0);
    while (!isBuilt()) {
        load->m_roots.push_back(Template::Get(load->m_templates[load->m_roots.size()]).Copy());
        if (load->m_inBackground && Clock::now() >= end) break;
    }
    load->m_loaded = isBuilt();
    if (!load->m_loaded || load->m_held) return;
    m_load = nullptr;
    Enter(*load);
}

void SceneTree::Enter(SceneLoad& load)
{
    EndAll(false);
    sceneName = load.m_name;
    // The whole scene stands before anything in it wakes.
    std::vector<SceneObject*> entered;
    for (auto& root : load.m_roots) {
        entered.push_back(root.get());
        roots.push_back(std::move(root));
    }
    for (SceneObject* root : entered)
        Template::ResolveSceneReferences(*root);
    for (const Ref<SceneObject>& root : std::vector<Ref<SceneObject>>(entered.begin(), entered.end()))
        if (root) root->UpdateActive();
    onLoaded(sceneName);
}

void SceneTree::EndAll(bool keptToo)
{
    std::vector<SceneObject*> ending;
    for (const auto& root : roots)
        if (keptToo || !root->m_kept) ending.push_back(root.get());
    for (SceneObject* root : ending)
        End(*root);
}

// ---- the game's own turns ----

template <class... Arguments>
void SceneTree::Tell(void (Component::*hook)(Arguments...), Arguments... arguments)
{
    const auto hears = [](const Component& component) {
        return component.m_woken && !component.m_ended && component.GetObject().IsActive();
    };
    std::vector<Component*> components;
    for (const auto& root : roots)
        CollectComponents(*root, components, hears);
    for (Component* component : components)
        if (hears(*component)) (component->*hook)(arguments...);
}

void SceneTree::SetFocus(bool hasFocus) { Tell(&Component::OnFocus, hasFocus); }
void SceneTree::SetPaused(bool paused) { Tell(&Component::OnPause, paused); }

void SceneTree::Quit()
{
    Tell(&Component::OnQuit);
    hasQuit = true;
    if (m_load) m_load->m_roots.clear();
    EndAll(true);
    Step(StepPhase::Clean);
}
