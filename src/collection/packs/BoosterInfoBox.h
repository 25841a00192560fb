#pragma once

#include "platform/objects/Component.h"

class Sprite;
class TextMesh;
struct Booster;

// Shows the name, the rarity and the description of a revealed card.
class BoosterInfoBox : public Component {
public:
    void SetBooster(const Booster& booster);
    TextMesh& GetDescription() const { return *m_description; }

private:
    Ref<TextMesh> m_title;
    Ref<TextMesh> m_rarity; // shares its parent only with `m_rarityIcon`
    Ref<TextMesh> m_description;
    Ref<Sprite> m_rarityIcon;
    PUBLISH(BoosterInfoBox, Component, m_title, m_rarity, m_description, m_rarityIcon)
};
