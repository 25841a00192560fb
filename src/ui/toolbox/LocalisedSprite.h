#pragma once

#include "platform/objects/Component.h"

#include <string>

class Sprite;

// Shows the picture that goes with the selected language: "banner" is "bannersv" in Swedish, "banneren" where there is
// none. Chosen once, when it starts.
class LocalisedSprite : public Component {
protected:
    void OnStart() override;

private:
    Ref<Sprite> m_sprite; // the one on this object if none is set
    std::string m_originalSpriteName;
    PUBLISH(LocalisedSprite, Component, m_sprite, m_originalSpriteName)
};
