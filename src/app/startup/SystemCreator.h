#pragma once

#include "platform/objects/Component.h"

#include <string>

// Creates the objects that live as long as the game, unless an earlier scene has done so. In a scene, it comes before
// everything that uses them.
class SystemCreator : public Component {
protected:
    void OnWake() override;

private:
    Ref<SceneObject> m_gameSystem; // a template
    std::string m_objectTag = "GameSystem";
    PUBLISH(SystemCreator, Component, m_gameSystem, m_objectTag)
};
