#pragma once

#include "platform/objects/Component.h"

// Closes the view on which its button lies.
class CloseButton : public Component {
protected:
    void OnStart() override;

private:
    PUBLISH(CloseButton, Component)
};
