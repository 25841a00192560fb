#pragma once

#include "platform/objects/Component.h"

class ClickableItem;
class SlicedSprite;
class Sprite;
class TextMesh;

// Shows the opponent's name and trophies while their panel is held, and for a moment after a tap.
class OpponentToolTip : public Component {
public:
    void ShowOpponentToolTip();
    void StartCountDown();
    void HideToolTip();

protected:
    void OnStart() override;

private:
    void FillTexts();
    void FitBackground();

    Ref<ClickableItem> m_uiItem;
    Ref<SceneObject> m_tooltip;
    Ref<TextMesh> m_username;
    Ref<TextMesh> m_level;                 // the trophies
    Ref<Sprite> m_icon;                    // a trophy
    Ref<TextMesh> m_debugBotBehaviourName; // never shown in production
    Ref<SlicedSprite> m_background;
    float m_delayHide = 2;      // seconds after a tap
    float m_minSizeBg = 300;    // the smallest width of the background
    float m_padding = 10;       // on both sides of the name
    float m_paddingTrophy = 30; // from the left edge to the trophies

    double m_timePressed = 0; // when the tooltip was opened
    RunningSequence m_hiding; // waits, then hides the tooltip
    PUBLISH(OpponentToolTip, Component, m_uiItem, m_tooltip, m_username, m_level, m_icon, m_debugBotBehaviourName,
            m_background, m_delayHide, m_minSizeBg, m_padding, m_paddingTrophy)
};
