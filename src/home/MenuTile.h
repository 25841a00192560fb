#pragma once

#include "platform/objects/Component.h"

#include <string>

class ClickableItem;
class ClipPlayer;
class TextMesh;
class TilebackLoader;
class ViewController;
struct TarnwickUser;

// A letter tile on the home page, with the player's initial on its front and their tile back behind. It spins now and
// then to show both. A tap offers other tile backs.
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
    float m_delayBetweenSpins = 1; // seconds
    std::string m_animationName = "TileMenuSpinIdle";
    int m_currentTileBackId = 0; // 0: the tile back of the template
    PUBLISH(MenuTile, Component, m_tileBackButton, m_tileBackPickerPopup, m_animation, m_letter, m_score,
            m_tileBackLoader, m_delayBetweenSpins, m_animationName)
};
