#include "home/TileBackPicker.h"

#include "platform/drawing/TextMesh.h"
#include "platform/files/Preferences.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WorldValue.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "profile/TilebackLoader.h"
#include "profile/TilebackManager.h"
#include "services/KestrinHost.h"
#include "services/commerce/CommerceHelper.h"
#include "services/player/UserMethods.h"
#include "ui/navigation/ViewController.h"
#include "ui/texts/LanguageProvider.h"

#include <algorithm>

REGISTER_COMPONENT(TileBackPicker)

namespace {

const WorldValue<Event<>> s_onTileBackChanged;

// Whether all tile backs are offered, also those that the player doesn't own: a setting for developers.
bool AreAllOffered()
{
    return !KestrinHost::IsProduction() && Preferences::Current().Get("allTileBacks", int64_t{0}) == 1;
}

} // namespace

Event<>& TileBackPicker::OnTileBackChanged() { return *s_onTileBackChanged; }

// All players own the tile backs that no product grants.
bool TileBackPicker::OwnsTileBack(std::string_view productName)
{
    return productName.empty() || CommerceHelper::IsUserOwningProduct(productName);
}

void TileBackPicker::OnStart()
{
    m_nextButton->OnClick.Add(this, [this] { MoveSelection(1); });
    m_previousButton->OnClick.Add(this, [this] { MoveSelection(-1); });
    m_viewController->OnWillShow.Add(this, &TileBackPicker::MarkAllAsSeen);
    m_viewController->OnWillHide.Add(this, &TileBackPicker::SaveSelectedTile);
    LanguageProvider::Instance()->OnLanguageChanged.Add(this, &TileBackPicker::SetTileData);
}

void TileBackPicker::OnEnable()
{
    const bool all = AreAllOffered();
    filteredTilebacks.clear();
    for (const auto& tileBack : TilebackManager::Instance()->GetAllTileBacks())
        if (all || tileBack->IsOwned()) filteredTilebacks.push_back(tileBack);
    const auto chosen = std::ranges::find(filteredTilebacks, UserMethods::PlayerState().TileBackId, &TilebackData::id);
    m_currentTileBackIndex =
        chosen == filteredTilebacks.end() ? 0 : static_cast<int>(chosen - filteredTilebacks.begin());
    SetTileData();
    for (const Ref<SceneObject>& button : m_toggleButtons)
        button->SetActive(filteredTilebacks.size() > 1);
}

void TileBackPicker::MoveSelection(int direction)
{
    const int count = static_cast<int>(filteredTilebacks.size());
    m_currentTileBackIndex = (m_currentTileBackIndex + count + direction) % count;
    SetTileData();
}

void TileBackPicker::SetTileData()
{
    if (filteredTilebacks.empty()) return;
    const TilebackData& shown = *filteredTilebacks[static_cast<size_t>(m_currentTileBackIndex)];
    m_tileName->SetText(ToUpperCase(shown.GetTileBackNameKey())); // the name itself, despite the function's name
    m_rewardedFrom->SetText(shown.GetTileBackDescription());
    m_tileLoader->LoadTileBack(shown.id);
}

// Stores how many tile backs the player has now. The badge of the settings counts those that the player gets later.
void TileBackPicker::MarkAllAsSeen()
{
    Preferences::Current().Set("viewedTilebackCount", int64_t{TilebackManager::Instance()->CountOwnedWithoutFree()});
    Preferences::Current().Save();
}

void TileBackPicker::SaveSelectedTile()
{
    if (filteredTilebacks.empty()) return;
    const TilebackData& shown = *filteredTilebacks[static_cast<size_t>(m_currentTileBackIndex)];
    int32_t& chosen = UserMethods::PlayerState().TileBackId;
    // Stores only a new choice that the player owns. If all tile backs are offered, to developers, stores any choice.
    if (!AreAllOffered() && (chosen == shown.id || !shown.IsOwned())) return;
    chosen = shown.id;
    UserMethods::UpdatePlayerState();
    OnTileBackChanged()();
}
