#include "home/TileBackPickerPopup.h"

#include "collection/CollectionTileBack.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "platform/touch/BoxCollider.h"
#include "profile/TilebackLoader.h"
#include "profile/TilebackManager.h"
#include "services/player/UserMethods.h"
#include "ui/display/TWUtils.h"
#include "ui/layout/FixedLayout.h"
#include "ui/navigation/NavigationManager.h"

REGISTER_COMPONENT(TileBackPickerPopup)

namespace {

constexpr float EnlargedScale = 4;
// Rotations in degrees, in which the tile shows its back.
const Vector3 BackShown(-12, 180, 0);
const Vector3 BackTilted(-20, 220, 0);

} // namespace

void TileBackPickerPopup::OnStart()
{
    m_viewController->OnWillShow.Add(this, &TileBackPickerPopup::OnWillShow);
    m_viewController->OnWillHide.Add(this, &TileBackPickerPopup::OnWillHide);
    m_menuTileBoxCollider = m_selectedTileBack->GetComponentInParent<BoxCollider>();
    for (const Ref<CollectionTileBack>& cell : m_allTiles)
        cell->OnSelected.Add(this, &TileBackPickerPopup::TileBackSelected);
}

// Borrows the letter tile of the home page, and moves it above the offered tile backs.
void TileBackPickerPopup::OnWillShow()
{
    constexpr float MoveTime = 1; // seconds
    Transform& tile = m_selectedTileBack->GetTransform();
    if (m_holdsTile) ReturnTile(); // the tile is still on its way back
    if (auto* clips = m_selectedTileBack->GetComponentInParent<ClipPlayer>()) clips->Stop();
    m_menuTileBoxCollider->SetEnabled(false); // a tap on the tile opens this popup
    m_tileMenuOriginalPosition = tile.GetLocalPosition();
    m_tileMenuOriginalRotation = Quaternion(1, 0, 0, 0); // upright, even if the tile was just spinning
    m_tileMenuOriginalScale = tile.GetLocalScale();
    m_holdsTile = true;

    m_tilePosition = m_tileHighlightPosition->GetPosition();
    tile.SetPosition({Vector2(tile.GetPosition()), m_tilePosition.z});
    TWUtils::ChangeObjectsToMainPopupLayer(*m_selectedTileBack);
    m_arrival = MoveTo(tile, m_tilePosition, MoveTime, Ease::InOutCubic);
    ScaleTo(tile, EnlargedScale, MoveTime, Ease::InOutCubic);
    TweenSequence(tile)
        .Append(RotateLocalTo(tile, BackTilted, 0.5f, Ease::OutCubic))
        .Append(RotateLocalTo(tile, BackShown, 2.7f).SetEase(Ease::OutElastic, {.amplitude = 2, .period = 1.6f}));
    SetUpCells();
}

// Keeps the tile in place: it still belongs to the home page, which moves when the window is resized.
void TileBackPickerPopup::OnLateUpdate()
{
    if (m_holdsTile && !m_arrival.IsRunning() &&
        NavigationManager::Instance()->HasViewControllerInStack(*m_viewController))
        m_selectedTileBack->GetTransform().SetPosition(m_tilePosition);
}

void TileBackPickerPopup::SetUpCells()
{
    const auto& tileBacks = TilebackManager::Instance()->GetAllTileBacks();
    for (size_t i = 0; i < m_allTiles.size(); ++i) {
        m_allTiles[i]->GetObject().SetActive(i < tileBacks.size());
        if (i < tileBacks.size()) m_allTiles[i]->UpdateWithTileBackData(tileBacks[i], tileBacks[i]->IsOwned());
    }
    m_fixedLayout->RepositionChildren();
}

// Stores the choice. The tile shrinks, and grows again with the new tile back.
void TileBackPickerPopup::TileBackSelected(CollectionTileBack& cell)
{
    if (!NavigationManager::Instance()->IsActiveView(m_viewController.Get())) return; // the popup is closing
    Transform& tile = m_selectedTileBack->GetTransform();
    KillTweens(tile);
    tile.SetPosition(m_tilePosition);
    UserMethods::PlayerState().TileBackId = cell.GetTileBackData()->id;
    UserMethods::UpdatePlayerState();
    ScaleTo(tile, 0, 0.2f, Ease::InOutCubic).OnComplete(this, [this, &tile] {
        ShowChoice();
        ScaleTo(tile, EnlargedScale, 1).SetEase(Ease::OutElastic, {.amplitude = 1, .period = 0.25f});
        // The tile swings from a random tilt into its resting position.
        tile.SetLocalEulerAngles({Random::Range(-30.0f, 30.0f), 180 + Random::Range(-20.0f, 20.0f), 0});
        RotateLocalTo(tile, BackShown, 2.7f).SetEase(Ease::OutElastic, {.amplitude = 2, .period = 0.6f});
    });
}

void TileBackPickerPopup::ShowChoice()
{
    m_selectedTileBack->GetComponentInChildren<TilebackLoader>(IncludeInactive)
        ->LoadTileBack(UserMethods::PlayerState().TileBackId);
}

// Returns the tile to the home page.
void TileBackPickerPopup::OnWillHide()
{
    constexpr float TurnTime = 1, MoveTime = 1.1f; // seconds; the move ends last, and then calls `ReturnTile`
    Transform& tile = m_selectedTileBack->GetTransform();
    KillTweens(tile);
    ShowChoice();
    RotateLocalTo(tile, m_tileMenuOriginalRotation, TurnTime, Ease::InOutCubic);
    ScaleTo(tile, m_tileMenuOriginalScale, TurnTime, Ease::InOutCubic);
    MoveLocalTo(tile, Axis::X, m_tileMenuOriginalPosition.x, MoveTime, Ease::InOutCubic);
    MoveLocalTo(tile, Axis::Y, m_tileMenuOriginalPosition.y, MoveTime, Ease::InOutCubic)
        .OnComplete(this, &TileBackPickerPopup::ReturnTile);
    Audio::Post("CLICK_ON_TILE_BACK_MENU_CLOSE");
}

// Puts the tile exactly where it was on the home page, and lets it be tapped there again.
void TileBackPickerPopup::ReturnTile()
{
    Transform& tile = m_selectedTileBack->GetTransform();
    KillTweens(tile);
    tile.SetLocalPosition(m_tileMenuOriginalPosition);
    tile.SetLocalRotation(m_tileMenuOriginalRotation);
    tile.SetLocalScale(m_tileMenuOriginalScale);
    TWUtils::ChangeObjectsToDefaultLayer(*m_selectedTileBack);
    m_menuTileBoxCollider->SetEnabled(true);
    m_holdsTile = false;
}
