#include "platform/objects/Component.h"

#include "platform/objects/SceneTree.h"

const ComponentType& Component::StaticType()
{
    static const ComponentType type =
        ComponentType::Make<Component, Component>("Component", /*fieldNames=*/{}, /*hooks=*/{});
    return type;
}

Transform& Component::GetTransform() const { return m_object->GetTransform(); }

void Component::SetEnabled(bool enabled)
{
    m_enabled = enabled;
    // A component that hasn't woken yet is left to `SceneObject::UpdateActive`, which wakes an object's components in
    // their order.
    if (m_woken) CallActivityHooks();
}

void Component::CallActivityHooks()
{
    const bool active = m_object && m_object->IsActive() && !m_destructionBegun;
    if (active && !m_woken) {
        m_woken = true;
        OnWake();
        return CallActivityHooks(); // OnWake may have disabled the component or deactivated its object
    }
    if (!active) StopAllSequences(); // sequences go on if only the component is disabled
    const bool live = active && m_enabled;
    if (live == m_live) return;
    m_live = live;
    if (live) {
        SceneTree::Current().AddToFrameLists(*this);
        OnEnable();
    } else {
        SceneTree::Current().RemoveFromFrameLists(*this);
        OnDisable();
    }
}
