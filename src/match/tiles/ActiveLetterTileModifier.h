#pragma once

#include "platform/objects/Component.h"
#include "services/boosters/BoosterEnums.h"

#include <functional>
#include <vector>

class ActiveLetterTile;
class LockedTileEffect;
class TurnModifier;

// What boosters lay over a tile for a while: locks, and the marks of the tiles that the player chooses.
class ActiveLetterTileModifier : public Component {
public:
    using Type = TileMark;

    // Whether a lock keeps the tile from being played.
    bool IsBlocked() const { return m_isBlocked; }

    // Locks the tile until the turn with that index begins. The lock is hidden until its effect shows it.
    void ActivateLock(int removeOnTurn);
    void ActivateLastModifierAnimation();
    // Locks add up: the tile is free once the last of them is lifted.
    void AddBlocker();
    void RemoveBlocker();
    // Discards the tile when the turn with that index begins, unless it is locked on the board by then. `Tile::Never`:
    // it stays.
    void ActivateDiscardIfNotUsed(int removeOnTurn, ActiveLetterTile& tile);

    // Shows a cross or a check mark.
    void ActivateSpriteModifier(Type type);
    void RemoveCrossCheckMarkModifiers();

    // Returns whether there was one.
    bool RemoveModifierWithId(int id);
    void RemoveAllModifiers();
    // For a tile that leaves the match.
    void DiscardAllModifiers();

private:
    struct Modifier {
        Ref<SceneObject> m_modifier;
        int m_id = 0;
        Type m_type = Type::Lock;
    };
    SceneObject& Add(const SceneObject& original, SceneObject& parent, Type type);
    // Removes all modifiers that match. Marks just vanish; locks are passed to `openLock`.
    void Remove(const std::function<bool(const Modifier&)>& condition,
                const std::function<void(LockedTileEffect&)>& openLock = {});

    Ref<TurnModifier> m_lockTemplate;
    Ref<SceneObject> m_crossTemplate;
    Ref<SceneObject> m_checkMarkTemplate;

    std::vector<Modifier> m_activeModifiers; // oldest first
    bool m_isBlocked = false;
    int m_blockedCount = 0;
    int m_totalIds = 0;
    PUBLISH(ActiveLetterTileModifier, Component, m_lockTemplate, m_crossTemplate, m_checkMarkTemplate)
};
