#pragma once

#include "platform/objects/Component.h"

class TextMesh;
class TilebackLoader;
struct TarnwickUser;

// A letter tile on the home page: the player's initial, on the back that they have chosen.
class MenuTile : public Component {
protected:
    void OnStart() override;
    void OnEnable() override { Refresh(); }

private:
    void OnLogin(TarnwickUser& user) { Refresh(); }
    void Refresh();

    Ref<TextMesh> m_letter;
    Ref<TextMesh> m_score;
    Ref<TilebackLoader> m_tileBackLoader;
    int m_currentTileBackId = 0; // 0: as authored
    PUBLISH(MenuTile, Component, m_letter, m_score, m_tileBackLoader)
};
