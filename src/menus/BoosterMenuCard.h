#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

#include <memory>

class ClickableItem;
class SceneObject;
class Sprite;
class TextMesh;
struct Booster;

// Not built yet: a booster card as the menus show it.
class BoosterMenuCard : public Component {
public:
    enum class DisplayMode { Hand = 0, List = 1, Popup = 2, Reveal = 3, PopupNoBadge = 4 };

    Event<BoosterMenuCard&> OnClickBooster;

    // `indexInHand`: -1 outside of a hand. `showPowerLevel`: the energy that it costs.
    void SetUp(std::shared_ptr<const Booster> booster, bool isOwningBooster, DisplayMode displayMode, int indexInHand,
               bool showPowerLevel, bool showNewBadge);
    const std::shared_ptr<const Booster>& GetBooster() const { return m_booster; }
    int GetIndexInHand() const { return m_indexInHand; }
    void SetSelected(bool selected);

protected:
    void OnStart() override;

private:
    Ref<Sprite> m_image;
    Ref<TextMesh> m_title;
    Ref<ClickableItem> m_uiItem;
    Ref<TextMesh> m_powerText;
    Ref<SceneObject> m_power;
    Ref<SceneObject> m_unlockedBadge;
    Ref<SceneObject> m_unlocksAtContent;
    Ref<TextMesh> m_unlocksAtLevelText;
    Ref<Sprite> m_frame;
    Ref<SceneObject> m_emptyFrame;
    Ref<SceneObject> m_selectedCheckmark;
    Ref<SceneObject> m_content; // all but the frame of an empty slot
    std::shared_ptr<const Booster> m_booster;
    int m_indexInHand = -1;
    PUBLISH(BoosterMenuCard, Component, m_image, m_title, m_uiItem, m_powerText, m_power, m_unlockedBadge,
            m_unlocksAtContent, m_unlocksAtLevelText, m_frame, m_emptyFrame, m_selectedCheckmark, m_content)
};
