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
    // Shows the lock or mark that was added last.
    void ActivateLastModifierAnimation();
    // Locks are counted: the tile is free once the last of them is removed.
    void AddBlocker();
    void RemoveBlocker();
    // Discards the tile when the turn with that index begins, unless the tile is locked on the board by then. With
    // `Tile::Never` the tile stays, also if it was to be discarded before.
    void ActivateDiscardIfNotUsed(int removeOnTurn, ActiveLetterTile& tile);

    // Shows a cross or a check mark.
    void ActivateSpriteModifier(Type type);
    void RemoveCrossCheckMarkModifiers();

    // Returns whether the tile had a modifier with this id.
    bool RemoveModifierWithId(int id);
    void RemoveAllModifiers();
    // Like `RemoveAllModifiers`, but for a tile that leaves the match: locks open at once, and without a sound.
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
    int m_totalIds = 0; // id of the latest modifier
    PUBLISH(ActiveLetterTileModifier, Component, m_lockTemplate, m_crossTemplate, m_checkMarkTemplate)
};
