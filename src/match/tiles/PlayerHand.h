#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "words/Tile.h"

#include <memory>
#include <vector>

class ActiveLetterTile;
class PlayerHandGrid;

// One player's tiles: a row of slots, of which some may be free.
class PlayerHand : public Component {
public:
    struct LetterTileHandPlacement {
        Ref<ActiveLetterTile> m_letterTile; // none in a free slot
    };

    Event<ActiveLetterTile&> OnAddedToHand;
    Event<ActiveLetterTile&> OnRemovedFromHand;

    // Adds the tile to the first free slot, or to the given one. With `initialDrawAnimation` a newly drawn tile flies
    // there from the bag; other tiles glide there in any case. To add several tiles, pass false for `updateLayout` and
    // call `UpdateLayout` after the last.
    void AddToHand(ActiveLetterTile& tile, bool initialDrawAnimation = true, bool updateLayout = true);
    void AddToHand(ActiveLetterTile& tile, int slotIndex, bool initialDrawAnimation = true, bool updateLayout = true);
    void RemoveFromHand(ActiveLetterTile& tile);
    // Moves tiles aside until the slot is free, if the hand has a free slot.
    void PushFreeSlot(int index);
    void Shuffle(bool raiseTile);

    // These repeat what the other player did with this hand. Tiles that a new order doesn't name leave the hand.
    void SwapTileInHand(const Tile& tile, int toIndex);
    void ShuffleTilesToPlace(const std::vector<std::shared_ptr<Tile>>& order);

    int GetNumberOfTilesInHand() const { return static_cast<int>(GetAllActiveLetterTiles().size()); }
    // The size to which the hand is filled up, and the least number of slots.
    int GetCurrentTargetHandSize() const { return m_baseSlots; }
    void SetCurrentTargetHandSize(int size) { m_baseSlots = size; }

    // These list the tiles from left to right. Unlocked are those that no booster has locked.
    std::vector<std::shared_ptr<Tile>> GetAllTiles() const;
    std::vector<std::shared_ptr<Tile>> GetAllUnlockedTiles() const;
    std::vector<Ref<ActiveLetterTile>> GetAllActiveLetterTiles() const;

    // Returns the index of the first free slot, or the number of slots if all are taken.
    int FindNextFreeSlot() const;
    // Returns -1 if all slots are taken. Of two slots that are equally near it returns the one on the right.
    int FindClosestFreeIndex(int fromIndex) const;
    const LetterTileHandPlacement* FindTileInHand(const ActiveLetterTile& tile) const;
    const LetterTileHandPlacement* FindTileInHand(int32_t tileId) const;
    const LetterTileHandPlacement* FindTileInHand(const Tile& tile) const { return FindTileInHand(tile.m_id); }
    ActiveLetterTile* FindActiveLetterTileInHand(int32_t tileId) const;
    const LetterTileHandPlacement* GetTilePlacement(int index) const;
    ActiveLetterTile* GetAtIndex(int index) const;
    // Also true for an index beyond the last slot.
    bool IsSlotFree(int index) const { return index >= 0 && !GetAtIndex(index); }
    int GetLastTakenFromSlot() const { return m_lastTakenFromSlot; }
    bool IsLocalHand() const { return m_isLocalPlayerHand; }

    void UpdateLayout();

private:
    void OnWake() override { UpdateLayout(); }
    int IndexOf(const ActiveLetterTile& tile) const; // -1 if the tile isn't in this hand
    int GetNumberOfSlots() const { return static_cast<int>(m_activeTiles.size()); }
    // Empties the hand, and returns the tiles that were in it.
    std::vector<Ref<ActiveLetterTile>> RemoveAllTiles();

    int m_baseSlots = 7;
    Ref<PlayerHandGrid> m_handGrid;
    bool m_isLocalPlayerHand = false;
    int m_lastTakenFromSlot = -1;                       // the slot that a tile left last
    std::vector<LetterTileHandPlacement> m_activeTiles; // the slots, left to right
    PUBLISH(PlayerHand, Component, m_baseSlots, m_handGrid, m_isLocalPlayerHand)
};
