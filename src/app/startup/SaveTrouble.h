#pragma once

#include "platform/objects/Component.h"

// Tells the player as long as the disk takes nothing, and has it tried again until there is room.
class SaveTrouble : public Component {
protected:
    void OnStart() override;

private:
    Sequence Watch();

    Ref<SceneObject> m_notice;
    PUBLISH(SaveTrouble, Component, m_notice)
};
