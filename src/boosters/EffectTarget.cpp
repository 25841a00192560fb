#include "boosters/EffectTarget.h"

#include "boosters/cards/BoosterCard.h"
#include "match/board/ActiveBoardBlocker.h"
#include "match/board/BoardSquare.h"
#include "match/board/BoardWord.h"
#include "match/state/ExecutableBooster.h"
#include "match/tiles/ActiveLetterTile.h"
#include "words/Tile.h"

#include <optional>

namespace {

// What tells two targets of one kind apart.
struct Identity {
    const void* record = nullptr; // a card's `ExecutableBooster`
    int32_t first = 0;            // a tile's id, a square's x, or 1 for a card of the local player
    int32_t second = 0;           // a square's y
    size_t hash = 0;
    bool operator==(const Identity&) const = default;
};

// Returns nothing for destroyed targets, and for kinds that can't be told apart.
struct IdentityOf {
    std::optional<Identity> operator()(const std::shared_ptr<Tile>& tile) const
    {
        if (!tile) return {};
        return Identity{.first = tile->m_id, .hash = static_cast<size_t>(tile->m_id)};
    }
    std::optional<Identity> operator()(const Ref<ActiveLetterTile>& tile) const
    {
        if (!tile) return {};
        return (*this)(tile->GetTile());
    }
    std::optional<Identity> operator()(const Ref<BoardSquare>& square) const
    {
        if (!square) return {};
        const int x = square->GetX(), y = square->GetY();
        return Identity{.first = x, .second = y, .hash = static_cast<size_t>(x + y)};
    }
    std::optional<Identity> operator()(const Ref<BoosterCard>& card) const
    {
        if (!card) return {};
        const ExecutableBooster* record = card->GetExecutableBooster().get();
        return Identity{.record = record,
                        .first = card->IsLocalPlayer(),
                        .hash = static_cast<size_t>(record->m_id + (card->IsLocalPlayer() ? 1 : 0))};
    }
    template <class T>
    std::optional<Identity> operator()(const T&) const
    {
        return {};
    }
};

} // namespace

bool EffectTarget::operator==(const EffectTarget& other) const
{
    if (m_type != other.m_type) return false;
    if (m_target.index() != other.m_target.index()) return true; // different kinds can't be compared, see the header
    const auto mine = std::visit(IdentityOf(), m_target), others = std::visit(IdentityOf(), other.m_target);
    return !mine || !others || *mine == *others;
}

size_t std::hash<EffectTarget>::operator()(const EffectTarget& target) const
{
    const auto identity = std::visit(IdentityOf(), target.m_target);
    return static_cast<size_t>(target.m_type) ^ (identity ? identity->hash : 0);
}

// A word has no object of its own: returns the square in its middle.
SceneObject* FindSceneObject(const BoosterTargetObject& target)
{
    return std::visit(
        []<class T>(const T& found) -> SceneObject* {
            if constexpr (requires { found->GetObject(); })
                return found ? &found->GetObject() : nullptr;
            else if constexpr (std::is_same_v<T, std::shared_ptr<const BoardWord>>)
                return found && !found->GetPlayedPositions().empty()
                           ? &found->GetPlayedPositions()[found->GetPlayedPositions().size() / 2]->GetObject()
                           : nullptr;
            else
                return nullptr;
        },
        target);
}
