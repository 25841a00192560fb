#pragma once

#include "platform/objects/Component.h"

#include <vector>

class BoosterMenuCard;
struct TarnwickUser;

// The cards chosen for the next match, fanned out on a page of the menus. A tap on one opens the page of all cards.
class BoosterHandFan : public Component {
protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void SetupSelectedBoosters();
    void MakeCards();
    void OpenCollection(BoosterMenuCard& card);
    void OnLogin(TarnwickUser& user) { SetupSelectedBoosters(); }

    Ref<SceneObject> m_cardTemplate;
    Ref<Transform> m_contentTransform;
    int m_numberOfBoosterSlots = 3;
    float m_scale = 1;                // of each card
    float m_cardSeparation = 20;      // distance from one card to the next
    float m_cardAngleSeparation = 10; // degrees
    float m_cardStartAngle = -5;      // of the first card
    std::vector<Ref<BoosterMenuCard>> m_boosterCards;
    PUBLISH(BoosterHandFan, Component, m_cardTemplate, m_contentTransform, m_numberOfBoosterSlots, m_scale,
            m_cardSeparation, m_cardAngleSeparation, m_cardStartAngle)
};
