#pragma once

#include "platform/objects/Component.h"

#include <string>

class Sprite;

// Shows the sprite for the selected language: for "banner", that is "bannersv" in Swedish, and "banneren" if there is
// no such sprite. Later changes of the language have no effect.
class LocalisedSprite : public Component {
protected:
    void OnStart() override;

private:
    Ref<Sprite> m_sprite; // if not set, the one on this object
    std::string m_originalSpriteName;
    PUBLISH(LocalisedSprite, Component, m_sprite, m_originalSpriteName)
};
