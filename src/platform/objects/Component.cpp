#include "platform/objects/Component.h"

#include "platform/objects/SceneTree.h"

const ComponentType& Component::StaticType()
{
    static const ComponentType type = ComponentType::Make<Component, Component>("Component", {}, {});
    return type;
}

Transform& Component::GetTransform() const { return m_object->GetTransform(); }

void Component::SetEnabled(bool enabled)
{
    m_enabled = enabled;
    if (m_woken) UpdateLive(); // one that hasn't woken yet does so when it is its turn
}

void Component::UpdateLive()
{
    const bool active = m_object && m_object->IsActive() && !m_ended;
    if (active && !m_woken) {
        m_woken = true;
        OnWake();
        return UpdateLive(); // it may have switched itself or its object off
    }
    if (!active) StopAllSequences();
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
