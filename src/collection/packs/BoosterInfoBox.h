#pragma once

#include "platform/objects/Component.h"

class Sprite;
class TextMesh;
struct Booster;

// What a revealed card is called, how rare it is and what it does.
class BoosterInfoBox : public Component {
public:
    void SetBooster(const Booster& booster);
    TextMesh& GetDescription() const { return *m_description; }

private:
    Ref<TextMesh> m_title;
    Ref<TextMesh> m_rarity; // on an object that holds only this and its icon
    Ref<TextMesh> m_description;
    Ref<Sprite> m_rarityIcon;
    PUBLISH(BoosterInfoBox, Component, m_title, m_rarity, m_description, m_rarityIcon)
};
