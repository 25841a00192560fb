#pragma once

#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "boosters/modifiers/LockCardModifier.h"
#include "boosters/modifiers/TimerTurnModifier.h"
#include "match/board/ActiveBoardBlocker.h"
#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/state/ExecutableBooster.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/DiscardModifier.h"
#include "match/tiles/PlayerHand.h"
#include "match/tiles/TileBag.h"
#include "match/tiles/TurnModifier.h"

#include <algorithm>
#include <array>
#include <sstream>
#include <string>
#include <vector>

// What a device shows after a turn: a text for each kind of thing on which both devices must agree. In these texts, "#"
// marks what is locked, "!" what has been used or played, "*" a start square, and "<" stands before the turn that ends
// an effect.
struct ShownTurn {
    // The last four are effects of boosters: locked tiles and cards, blocked squares, tiles that will burn, and turns
    // that are longer or shorter.
    enum Kind { Letters, Owners, Points, Bonuses, Scores, Hands, Cards, Bag, Locks, Ice, Embers, Clocks, KindCount };
    static constexpr std::array<const char*, KindCount> Names = {"letters", "owners",     "points", "bonuses",
                                                                 "scores",  "hand sizes", "cards",  "bag",
                                                                 "locks",   "ice",        "embers", "clocks"};

    explicit ShownTurn(GameFlow& match)
    {
        const auto add = [this](const ActiveLetterTile& tile, const std::string& position) {
            const Tile& record = *tile.GetTile();
            texts[Letters] << position << record.m_id << static_cast<char>(record.m_letter)
                           << (tile.IsBlocked() ? "#" : "");
            texts[Owners] << position << record.m_id << " of " << record.m_owner << "/" << tile.GetOwner().GetUserId();
            texts[Points] << position << record.m_id << "=" << record.m_score;
            if (tile.IsBlocked())
                texts[Locks] << position << record.m_id << "<" << GetLastTurn<TurnModifier>(tile.GetObject());
            // A burning tile is safe once it was played.
            if (const int turn = GetLastTurn<DiscardModifier>(tile.GetObject()); turn > 0 && !tile.IsLockedOnBoard())
                texts[Embers] << position << record.m_id << "<" << turn;
        };
        for (const Ref<BoardSquare>& square : match.GetGameBoard().GetAllBoardSquares()) {
            const std::string position =
                " " + std::to_string(square->GetX()) + "," + std::to_string(square->GetY()) + ":";
            if (square->IsFilled()) add(*square->GetCurrentTile(), position);
            texts[Bonuses] << position << (square->IsStartTile() ? "*" : "") << square->GetLetterMultiplier()
                           << square->GetWordMultiplier() << (square->IsBonusUsed() ? "!" : "");
            if (!square->IsBlocked()) continue;
            texts[Bonuses] << "b" << static_cast<int>(square->GetCurrentBlocker()->GetBlockerType());
            texts[Ice] << position << "<" << square->GetSimpleBoardSquare().m_blockedUntil;
        }
        for (const int64_t id : {match.GetGameState().player1Id, match.GetGameState().player2Id}) {
            const GamePlayer& player = *match.GetGamePlayerWithId(id);
            texts[Scores] << " " << player.GetScore();
            // The tiles of the hand, with one that the player is dragging, wherever it is.
            std::vector<ActiveLetterTile*> tiles;
            match.GetTileBag().ForEachActiveTile([&](ActiveLetterTile& tile) {
                if (&tile.GetOwner() == &player && !tile.IsOnBoard()) tiles.push_back(&tile);
            });
            std::ranges::sort(tiles, {}, [](const auto* tile) { return tile->GetTile()->m_id; });
            texts[Hands] << " " << tiles.size() << " of " << player.GetPlayerHand().GetCurrentTargetHandSize();
            for (const ActiveLetterTile* tile : tiles)
                add(*tile, " h"); // "h" for hand, in place of a square
            const BoosterCardManager& cards = BoosterCardManager::Of(player);
            for (const auto& record : cards.GetHandOfExecutableBoosters()) {
                const BoosterCard* card = cards.GetBoosterCardWithId(record->m_id);
                texts[Cards] << " " << record->m_id << record->m_boosterName << (card->IsActivated() ? "!" : "")
                             << (card->IsLocked() ? "#" : "");
                if (card->IsLocked()) // "c" for card, in place of a position
                    texts[Locks] << " c" << record->m_id << "<" << GetLastTurn<LockCardModifier>(card->GetObject());
            }
            for (const int32_t playedId : cards.GetBoosterExecutionOrder())
                texts[Cards] << " " << playedId;
            texts[Cards] << ";";
        }
        for (const auto* modifier : match.GetTurnTimer().GetObject().GetComponents<TimerTurnModifier>())
            texts[Clocks] << " turn " << modifier->GetTurn() << " by " << modifier->GetTime();
        texts[Bag] << match.GetTileBag().GetTileBagLastId();
        for (const auto& tile : match.GetTileBag().GetTilesInBag())
            texts[Bag] << " " << tile->m_id << static_cast<char>(tile->m_letter) << tile->m_score;
    }

    std::array<std::ostringstream, KindCount> texts;

private:
    // Returns the turn at whose beginning the last of the object's modifiers ends, or 0 if the object has none.
    template <class Modifier>
    static int GetLastTurn(const SceneObject& object)
    {
        int turn = 0;
        for (const Modifier* modifier : object.GetComponentsInChildren<Modifier>(IncludeInactive))
            turn = std::max(turn, modifier->GetTurn());
        return turn;
    }
};
