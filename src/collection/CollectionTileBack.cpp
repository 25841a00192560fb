/*
 * Fills one entry of a list with a tile back's name and picture, and turns a tap on it into
 * `OnSelected`, which hands the entry itself to the subscribers.
 */
#include "collection/CollectionTileBack.h"

#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(CollectionTileBack)

void CollectionTileBack::OnStart() { m_button->OnClick.Add(this, &CollectionTileBack::Select); }

void CollectionTileBack::UpdateWithTileBackData(std::shared_ptr<const TilebackData> data, bool ownsTileBack)
{
    // The lines below read the member, because `data` is empty after the move.
    m_tileBackData = std::move(data);
    m_ownsTileBack = ownsTileBack;
    m_titleField->SetText(m_tileBackData->GetTileBackNameKey()); // the name itself, not a key
    m_meshRenderer->SetSprite(m_tileBackData->sprite);
    m_notOwningFilter->SetActive(!ownsTileBack);
}

void CollectionTileBack::Select()
{
    // This comes before the sound, so a tap that has no effect stays silent.
    if (!m_ownsTileBack || !OnSelected.HasSubscribers()) return;
    Audio::Post("PICK_A_TILE");
    OnSelected(*this);
}
