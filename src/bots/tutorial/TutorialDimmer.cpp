/*
 * Darkens the match except for the objects that the tutorial talks about, and moves a finger to
 * demonstrate drags. The public methods collect objects in `objectsCurrentlyDimmed`, and
 * `DarkenOthers` passes the whole list to the shared `Dimmer`, so earlier highlights stay bright.
 * A positive duration starts `UnDim`, which clears the list and brightens the match again.
 * Boosters use the same `Dimmer`, so highlights give way while one runs. The finger is shared too:
 * each demonstration loops in its own sequence and pauses while the player touches the screen.
 */
#include "bots/tutorial/TutorialDimmer.h"

#include "boosters/BoosterExecutor.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/board/GhostTile.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/players/SubmitButton.h"
#include "match/popups/Dimmer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "match/tiles/TileBag.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Sprite.h"
#include "platform/motion/Tweens.h"
#include "platform/touch/Touch.h"
#include "services/boosters/Booster.h"
#include "services/boosters/BoosterEnums.h"
#include "services/bots/AIScript.h"
#include "words/Letters.h"

#include <algorithm>

REGISTER_COMPONENT(TutorialDimmer)

namespace {

constexpr float DimmerAnimInDuration = 0.6f;
constexpr float UntilUnDim = 0; // as a duration: the highlights stay until `UnDim` is called
constexpr float PauseBetweenDrags = 0.8f;
constexpr float DragTime = 1.2f;
constexpr Vector2 GrabOffset(0, 60); // from the middle of a card to the finger that drags it

// While a booster runs, the tutorial must not disturb the player, who may be choosing its targets.
bool IsBoosterExecuting() { return GameFlow::Instance()->GetBoosterExecutor()->IsBoosterExecuting(); }

} // namespace

// The names of the design say "dim" for a highlight: the object stays bright, and all else is darkened.

void TutorialDimmer::DimGhostLetters(float duration)
{
    const GameFlow& match = *GameFlow::Instance();
    for (const Ref<GhostTile>& ghost : match.GetGameBoard().GetGhostTiles())
        AddHighlight(ghost->GetObject());
    AddOpponentProfile();
    match.GetTileBag().ForEachActiveTile([this](ActiveLetterTile& tile) { // also one that is being dragged
        if (tile.GetOwner().IsLocalPlayer() && !tile.IsLockedOnBoard()) AddHighlight(tile.GetObject());
    });
    // The finger moves above the darkened match, so it has to be highlighted as well.
    AddHighlight(m_finger->GetObject());
    DarkenOthers(duration);
    // A second call would otherwise leave two hints running, both moving the same finger.
    m_takeBackHint.Stop();
    m_takeBackHint = StartSequence(ShowHowToTakeTileBack());
}

// Finds a tile that the player has laid in the wrong place. Returns null while the player still has a tile for the next
// free ghost tile.
ActiveLetterTile* TutorialDimmer::FindMisplacedTile()
{
    const GameBoard& board = GameFlow::Instance()->GetGameBoard();
    const GhostTile* nextFree = board.GetFirstActiveGhostTile();
    // Say the ghosts spell CAT and the player lays T on the square of C. While A is in the hand,
    // it fits the next free ghost, and this returns null. Once A is laid, the next ghost needs the
    // T, which isn't in the hand, so the search below finds it. When no ghost is free, the search
    // runs as well.
    if (board.GetGhostTiles().empty() || (nextFree && nextFree->GetMatchingTileInHand())) return nullptr;
    for (const Ref<ActiveLetterTile>& tile : board.FindPlayedTiles()) {
        const GhostTile* ghost = tile->GetBoardSquare()->GetGhostTile();
        // A tile on a square without a ghost counts as misplaced, whatever its letter.
        if (!ghost || ghost->GetLetter() != Letters::ToText(tile->GetTile()->m_letter)) return tile.Get();
    }
    return nullptr;
}

Sequence TutorialDimmer::ShowHowToTakeTileBack()
{
    const GameFlow& match = *GameFlow::Instance();
    const Transform& hand = match.GetLocalPlayer().GetPlayerHand().GetTransform();
    while (!match.GetGameBoard().GetGhostTiles().empty()) {
        // The pause comes first so that `continue` also passes through it. Otherwise the loop
        // would spin without ever giving control back.
        co_await Seconds(PauseBetweenDrags);
        const Ref<ActiveLetterTile> misplaced = FindMisplacedTile();
        if (!misplaced || Touch::IsHeld()) continue;
        RunningSequence drag = StartSequence(AnimateDrag(misplaced->GetTransform().GetPosition(), hand.GetPosition()));
        // The last condition ends the drag when the player has taken the tile back, or when
        // another tile has become the one to show.
        co_await Until([&] { return !drag.IsRunning() || Touch::IsHeld() || FindMisplacedTile() != misplaced; });
        StopDrag(drag);
    }
}

void TutorialDimmer::DimSubmitButton()
{
    AddOpponentProfile();
    for (const Ref<SceneObject>& part : GameFlow::Instance()->GetSubmitButton()->GetDimmableParts())
        AddHighlight(*part);
    DarkenOthers(UntilUnDim);
}

void TutorialDimmer::DimPlayerBooster(std::string_view boosterName, float duration)
{
    const auto& cards = BoosterCardManager::Of(GameFlow::Instance()->GetLocalPlayer()).GetAllBoosterCards();
    const auto card = std::ranges::find_if(
        cards, [&](const auto& candidate) { return candidate->GetBooster()->boosterInternalName == boosterName; });
    // For a card that the player doesn't have, nothing is highlighted or darkened.
    if (card == cards.end()) return;
    AddHighlight((*card)->GetObject());
    AddHighlight(m_finger->GetObject());
    AddOpponentProfile();
    DarkenOthers(duration);
    StartSequence(ShowHowToPlayCard(*card));
}

// Repeats the drag from the card to the board. `isOver` ends the demonstration for good, while
// `isBusy` only suspends it, for example while tiles of the current move lie on the board. The
// card may disappear during a pause, so `isOver` tests the reference before using it.
Sequence TutorialDimmer::ShowHowToPlayCard(Ref<BoosterCard> card)
{
    const GameFlow& match = *GameFlow::Instance();
    const auto isOver = [&] { return !card || card->IsActivated() || match.GetLocalPlayer().IsTurnFinished(); };
    const auto isBusy = [&] {
        return IsBoosterExecuting() || Touch::IsHeld() || !match.GetGameBoard().FindPlayedTiles().empty();
    };
    while (!isOver()) {
        co_await Seconds(PauseBetweenDrags);
        if (isOver() || isBusy()) continue;
        // For a card at (100, 40), the finger starts at (100, 100).
        RunningSequence drag = StartSequence(AnimateDrag(Vector2(card->GetTransform().GetPosition()) + GrabOffset,
                                                         match.GetGameBoard().GetTransform().GetPosition()));
        co_await Until([&] { return !drag.IsRunning() || isOver() || isBusy(); });
        StopDrag(drag);
    }
}

void TutorialDimmer::StopDrag(RunningSequence& drag)
{
    drag.Stop();
    // Must come before the fade below, which it would otherwise stop too.
    KillTweens(*m_finger);
    AlphaTo(*m_finger, 0, 0.1f);
}

// One drag takes 0.2 + 1.2 + 0.2 = 1.6 seconds. With the pause that the callers put before it, the
// finger sets out about every 2.4 seconds.
Sequence TutorialDimmer::AnimateDrag(Vector2 from, Vector2 to)
{
    Transform& finger = m_finger->GetTransform();
    // The drag is flat: the finger keeps its own depth, whatever the depth of the card, tile or
    // board.
    const float depth = finger.GetPosition().z;
    // A move left over from a drag that was cut short would pull the finger away from its new
    // start.
    KillTweens(finger);
    finger.SetPosition(Vector3(from, depth));
    co_await AlphaTo(*m_finger, 1, 0.2f);
    co_await MoveTo(finger, Vector3(to, depth), DragTime, Ease::InOutCubic);
    co_await AlphaTo(*m_finger, 0, 0.2f);
}

void TutorialDimmer::DimTimer(float durationUntilUndim)
{
    AddHighlight(*m_timer);
    AddOpponentProfile();
    DarkenOthers(durationUntilUndim);
}

void TutorialDimmer::DimEmote()
{
    AddOpponentProfile(); // with the speech bubble
    DarkenOthers(UntilUnDim);
}

void TutorialDimmer::DimBonusSquares()
{
    AddOpponentProfile();
    for (const Ref<BoardSquare>& square : GameFlow::Instance()->GetGameBoard().FindAllBonusSquares())
        AddHighlight(square->GetObject());
    DarkenOthers(UntilUnDim);
}

void TutorialDimmer::AddOpponentProfile()
{
    // Several highlights in a row each call this, so objects already in the list are skipped.
    // Either reference may be null.
    for (const Ref<SceneObject>& object : {m_opponentProfile, m_opponentEmote})
        if (object && std::ranges::find(objectsCurrentlyDimmed, object) == objectsCurrentlyDimmed.end())
            AddHighlight(*object);
}

void TutorialDimmer::AddHighlight(SceneObject& object) { objectsCurrentlyDimmed.emplace_back(object); }

void TutorialDimmer::DarkenOthers(float duration)
{
    // This also drops what the caller has just added, and no timer is started.
    if (IsBoosterExecuting()) return EndHighlights(); // the booster highlights its own targets
    // The list lives on between calls, and objects in it may have been destroyed since.
    std::erase_if(objectsCurrentlyDimmed, [](const Ref<SceneObject>& object) { return !object; });
    constexpr const char* NoMessage = "";
    constexpr const char* NoDoneButton = "";
    Dimmer::Instance()->Dim(*Camera::Main(), DimmerAnimInDuration, objectsCurrentlyDimmed, NoMessage,
                            BoosterTargetMask::None, NoDoneButton, /*onDoneButtonPressed=*/{});
    // Later calls don't stop this timer. After `DimTimer(5)`, a call of `DimBonusSquares` two
    // seconds later adds its squares, but all highlights end three seconds after that.
    if (duration > 0) StartSequence(UnDim(duration));
}

void TutorialDimmer::UnDimBonusSquares(const LocalicedTilePlacement* exceptions)
{
    Objects ended;
    for (const Ref<BoardSquare>& square : GameFlow::Instance()->GetGameBoard().FindAllBonusSquares()) {
        const auto isOnSquare = [&](const TilePlacement& placement) {
            return placement.m_x == square->GetX() && placement.m_y == square->GetY();
        };
        // With a letter at (7, 7) in `exceptions`, a bonus square there stays bright and stays in
        // the list. Null spares no square.
        if (exceptions && std::ranges::any_of(exceptions->m_tilePlacements, isOnSquare)) continue;
        ended.emplace_back(square->GetObject());
        // Without this, the next `DarkenOthers` would highlight the square again.
        std::erase(objectsCurrentlyDimmed, &square->GetObject());
    }
    Dimmer::Instance()->OnlyUnDimObjects(ended); // despite its name, darkens these objects like the rest
}

// Waits, then brightens the whole match. If boosters still have to act by then, only the
// highlights end at first, and the match stays dark until they have acted, because the player may
// be choosing targets.
Sequence TutorialDimmer::UnDim(float duration)
{
    const BoosterQueue& boosters = *GameFlow::Instance()->GetBoosterExecutor();
    co_await Seconds(duration);
    if (!boosters.HaveBoostersActed()) {
        EndHighlights(); // only the targets that the player can choose stay highlighted
        co_await Until([&] { return boosters.HaveBoostersActed(); });
    }
    Dimmer::Instance()->UnDim(objectsCurrentlyDimmed);
    objectsCurrentlyDimmed.clear();
}

// Makes the highlighted objects as dark as the rest, despite the name `OnlyUnDimObjects`.
void TutorialDimmer::EndHighlights()
{
    // The list must be handed over before it is cleared, or its objects would stay bright.
    Dimmer::Instance()->OnlyUnDimObjects(objectsCurrentlyDimmed);
    objectsCurrentlyDimmed.clear();
}
