/*
 * Keeps a list of the locks, crosses and check marks laid over a tile, and a separate count of
 * what blocks it. The entries draw their ids from one shared counter, so RemoveModifierWithId can
 * pick out a single one. The removals share one filter, which takes entries off the list at once
 * and destroys their objects when the hiding is done. Taking a lock off the list doesn't lower the
 * count; RemoveBlocker does that.
 */
#include "matchscreen/tiles/ActiveLetterTileModifier.h"

#include "boosters/modifiers/DiscardModifier.h"
#include "boosters/modifiers/TurnModifier.h"
#include "platform/objects/SceneObject.h"
#include "ui/activators/SceneObjectExtensions.h"

#include <utility>

void ActiveLetterTileModifier::ActivateLock(int removeOnTurn)
{
    TurnModifier& lock = SceneObject::Instantiate(*m_lockTemplate, &GetObject());
    lock.SetupTurnModifier(*this, ++m_totalIds, removeOnTurn);
    // The lock starts hidden. ActivateLastModifierAnimation shows it, but looks only at the newest
    // entry, so it must be called before another mark is added.
    lock.GetObject().SetActive(false);
    m_activeModifiers.push_back({lock.GetObject(), m_totalIds, Type::Lock});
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
    if (--m_blockedCount <= 0) m_isBlocked = false;
}

void ActiveLetterTileModifier::ActivateDiscardIfNotUsed(int removeOnTurn, ActiveLetterTile& tile)
{
    GetObject().AddComponent<DiscardModifier>().SetupModifier(removeOnTurn, tile);
}

void ActiveLetterTileModifier::ActivateSpriteModifier(Type type)
{
    // A lock also needs a turn to end on and a place in the blocker count, which ActivateLock
    // gives it.
    if (type == Type::Lock) return;
    SceneObject& mark =
        SceneObject::Instantiate(type == Type::Cross ? *m_crossTemplate : *m_checkMarkTemplate, &GetObject());
    m_activeModifiers.push_back({mark, ++m_totalIds, type});
    SceneObjectExtensions::CustomActivate(mark, true);
}

void ActiveLetterTileModifier::RemoveCrossCheckMarkModifiers()
{
    Remove([](const Modifier& modifier) { return modifier.m_type != Type::Lock; });
}

void ActiveLetterTileModifier::RemoveModifierWithId(int id)
{
    Remove([id](const Modifier& modifier) { return modifier.m_id == id; });
}

void ActiveLetterTileModifier::DiscardAllModifiers()
{
    Remove([](const Modifier&) { return true; });
}

void ActiveLetterTileModifier::Remove(const std::function<bool(const Modifier&)>& condition)
{
    // Empties the list first and puts back what is kept, in the same order, so the loop never
    // walks over the vector it is adding to.
    for (const Modifier& modifier : std::exchange(m_activeModifiers, {})) {
        if (!condition(modifier))
            m_activeModifiers.push_back(modifier);
        else if (const Ref<SceneObject> object = modifier.m_modifier)
            SceneObjectExtensions::CustomActivate(*object, false, {}, [object] {
                // Tested again, because the object may have been destroyed elsewhere while it was
                // being hidden.
                if (object) object->Destroy();
            });
    }
}
