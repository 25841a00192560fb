#include "home/MenuTile.h"

#include "home/SetTileLetterToUsername.h"
#include "home/TileBackPicker.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/touch/ClickableItem.h"
#include "profile/TilebackLoader.h"
#include "services/player/UserMethods.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/texts/LetterPoints.h"

#include <utility>

REGISTER_COMPONENT(MenuTile)

void MenuTile::OnStart()
{
    m_tileBackButton->OnClick.Add(this, &MenuTile::OpenPicker);
    TileBackPicker::OnTileBackChanged().Add(this, &MenuTile::Refresh);
    UserMethods::OnLogin().Add(this, &MenuTile::OnLogin);
    UserMethods::OnUsernameChanged().Add(this, &MenuTile::OnLogin); // which only calls `Refresh`
    LanguageProvider::Instance()->OnLanguageChanged.Add(this, &MenuTile::Refresh);
}

void MenuTile::OnEnable()
{
    Refresh();
    m_animation->Sample(Clip::Load(m_animationName), 0); // the page may have been left during a spin
    StartSequence(Spin());
}

void MenuTile::Refresh()
{
    if (!UserMethods::Player()) return;
    m_letter->SetText(SetTileLetterToUsername::GetInitial());
    m_score->SetText(LetterPoints::Of(m_letter->GetText()));
    const int32_t chosen = UserMethods::PlayerState().TileBackId;
    if (std::exchange(m_currentTileBackId, chosen) != chosen) m_tileBackLoader->LoadTileBack(chosen);
}

void MenuTile::OpenPicker() { NavigationManager::Instance()->Push(*m_tileBackPickerPopup); }

// Lets the tile spin now and then, but not while the picker for tile backs is open, which moves the tile itself.
Sequence MenuTile::Spin()
{
    while (true) {
        co_await Seconds(m_delayBetweenSpins);
        if (!NavigationManager::Instance()->HasViewControllerInStack(*m_tileBackPickerPopup))
            co_await m_animation->Play(m_animationName);
    }
}
