#pragma once

#include "platform/objects/Component.h"

// Shows a notice while the game can't save, for instance because the disk is full, and retries every second.
class SaveTrouble : public Component {
protected:
    void OnStart() override;

private:
    Sequence Watch();

    Ref<SceneObject> m_notice;
    PUBLISH(SaveTrouble, Component, m_notice)
};
