#pragma once

#include "menus/BoosterMenuCard.h"

class TextMesh;

// A card that a new level has unlocked, with its name below.
class LevelUpBoosterCard : public Component {
public:
    void SetUp(const std::shared_ptr<const Booster>& booster, BoosterMenuCard::DisplayMode displayMode);

private:
    Ref<BoosterMenuCard> m_card;
    Ref<TextMesh> m_name;
    PUBLISH(LevelUpBoosterCard, Component, m_card, m_name)
};
