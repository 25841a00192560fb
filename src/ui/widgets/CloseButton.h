#pragma once

#include "platform/objects/Component.h"

// Makes its button close the view that it belongs to, if that is on top.
class CloseButton : public Component {
protected:
    void OnStart() override;

private:
    PUBLISH(CloseButton, Component)
};
