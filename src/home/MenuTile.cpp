#include "home/MenuTile.h"

#include "platform/drawing/TextMesh.h"
#include "platform/text/Text.h"
#include "profile/TilebackLoader.h"
#include "services/player/UserMethods.h"

#include <utility>

REGISTER_COMPONENT(MenuTile)

void MenuTile::OnStart()
{
    UserMethods::OnLogin().Add(this, &MenuTile::OnLogin);
    UserMethods::OnUsernameChanged().Add(this, &MenuTile::OnLogin);
}

void MenuTile::Refresh()
{
    const auto player = UserMethods::Player();
    if (!player) return;
    const std::string name = player->GetUsernameTruncated();
    m_letter->SetText(ToUpperCase(name.substr(0, NextCharacter(name, 0))));
    const int32_t chosen = UserMethods::PlayerState().TileBackId;
    if (std::exchange(m_currentTileBackId, chosen) != chosen) m_tileBackLoader->LoadTileBack(chosen);
}
