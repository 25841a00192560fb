#pragma once

#include "platform/objects/Component.h"

// Shows a notice as long as nothing can be saved, and has that tried again until the disk has room.
class SaveTrouble : public Component {
protected:
    void OnStart() override;

private:
    Sequence Watch();

    Ref<SceneObject> m_notice;
    PUBLISH(SaveTrouble, Component, m_notice)
};
