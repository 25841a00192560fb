/*
 * Instantiates the template only if no object with the tag is found, and keeps either one across
 * scenes.
 */
#include "app/startup/SystemCreator.h"

#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"

REGISTER_COMPONENT(SystemCreator)

void SystemCreator::OnWake()
{
    SceneObject* system = Scenes::FindWithTag(m_objectTag);
    if (!system) system = &SceneObject::Instantiate(*m_gameSystem);
    system->KeepAcrossScenes();
}
