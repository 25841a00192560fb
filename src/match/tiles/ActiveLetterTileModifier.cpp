/*
 * Lays locks, crosses and check marks over a tile and takes them off again. Whatever is laid
 * passes through `Add`, which gives it the next id and appends it to one list. The removing
 * methods all go through `Remove` and differ in their condition and in how a lock opens. A lock
 * also raises a count that blocks the tile, and `Remove` lowers it, so list and count have to
 * change together. The tile is blocked as soon as the lock is added, even while the lock is still
 * hidden.
 */
#include "match/tiles/ActiveLetterTileModifier.h"

#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/DiscardModifier.h"
#include "match/tiles/LockedTileEffect.h"
#include "match/tiles/TurnModifier.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "ui/activators/SceneObjectExtensions.h"

#include <utility>

REGISTER_COMPONENT(ActiveLetterTileModifier)

namespace {

constexpr float LockDelay = 1; // seconds until a removed lock opens on the screen

void OpenLock(LockedTileEffect& lock) { lock.AnimateOut(/*applyTileRotation=*/true, LockDelay); }

} // namespace

void ActiveLetterTileModifier::ActivateLock(int removeOnTurn)
{
    // The lock hangs beside this object, under the same parent, while marks become children of
    // this object.
    SceneObject& lock = Add(m_lockTemplate->GetObject(), *GetObject().GetParent(), Type::Lock);
    const int id = m_totalIds; // `Add` has given it to the lock
    lock.GetComponent<TurnModifier>()->SetupTurnModifier(*this, id, removeOnTurn);
    lock.SetActive(false); // until `ActivateLastModifierAnimation` shows it
    AddBlocker();
}

void ActiveLetterTileModifier::ActivateLastModifierAnimation()
{
    if (!m_activeModifiers.empty() && m_activeModifiers.back().m_modifier)
        m_activeModifiers.back().m_modifier->SetActive(true);
}

void ActiveLetterTileModifier::AddBlocker()
{
    ++m_blockedCount;
    m_isBlocked = true;
}

void ActiveLetterTileModifier::RemoveBlocker()
{
    // With two locks, the first removal takes the count from 2 to 1 and the tile stays blocked;
    // the second reaches 0 and frees it.
    if (--m_blockedCount <= 0) m_isBlocked = false;
}

void ActiveLetterTileModifier::ActivateDiscardIfNotUsed(int removeOnTurn, ActiveLetterTile& tile)
{
    // A later call replaces the earlier turn; otherwise the older modifier could still discard the
    // tile in its own turn.
    for (DiscardModifier* earlier : GetObject().GetComponents<DiscardModifier>())
        SceneObject::Destroy(*earlier);
    tile.GetTile()->m_burnsAt = removeOnTurn;
    if (removeOnTurn != Tile::Never) GetObject().AddComponent<DiscardModifier>().SetupModifier(removeOnTurn, tile);
}

void ActiveLetterTileModifier::ActivateSpriteModifier(Type type)
{
    if (type == Type::Lock) return; // only `ActivateLock` adds locks
    SceneObject& mark = Add(type == Type::Cross ? *m_crossTemplate : *m_checkMarkTemplate, GetObject(), type);
    SceneObjectExtensions::CustomActivate(mark, true);
}

SceneObject& ActiveLetterTileModifier::Add(const SceneObject& original, SceneObject& parent, Type type)
{
    SceneObject& added = SceneObject::Instantiate(original, &parent);
    added.SetLayerOfTree(parent.GetLayer()); // the tile may lie in the layer that stays bright in a darkened match
    // Ids start at 1 and aren't reused, so an id held by an old `TurnModifier` can't match a newer
    // modifier.
    m_activeModifiers.push_back({added, ++m_totalIds, type});
    return added;
}

void ActiveLetterTileModifier::RemoveCrossCheckMarkModifiers()
{
    // No `openLock` is passed, so the condition must leave out locks: calling an empty
    // `std::function` throws.
    Remove([](const Modifier& modifier) { return modifier.m_type != Type::Lock; });
}

bool ActiveLetterTileModifier::RemoveModifierWithId(int id)
{
    const size_t before = m_activeModifiers.size();
    Remove([id](const Modifier& modifier) { return modifier.m_id == id; }, OpenLock);
    // `Remove` rebuilds the list without the matches, so a shorter list means that the id was
    // found.
    return m_activeModifiers.size() < before;
}

void ActiveLetterTileModifier::RemoveAllModifiers()
{
    Remove([](const Modifier&) { return true; },
           [](LockedTileEffect& lock) {
               Audio::Post("UNLOCK_TILE");
               OpenLock(lock);
           });
}

void ActiveLetterTileModifier::DiscardAllModifiers()
{
    constexpr float NoDelay = 0;
    Remove([](const Modifier&) { return true; },
           [](LockedTileEffect& lock) { lock.AnimateOut(/*applyTileRotation=*/false, NoDelay); });
}

void ActiveLetterTileModifier::Remove(const std::function<bool(const Modifier&)>& condition,
                                      const std::function<void(LockedTileEffect&)>& openLock)
{
    // The list is emptied first, and what doesn't match is put back in its old order, so the loop
    // never iterates over the vector it appends to.
    for (const Modifier& modifier : std::exchange(m_activeModifiers, {})) {
        const Ref<SceneObject> object = modifier.m_modifier;
        if (!condition(modifier)) {
            m_activeModifiers.push_back(modifier);
            continue;
        }
        // This comes before the check of the object: a lock whose object is already gone must
        // still be counted down, or the tile would stay blocked.
        if (modifier.m_type == Type::Lock) RemoveBlocker();
        if (!object) continue;
        if (modifier.m_type == Type::Lock)
            openLock(*object->GetComponent<LockedTileEffect>());
        else
            SceneObjectExtensions::CustomActivate(*object, false, /*delay=*/{}, [object] {
                if (object) object->Destroy();
            });
    }
}
