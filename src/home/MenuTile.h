#pragma once

#include "platform/objects/Component.h"

#include <string>

class ClickableItem;
class ClipPlayer;
class TextMesh;
class TilebackLoader;
class ViewController;
struct TarnwickUser;

// A letter tile on the home page: the player's initial, and behind it the back that they have chosen. Now and then it
// turns to show it; a tap offers others.
class MenuTile : public Component {
protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void OnLogin(TarnwickUser& user) { Refresh(); }
    void Refresh();
    void OpenPicker();
    Sequence Spin();

    Ref<ClickableItem> m_tileBackButton;
    Ref<ViewController> m_tileBackPickerPopup;
    Ref<ClipPlayer> m_animation;
    Ref<TextMesh> m_letter;
    Ref<TextMesh> m_score;
    Ref<TilebackLoader> m_tileBackLoader;
    float m_delayBetweenSpins = 1;
    std::string m_animationName = "TileMenuSpinIdle";
    int m_currentTileBackId = 0; // 0: as authored
    PUBLISH(MenuTile, Component, m_tileBackButton, m_tileBackPickerPopup, m_animation, m_letter, m_score,
            m_tileBackLoader, m_delayBetweenSpins, m_animationName)
};
