/*
 * Corrects the board, hands, scores, boosters and tile bag that this device shows until they agree
 * with a state from the room. The members go through squares, tiles or players, leave alone what
 * matches, and move, rebuild or discard the rest with the helpers above them. Tiles are looked up
 * in the tile bag by id and then compared by letter and owner, so a tile that merely shares an id
 * is replaced by one built from the state's record. Order matters between the members:
 * `VerifyHandStates` discards unlocked tiles that their owner's hand lacks in the state, so played
 * tiles that are to stay need `LockPlacedTiles` first. The checks of tile locks also need a
 * current turn.
 */
#include "match/board/ActiveBoardBlocker.h"
#include "match/board/BoardEffectLoader.h"
#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/players/BoosterHand.h"
#include "match/players/GamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/ActiveLetterTileModifier.h"
#include "match/tiles/PlayerHand.h"
#include "match/tiles/TileBag.h"
#include "platform/log/Debug.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "words/Letters.h"

#include <algorithm>

namespace {

// The functions called `Verify…` compare something on this device with a state from the room. They correct what
// differs, with a warning in the log. The texts of most warnings are fixed, slips included.

using Tiles = std::vector<std::shared_ptr<Tile>>;

// Compares ids only, so another tile with the same id counts as contained; `IsTile` is the
// stricter test. The search reads through the pointers, so the list must hold no null.
bool Contains(const Tiles& tiles, int32_t id) { return std::ranges::find(tiles, id, &Tile::m_id) != tiles.end(); }

// Whatever isn't a stone becomes an ice block, even type 0, so the caller has to rule out 0 first.
void AddBlocker(BoardSquare& square, int32_t type)
{
    BoardEffectLoader& loader = *BoardEffectLoader::Instance();
    if (type == static_cast<int32_t>(ActiveBoardBlocker::BoardBlockerType::Stone))
        loader.InstantiateStone(square);
    else
        loader.InstantiateIceBlock(square);
    constexpr float NoDelay = 0;
    // The loader must have attached the blocker to the square by now, because it is fetched from
    // there.
    SceneObjectExtensions::CustomActivate(square.GetCurrentBlocker()->GetObject(), true, NoDelay);
}

// Compares the type of blocker, then takes over the turn at which it ends even if the type was
// right. A positive `m_blockedUntil` must come with a blocker, since the blocker is used without a
// check.
void VerifyBlocker(BoardSquare& square, const SimpleBoardSquare& truth)
{
    const int32_t shown = square.GetSimpleBoardSquare().m_blocked;
    if (shown != truth.m_blocked) {
        // The second text is also logged for a blocker of the wrong type, for example 1 here and 2
        // in the state.
        Debug::LogWarning(truth.m_blocked == 0 ? "Is blocked but should not be"
                                               : "Is not blocked but should be blocked");
        // With a wrong type both steps run: the old blocker has to go before the square gets the
        // new one.
        if (shown != 0) BoardEffectLoader::Instance()->RemoveBlocker(square);
        if (truth.m_blocked != 0) AddBlocker(square, truth.m_blocked);
    }
    // The turn is 0 for a stone, and for an ice block whose end isn't known.
    if (truth.m_blockedUntil > 0) square.GetCurrentBlocker()->SetTurn(truth.m_blockedUntil);
}

// A tile goes back to the hand only if it is still pending and the state has its id in either
// hand. Otherwise it is destroyed, and if the state needs it elsewhere, it is built again from its
// record.
void ReturnOrDiscardTile(const GameState& state, ActiveLetterTile& tile)
{
    const int32_t id = tile.GetTile()->m_id;
    if (tile.IsPlayedForNextMove() && (Contains(state.m_player1Hand, id) || Contains(state.m_player2Hand, id))) {
        Debug::LogWarning("Return to player hand");
        // The local player must be able to pick the tile up again once it is back in the hand.
        if (tile.GetOwner().IsLocalPlayer()) tile.SetDraggable(true);
        tile.ReturnOpponentTileToHand(); // also for a tile of the local player
    } else {
        Debug::LogWarning("Discard tile");
        tile.DiscardTile(ActiveLetterTile::AnimationOptions::Destroy);
    }
}

// An owner id that belongs to neither player counts as the opponent's, so there is a player to
// return in that case too.
GamePlayer& OwnerOf(const Tile& record)
{
    const GameFlow& match = *GameFlow::Instance();
    GamePlayer* owner = match.GetGamePlayerWithId(record.m_owner);
    return owner ? *owner : match.GetOpponentPlayer();
}

// Whether the tile has the record's id, letter and owner. Devices may have given the same id to different tiles.
bool IsTile(const ActiveLetterTile& tile, const Tile& record)
{
    return tile.GetTile()->m_id == record.m_id && tile.GetTile()->m_letter == record.m_letter &&
           &tile.GetOwner() == &OwnerOf(record);
}

// The scores may differ because a booster has acted on other tiles here than on the device where it was played.
void CorrectScore(ActiveLetterTile& tile, const Tile& record)
{
    if (tile.GetScore() == record.m_score) return;
    Debug::LogWarning("Tile data was not the correct");
    tile.GetTile()->m_score = record.m_score;
    tile.Refresh();
}

// Gives the tile its own copy of the record, so that later changes to the tile, such as those of
// `CorrectScore`, don't alter the state. Tiles meant for the board start in their owner's hand
// too, and `PlaceOrCreateTile` then moves them.
ActiveLetterTile& CreateTileInHand(const Tile& record)
{
    GamePlayer& owner = OwnerOf(record);
    ActiveLetterTile& tile =
        GameFlow::Instance()->GetTileBag().InstantiateNewTile(owner, std::make_shared<Tile>(record));
    owner.GetPlayerHand().AddToHand(tile);
    return tile;
}

// Expects an empty square. It reuses the tile with the record's id if letter and owner match as
// well, wherever that tile is at the moment.
void PlaceOrCreateTile(BoardSquare& square, const Tile& record)
{
    ActiveLetterTile* tile = GameFlow::Instance()->GetTileBag().GetActiveTileWithId(record.m_id);
    if (tile && IsTile(*tile, record)) {
        Debug::Log("found tile move to position");
    } else {
        Debug::LogWarning("Did not find the tile creating new one");
        // The wrong tile goes first, so that two tiles don't share the id by which the tile bag
        // finds them.
        if (tile) tile->DiscardTile(ActiveLetterTile::AnimationOptions::Destroy);
        tile = &CreateTileInHand(record);
    }
    // Used for the tiles of both players, despite the name.
    tile->MoveOpponentTileToSquare(&square);
}

// This lock is a booster's: it keeps a tile from being played until a certain turn.
void VerifyLock(ActiveLetterTile& tile, const Tile& record)
{
    // The turn is used without a check for null, so this must not run before the first turn.
    const int32_t turn = GameFlow::Instance()->GetCurrentTurn()->m_index;
    // A lock counts only while its turn is still to come: in turn 6, a record with 6 gives 0 (no
    // lock), and one with 8 gives 8. If the tile shows a lock until 10 in that second case, it is
    // unlocked and then locked until 8.
    const int32_t blockedUntil = record.m_blockedUntil > turn ? record.m_blockedUntil : 0;
    const int32_t shownUntil = tile.IsBlocked() ? tile.GetTile()->m_blockedUntil : 0;
    if (shownUntil == blockedUntil) return;
    Debug::LogWarning("Tile " + std::to_string(record.m_id) + " should be locked until turn " +
                      std::to_string(blockedUntil) + " (0: not at all)");
    tile.BlockUntil(0); // removes the wrong lock, which might last longer than the right one
    if (blockedUntil == 0) return;
    tile.BlockUntil(blockedUntil);
    tile.GetTileModifier()->ActivateLastModifierAnimation();
}

// A burning tile is discarded when a certain turn begins, unless it has been played by then.
void VerifyBurning(ActiveLetterTile& tile, const Tile& record)
{
    // 0 is unknown, since devices with an earlier version of the game don't send the turn. `Tile::Never` is below 0.
    if (record.m_burnsAt == 0) return;
    const bool burnsInRoom = record.m_burnsAt > 0, burnsHere = tile.GetTile()->m_burnsAt > 0;
    // A tile that burns only here needs the call as well: it passes on the record's negative
    // value, as this device would otherwise still discard the tile. If it burns on neither side,
    // nothing is done.
    if (burnsInRoom || burnsHere) tile.GetTileModifier()->ActivateDiscardIfNotUsed(record.m_burnsAt, tile);
}

// Only adds and corrects; `VerifyHandStates` has removed surplus tiles before. Afterwards there is
// an active tile for the id of each record, which the caller relies on.
void VerifyHand(const Tiles& serverHand, GamePlayer& player)
{
    for (const auto& record : serverHand) {
        ActiveLetterTile* tile = GameFlow::Instance()->GetTileBag().GetActiveTileWithId(record->m_id);
        if (tile && !IsTile(*tile, *record)) {
            Debug::LogWarning("Another tile has the id " + std::to_string(record->m_id));
            tile->DiscardTile(ActiveLetterTile::AnimationOptions::Destroy);
            tile = nullptr;
        }
        // Comes before the check of the hand, so that tiles already in the right place get their
        // score too. A newly created tile copies it from the record.
        if (tile) CorrectScore(*tile, *record);
        if (tile && player.GetPlayerHand().FindTileInHand(*tile)) continue;
        if (!tile) {
            Debug::LogWarning("Tile was not in hand and could not be found as active");
            CreateTileInHand(*record);
        } else if (tile->IsOnBoard()) {
            Debug::LogWarning("Tile was on the board return it to hand");
            tile->ReturnOpponentTileToHand();
        } else if (tile->IsDragged()) {
            // While it is dragged, a tile may be in no hand and on no square without anything
            // being wrong.
            Debug::LogWarning("Tile is being dragged do nothing");
        } else {
            Debug::LogWarning("Tile " + std::to_string(record->m_id) + " was in no hand: put it back");
            player.GetPlayerHand().AddToHand(*tile);
        }
    }
}

} // namespace

// Handles a square in a fixed order: remove a wrong tile, correct the blocker, place the missing
// tile, then correct score and lock. Suppose tile 17 lies on A but belongs on B. If B comes first,
// the tile is moved there. If A comes first, it is discarded, since neither hand has its id, and B
// is filled by `PlaceOrCreateTile`.
void GameFlow::VerifyPlacedTiles(const GameState& state)
{
    for (const Ref<BoardSquare>& square : m_gameBoard->GetAllBoardSquares()) {
        const SimpleBoardSquare& truth = state.m_boardLayout(square->GetX(), square->GetY());
        if (ActiveLetterTile* tile = square->GetCurrentTile(); tile && !truth.m_filled) {
            Debug::LogWarning("There is a tile there but there should not be " + std::to_string(tile->GetTile()->m_id));
            ReturnOrDiscardTile(state, *tile);
        } else if (tile && !IsTile(*tile, *truth.m_filledWith)) {
            Debug::LogWarning("There is a tile there but the wrong one");
            ReturnOrDiscardTile(state, *tile);
        }
        // Asks the square again, because the tile may just have been removed. The blocker is
        // corrected before a tile is laid, so a wrong one is gone by then.
        if (!square->IsFilled()) VerifyBlocker(*square, truth);
        if (!truth.m_filled) continue;
        if (!square->IsFilled()) {
            Debug::LogWarning("There is no tile but there should be one ");
            PlaceOrCreateTile(*square, *truth.m_filledWith);
        }
        // By now the square holds the right tile, either found there or just placed.
        CorrectScore(*square->GetCurrentTile(), *truth.m_filledWith);
        // Devices with an earlier version of the game don't send the locks.
        if (state.HasLockInfo()) VerifyLock(*square->GetCurrentTile(), *truth.m_filledWith);
    }
}

void GameFlow::LockPlacedTiles(const GameState& state, MovesToLock moves)
{
    for (const Ref<BoardSquare>& square : m_gameBoard->GetAllBoardSquares()) {
        ActiveLetterTile* tile = square->GetCurrentTile();
        // Tiles that were locked earlier are skipped, so only squares with pending tiles have
        // their bonus used up here.
        if (!tile || !tile->IsPlayedForNextMove()) continue;
        const bool isOfLastMove = !state.m_boardLayout(square->GetX(), square->GetY()).m_locked;
        if (isOfLastMove && moves == MovesToLock::AllButLast) continue;
        tile->LockToBoard();
        tile->ShowFace();          // the opponent's tile is still face down, as its word isn't revealed here
        square->LockBoardSquare(); // uses up its bonus
    }
}

void GameFlow::VerifyBoardState(const GameState& state)
{
    for (const Ref<BoardSquare>& square : m_gameBoard->GetAllBoardSquares()) {
        const SimpleBoardSquare& truth = state.m_boardLayout(square->GetX(), square->GetY());
        // Once the state says that the bonus is used, its multipliers no longer matter and aren't
        // compared.
        const bool isRight = square->IsStartTile() == truth.m_startSquare &&
                             square->IsBonusUsed() == truth.m_bonusUsed &&
                             (truth.m_bonusUsed || (square->GetLetterMultiplier() == truth.m_letterMultiplier &&
                                                    square->GetWordMultiplier() == truth.m_wordMultiplier));
        if (isRight) continue;
        Debug::LogWarning("bonuses are not correct");
        square->ChangeBonuses(truth.m_startSquare, truth.m_letterMultiplier, truth.m_wordMultiplier);
        if (truth.m_bonusUsed)
            square->LockBoardSquare(); // uses up the bonus
        else
            square->ResetBonusUsed();
        // Comes last, when both the multipliers and the used mark are final.
        square->SetupBonusSquareSprites();
    }
}

void GameFlow::VerifyHandStates(const GameState& state)
{
    const std::pair<const Tiles&, GamePlayer&> hands[] = {
        {state.m_player1Hand, *GetGamePlayerWithId(state.player1Id)},
        {state.m_player2Hand, *GetGamePlayerWithId(state.player2Id)},
    };
    // First both players lose the tiles that aren't theirs, since these may belong to the other player.
    m_tileBag->ForEachActiveTile([&](ActiveLetterTile& tile) {
        // A tile that isn't player 1's is checked against the hand of player 2.
        const bool isOfPlayer1 = &tile.GetOwner() == &hands[0].second;
        const Tiles& serverHand = hands[isOfPlayer1 ? 0 : 1].first;
        // Tiles locked on the board are left to `VerifyPlacedTiles`. A pending one is discarded
        // here unless its owner's hand has it in the state.
        if (tile.IsLockedOnBoard() || Contains(serverHand, tile.GetTile()->m_id)) return;
        Debug::LogWarning("Hand included a tile that server says should not be there! " +
                          Letters::ToText(tile.GetTile()->m_letter));
        tile.DiscardTile(ActiveLetterTile::AnimationOptions::DiscardEffect);
    });
    // The target size is set before `VerifyHand` adds tiles. A size of 0 leaves the present target
    // as it is.
    for (const auto& [userId, size] :
         {std::pair(state.player1Id, state.m_player1HandSize), {state.player2Id, state.m_player2HandSize}})
        if (size > 0) GetGamePlayerWithId(userId)->GetPlayerHand().SetCurrentTargetHandSize(size);
    for (const auto& [serverHand, player] : hands) {
        VerifyHand(serverHand, player);
        // Without this information a missing lock can't be told from no lock, so the locks shown
        // here stay.
        if (!state.HasLockInfo()) continue;
        for (const auto& record : serverHand) {
            // Needs no check for null, as `VerifyHand` has just found or created this tile.
            ActiveLetterTile& tile = *m_tileBag->GetActiveTileWithId(record->m_id);
            VerifyLock(tile, *record);
            VerifyBurning(tile, *record);
        }
    }
}

// Sets the total from the state instead of adding the difference, so repeating it changes nothing.
void GameFlow::VerifyScore(const GameState& state)
{
    for (const auto& [userId, score] :
         {std::pair(state.player1Id, state.m_player1Score), {state.player2Id, state.m_player2Score}}) {
        GamePlayer& player = *GetGamePlayerWithId(userId);
        if (player.GetScore() == score) continue;
        Debug::LogWarning("Score did not match");
        player.SetScoreUpdateLabel(score);
    }
}

void GameFlow::VerifyBoosterState(const GameState& state)
{
    for (const int64_t userId : {state.player1Id, state.player2Id})
        VerifyBoosterState(state, *GetGamePlayerWithId(userId));
}

// The boosters and their order of execution must come from the same side of the state, so one test
// selects both.
void GameFlow::VerifyBoosterState(const GameState& state, const GamePlayer& player)
{
    const bool isPlayer1 = state.IsPlayer1(player.GetUserId());
    player.GetBoosterHand()->VerifyBoosterState(isPlayer1 ? state.m_player1Boosters : state.m_player2Boosters,
                                                isPlayer1 ? state.m_boosterExecutionOrder1
                                                          : state.m_boosterExecutionOrder2);
}

void GameFlow::VerifyCards(const GameState& state)
{
    if (!state.HasLockInfo()) return;
    GetGamePlayerWithId(state.player1Id)->GetBoosterHand()->VerifyCards(state.m_player1Boosters);
    GetGamePlayerWithId(state.player2Id)->GetBoosterHand()->VerifyCards(state.m_player2Boosters);
}

// Compares the bag's last id, not the number of tiles left in it.
void GameFlow::VerifyTileBagCount(const GameState& state)
{
    if (m_tileBag->GetTileBagLastId() == state.m_lastTileBagId) return;
    Debug::LogWarning("TileBag id did not match");
    m_tileBag->SetTileBagLastId(state.m_lastTileBagId);
}

// Passes the state's tiles on without comparing them or logging a warning here.
void GameFlow::VerifyTileBag(const GameState& state) { m_tileBag->SyncTileBagFromServer(state.m_tileBagFromServer); }
