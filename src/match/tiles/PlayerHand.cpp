/*
 * Keeps a player's tiles in a row of slots that grows and shrinks with the number of playable
 * tiles. `m_activeTiles` and the slots of the grid run in parallel, so each slot is added to or
 * removed from both at the same index. Moving, shuffling and reordering are all built from
 * `RemoveFromHand` and `AddToHand`, so they raise the same events as a tile that really leaves or
 * enters. Both can run `UpdateLayout`, which may erase free slots, so slot indices have to be
 * looked up again afterwards.
 */
#include "match/tiles/PlayerHand.h"

#include "match/flow/GameFlow.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHandGrid.h"
#include "match/tiles/TileBag.h"
#include "platform/objects/Random.h"
#include "platform/sound/Audio.h"

#include <algorithm>

REGISTER_COMPONENT(PlayerHand)

void PlayerHand::AddToHand(ActiveLetterTile& tile, bool initialDrawAnimation, bool updateLayout)
{
    tile.SetTileHighlight(false);
    AddToHand(tile, FindNextFreeSlot(), initialDrawAnimation, updateLayout);
}

void PlayerHand::AddToHand(ActiveLetterTile& tile, int slotIndex, bool initialDrawAnimation, bool updateLayout)
{
    // The upper bound is one past the last slot, which stands for a new slot at the end.
    slotIndex = std::clamp(slotIndex, 0, GetNumberOfSlots());
    if (!IsSlotFree(slotIndex)) PushFreeSlot(slotIndex);        // moves other tiles aside
    if (!IsSlotFree(slotIndex)) slotIndex = GetNumberOfSlots(); // the hand is full, and gets a new slot
    if (slotIndex == GetNumberOfSlots()) {
        m_activeTiles.emplace_back();
        m_handGrid->AddSlot();
        updateLayout = true;
    }
    // The tile must be in its slot before the layout is updated, since `UpdateLayout` may remove
    // slots that are free.
    m_activeTiles[slotIndex].m_letterTile = tile;
    if (updateLayout) UpdateLayout();
    // Not `slotIndex`: `UpdateLayout` may have removed free slots before it.
    tile.GetObject().SetParent(&m_handGrid->GetSlotTransform(IndexOf(tile)).GetObject());
    tile.SetInHand(*this, initialDrawAnimation);
    OnAddedToHand(tile);
}

void PlayerHand::RemoveFromHand(ActiveLetterTile& tile)
{
    const int index = IndexOf(tile);
    // A tile that isn't in this hand is ignored, and no event is raised.
    if (index < 0) return;
    // Remembered so that `PushFreeSlot` can close this gap first. `UpdateLayout` limits the value,
    // so it is set before that call.
    m_lastTakenFromSlot = index;
    m_activeTiles[index].m_letterTile = nullptr;
    tile.GetObject().SetParent(nullptr);
    UpdateLayout();
    tile.CancelEffect();
    OnRemovedFromHand(tile);
}

void PlayerHand::PushFreeSlot(int index)
{
    if (!GetAtIndex(index)) return;
    // The tiles move towards the slot that the dragged tile has left, or else towards the closest free slot.
    int freeIndex = m_lastTakenFromSlot;
    // The upper bound needs its own check, because `IsSlotFree` is also true beyond the last slot.
    if (freeIndex == index || !IsSlotFree(freeIndex) || freeIndex >= GetNumberOfSlots())
        freeIndex = FindClosestFreeIndex(index);
    // The hand is full and nothing moves; `AddToHand` then appends a slot.
    if (freeIndex < 0) return;

    // Each tile moves by one slot, beginning with the tile beside the free slot.
    const int step = freeIndex < index ? -1 : 1;
    // To free slot 2 when slot 5 is free, `step` is 1 and the tiles move 4 to 5, 3 to 4 and 2 to
    // 3. To free slot 4 when slot 1 is free, `step` is -1 and they move 2 to 1, 3 to 2 and 4 to 3.
    // In this order each tile finds its target free, so the nested `AddToHand` doesn't push tiles
    // in turn.
    for (int from = freeIndex - step; from != index - step; from -= step)
        if (ActiveLetterTile* tile = GetAtIndex(from)) {
            RemoveFromHand(*tile);
            AddToHand(*tile, from + step);
        }
    UpdateLayout();
}

void PlayerHand::Shuffle(bool raiseTile)
{
    Audio::Post("TILE_SHUFFLE");
    std::vector<Ref<ActiveLetterTile>> tiles = RemoveAllTiles();
    // Swaps the last tile of a shrinking range with a random one. As the hand is empty by now, the
    // tiles then fill it from the left without gaps.
    for (int i = static_cast<int>(tiles.size()); i > 1; --i)
        std::swap(tiles[i - 1], tiles[Random::Range(0, i)]);
    for (const Ref<ActiveLetterTile>& tile : tiles) {
        if (raiseTile) tile->Raise();
        AddToHand(*tile);
    }
}

std::vector<Ref<ActiveLetterTile>> PlayerHand::RemoveAllTiles()
{
    // Works on a copy, because each removal changes the slots and may erase some.
    std::vector<Ref<ActiveLetterTile>> tiles = GetAllActiveLetterTiles();
    for (const Ref<ActiveLetterTile>& tile : tiles)
        RemoveFromHand(*tile);
    return tiles;
}

void PlayerHand::SwapTileInHand(const Tile& tile, int toIndex)
{
    ActiveLetterTile* moved = FindActiveLetterTileInHand(tile.m_id);
    if (!moved) return;
    RemoveFromHand(*moved);
    // The tiles close up towards the slot just left: moving a tile from slot 1 to 4 shifts those
    // in 2, 3 and 4 to 1, 2 and 3.
    PushFreeSlot(toIndex);
    AddToHand(*moved, toIndex);
}

void PlayerHand::ShuffleTilesToPlace(const std::vector<std::shared_ptr<Tile>>& order)
{
    std::vector<Ref<ActiveLetterTile>> tiles = RemoveAllTiles();
    for (const auto& next : order) {
        const auto found = std::ranges::find(tiles, next->m_id, [](const auto& tile) { return tile->GetTile()->m_id; });
        // Ids that aren't in this hand are skipped. Tiles with ids 1, 2 and 3 and the order 3, 1
        // give 3 in the first slot and 1 in the second.
        if (found == tiles.end()) continue;
        AddToHand(**found);
        tiles.erase(found);
    }
}

std::vector<std::shared_ptr<Tile>> PlayerHand::GetAllTiles() const
{
    std::vector<std::shared_ptr<Tile>> tiles;
    for (const Ref<ActiveLetterTile>& tile : GetAllActiveLetterTiles())
        tiles.push_back(tile->GetTile());
    return tiles;
}

std::vector<std::shared_ptr<Tile>> PlayerHand::GetAllUnlockedTiles() const
{
    std::vector<std::shared_ptr<Tile>> tiles;
    for (const Ref<ActiveLetterTile>& tile : GetAllActiveLetterTiles())
        if (!tile->IsBlocked()) tiles.push_back(tile->GetTile());
    return tiles;
}

std::vector<Ref<ActiveLetterTile>> PlayerHand::GetAllActiveLetterTiles() const
{
    std::vector<Ref<ActiveLetterTile>> tiles;
    for (const LetterTileHandPlacement& slot : m_activeTiles)
        if (slot.m_letterTile) tiles.push_back(slot.m_letterTile);
    return tiles;
}

int PlayerHand::FindNextFreeSlot() const
{
    int index = 0;
    // Ends at the latest one past the last slot, which counts as free.
    while (!IsSlotFree(index))
        ++index;
    return index;
}

int PlayerHand::FindClosestFreeIndex(int fromIndex) const
{
    // Looks outwards from `fromIndex`, right before left: from 3, with 1 and 5 free, it returns 5.
    // Negative indices are rejected by `IsSlotFree`.
    for (int distance = 0; distance < GetNumberOfSlots(); ++distance)
        for (const int index : {fromIndex + distance, fromIndex - distance})
            if (index < GetNumberOfSlots() && IsSlotFree(index)) return index;
    return -1;
}

int PlayerHand::IndexOf(const ActiveLetterTile& tile) const
{
    for (int i = 0; i < GetNumberOfSlots(); ++i)
        if (m_activeTiles[i].m_letterTile == &tile) return i;
    return -1;
}

const PlayerHand::LetterTileHandPlacement* PlayerHand::FindTileInHand(const ActiveLetterTile& tile) const
{
    return GetTilePlacement(IndexOf(tile));
}

const PlayerHand::LetterTileHandPlacement* PlayerHand::FindTileInHand(int32_t tileId) const
{
    for (const LetterTileHandPlacement& slot : m_activeTiles)
        if (slot.m_letterTile && slot.m_letterTile->GetTile()->m_id == tileId) return &slot;
    return nullptr;
}

ActiveLetterTile* PlayerHand::FindActiveLetterTileInHand(int32_t tileId) const
{
    const LetterTileHandPlacement* slot = FindTileInHand(tileId);
    return slot ? slot->m_letterTile.Get() : nullptr;
}

// The pointer leads into `m_activeTiles`, so it must not be kept while slots are added or removed.
const PlayerHand::LetterTileHandPlacement* PlayerHand::GetTilePlacement(int index) const
{
    return index >= 0 && index < GetNumberOfSlots() ? &m_activeTiles[index] : nullptr;
}

ActiveLetterTile* PlayerHand::GetAtIndex(int index) const
{
    const LetterTileHandPlacement* slot = GetTilePlacement(index);
    return slot ? slot->m_letterTile.Get() : nullptr;
}

void PlayerHand::UpdateLayout()
{
    const TileBag& bag = GameFlow::Instance()->GetTileBag();
    // Tiles that aren't locked on the board may return to the hand, so each of them needs a slot.
    const int playableTiles = bag.GetPlayableTilesForPlayer(m_isLocalPlayerHand); // their number
    // With 7 base slots and 9 playable tiles there are 9 slots. The minimum of 1 also keeps the
    // bounds of the `clamp` below in order.
    const int count = std::max({1, m_baseSlots, playableTiles});
    while (GetNumberOfSlots() < count) {
        m_activeTiles.emplace_back();
        m_handGrid->AddSlot();
    }
    // Goes from right to left, so erasing a slot doesn't shift those still to be checked. Slots
    // with a tile are never erased, even if more than `count` remain.
    for (int i = GetNumberOfSlots() - 1; i >= 0 && GetNumberOfSlots() > count; --i)
        if (IsSlotFree(i)) {
            m_activeTiles.erase(m_activeTiles.begin() + i);
            m_handGrid->RemoveSlotAtIndex(i);
        }
    m_handGrid->RefreshGridAlignment(count, *this);
    m_lastTakenFromSlot = std::clamp(m_lastTakenFromSlot, 0, count - 1);
}
