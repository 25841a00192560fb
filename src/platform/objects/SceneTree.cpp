#include "platform/objects/SceneTree.h"

#include "platform/log/Debug.h"
#include "platform/objects/Template.h"
#include "platform/objects/Time.h"

#include <algorithm>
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

void CollectComponents(const SceneObject& object, std::vector<Component*>& found)
{
    for (const auto& component : object.Components())
        found.push_back(component.get());
    for (size_t i = 0; i < object.GetChildCount(); ++i)
        CollectComponents(object.GetChild(i), found);
}

} // namespace

SceneTree& SceneTree::Current() { return *s_tree; }

SceneTree::~SceneTree() = default;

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
        m_updating.CloseUp();
        m_lateUpdating.CloseUp();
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

void SceneTree::WantFrames(Component& component)
{
    const ComponentHooks& hooks = component.GetType().hooks;
    if (hooks.update) m_updating.Add(component);
    if (hooks.lateUpdate) m_lateUpdating.Add(component);
    if (!component.m_started) m_starting.Add(component);
}

void SceneTree::NoMoreFrames(Component& component)
{
    const ComponentHooks& hooks = component.GetType().hooks;
    if (hooks.update) m_updating.Remove(component);
    if (hooks.lateUpdate) m_lateUpdating.Remove(component);
    if (!component.m_started) m_starting.Remove(component);
}

void SceneTree::FrameList::Remove(Component& component)
{
    // What ends is mostly what came last.
    const auto found = std::find(components.rbegin(), components.rend(), &component);
    if (found == components.rend()) return;
    *found = nullptr;
    hasGaps = true;
}

void SceneTree::FrameList::CloseUp()
{
    if (std::exchange(hasGaps, false)) std::erase(components, nullptr);
}

void SceneTree::End(SceneObject& object)
{
    if (object.m_destroyed) return;
    if (object.m_prototype) {
        Debug::LogError("a template can't be destroyed: " + object.GetName());
        return;
    }
    object.SetActive(false);
    if (object.m_destroyed) return; // by its own hooks

    std::vector<Component*> components;
    CollectComponents(object, components);
    for (Component* component : components)
        if (component->m_woken && !std::exchange(component->m_destroyed, true)) component->OnDestroy();
    if (object.m_destroyed) return;

    const auto empty = [](auto& self, SceneObject& ended) -> void {
        ended.m_destroyed = true;
        ended.EndLife();
        ended.m_transform.EndLife();
        for (const auto& component : ended.m_components) {
            component->m_destroyed = true;
            component->EndLife();
        }
        for (const auto& child : ended.m_children)
            self(self, *child);
    };
    empty(empty, object);
    std::erase(kept, &object);
    m_endedObjects.push_back(object.Detach());
}

void SceneTree::End(Component& component)
{
    if (component.m_destroyed) return;
    component.SetEnabled(false);
    component.StopAllSequences();
    if (std::exchange(component.m_destroyed, true)) return;
    if (component.m_woken) component.OnDestroy();
    component.EndLife();

    auto& siblings = component.GetObject().m_components;
    const auto found = std::ranges::find(siblings, &component, &std::unique_ptr<Component>::get);
    if (found == siblings.end()) return;
    m_endedComponents.push_back(std::move(*found));
    siblings.erase(found);
}

void SceneTree::EndLater(Object& object, double time) { m_endings.push_back({&object, time}); }

void SceneTree::EndDue()
{
    for (size_t i = 0; i < m_endings.size(); ++i)
        if (m_endings[i].time <= Time::Now() + 1e-6)
            if (auto* object = dynamic_cast<SceneObject*>(std::exchange(m_endings[i].object, nullptr).Get()))
                End(*object);
    std::erase_if(m_endings, [](const Ending& ending) { return !ending.object; });
}

std::shared_ptr<SceneLoad> SceneTree::Load(std::string_view name, bool inBackground, bool held)
{
    if (m_load) m_load->m_dropped = true;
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
    while (!isBuilt()) {
        load->m_roots.push_back(Template::Get(load->m_templates[load->m_roots.size()]).Copy());
        if (load->m_inBackground) break;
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
        Template::PointAtScene(*root);
    for (const Ref<SceneObject>& root : std::vector<Ref<SceneObject>>(entered.begin(), entered.end()))
        if (root) root->UpdateActive();
    onLoaded(sceneName);
}

void SceneTree::EndAll(bool keptToo)
{
    std::vector<SceneObject*> ending;
    for (const auto& root : roots)
        if (keptToo || std::ranges::find(kept, root.get()) == kept.end()) ending.push_back(root.get());
    for (SceneObject* root : ending)
        if (!root->m_destroyed) End(*root);
}

void SceneTree::ForEachComponent(void (*call)(Component&, bool), bool value)
{
    std::vector<Component*> components;
    for (const auto& root : roots)
        CollectComponents(*root, components);
    for (Component* component : components)
        if (component->IsActiveAndEnabled()) call(*component, value);
}

void SceneTree::Quit()
{
    ForEachComponent([](Component& component, bool) { component.OnQuit(); }, true);
    EndAll(true);
    Step(StepPhase::Clean);
}
