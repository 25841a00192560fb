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

    // Adds the tile to the first free slot, or to the given one. To add several tiles, pass false for `updateLayout`
    // and call `UpdateLayout` after the last.
    void AddToHand(ActiveLetterTile& tile, bool initialDrawAnimation, bool updateLayout);
    void AddToHand(ActiveLetterTile& tile, int slotIndex, bool initialDrawAnimation, bool updateLayout);
    void RemoveFromHand(ActiveLetterTile& tile);
    // Moves the tiles aside so that the slot becomes free.
    void PushFreeSlot(int index);
    void Shuffle(bool raiseTile);

    // These repeat what the other player did with this hand. Tiles that a new order doesn't name leave the hand.
    void SwapTileInHand(const Tile& tile, int toIndex);
    void ShuffleTilesToPlace(const std::vector<std::shared_ptr<Tile>>& order);

    int GetNumberOfTilesInHand() const { return static_cast<int>(GetAllActiveLetterTiles().size()); }
    // The size to which the hand is filled up, and the least number of slots.
    int GetCurrentTargetHandSize() const { return m_baseSlots; }
    void SetCurrentTargetHandSize(int size) { m_baseSlots = size; }

    // Left to right.
    std::vector<std::shared_ptr<Tile>> GetAllTiles() const;
    // Those that no booster has locked.
    std::vector<std::shared_ptr<Tile>> GetAllUnlockedTiles() const;
    std::vector<Ref<ActiveLetterTile>> GetAllActiveLetterTiles() const;

    // The number of slots when all are taken.
    int FindNextFreeSlot() const;
    // -1 when all are taken. Of two slots that are equally near it returns the one on the right.
    int FindClosestFreeIndex(int fromIndex) const;
    const LetterTileHandPlacement* FindTileInHand(const ActiveLetterTile& tile) const;
    const LetterTileHandPlacement* FindTileInHand(int32_t tileId) const;
    const LetterTileHandPlacement* FindTileInHand(const Tile& tile) const { return FindTileInHand(tile.m_id); }
    ActiveLetterTile* FindActiveLetterTileInHand(int32_t tileId) const;
    const LetterTileHandPlacement* GetTilePlacement(int index) const;
    ActiveLetterTile* GetAtIndex(int index) const;
    // Places beyond the last slot are free, too.
    bool IsSlotFree(int index) const { return index >= 0 && !GetAtIndex(index); }
    int GetLastTakenFromSlot() const { return m_lastTakenFromSlot; }
    bool IsLocalHand() const { return m_isLocalPlayerHand; }

    void UpdateLayout();

private:
    void OnWake() override { UpdateLayout(); }
    int IndexOf(const ActiveLetterTile& tile) const; // -1 when it isn't here
    int GetNumberOfSlots() const { return static_cast<int>(m_activeTiles.size()); }
    std::vector<Ref<ActiveLetterTile>> TakeAllTiles();

    int m_baseSlots = 7;
    Ref<PlayerHandGrid> m_handGrid;
    bool m_isLocalPlayerHand = false;
    int m_lastTakenFromSlot = -1;
    std::vector<LetterTileHandPlacement> m_activeTiles; // the slots, left to right
    PUBLISH(PlayerHand, Component, m_baseSlots, m_handGrid, m_isLocalPlayerHand)
};
