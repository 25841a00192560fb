#pragma once

#include "platform/objects/Component.h"

#include <string>

// Sets the text of its object to the first letter of the player's name.
class SetTileLetterToUsername : public Component {
public:
    static std::string GetInitial();

protected:
    void OnStart() override;

private:
    PUBLISH(SetTileLetterToUsername, Component)
};
