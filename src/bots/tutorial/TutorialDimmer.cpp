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
constexpr float PauseBetweenDrags = 0.8f;
constexpr float DragTime = 1.2f;
constexpr Vector2 OnCard(0, 60); // where a finger would take it

// The player may be choosing its targets, also on a darkened match, and must not be disturbed.
bool IsBoosterExecuting() { return GameFlow::Instance()->GetBoosterExecutor()->IsBoosterExecuting(); }

} // namespace

void TutorialDimmer::DimGhostLetters(float duration)
{
    const GameFlow& match = *GameFlow::Instance();
    for (const Ref<GhostTile>& ghost : match.GetGameBoard().GetGhostTiles())
        Light(ghost->GetObject());
    AddOpponentProfile();
    match.GetTileBag().ForEachActiveTile([this](ActiveLetterTile& tile) { // also one that is under the finger
        if (tile.GetOwner().IsLocalPlayer() && !tile.IsLockedOnBoard()) Light(tile.GetObject());
    });
    Light(m_finger->GetObject());
    Darken(duration);
    m_wayBack.Stop();
    m_wayBack = StartSequence(ShowWayBack());
}

// Finds a tile that was laid in the wrong place while the ghosts give no hints: none of them is free, or the letter for
// the next one lies on another.
ActiveLetterTile* TutorialDimmer::FindStrayLetter()
{
    const GameBoard& board = GameFlow::Instance()->GetGameBoard();
    const GhostTile* next = board.GetFirstActiveGhostTile();
    if (board.GetGhostTiles().empty() || (next && next->GetMatchingTileInHand())) return nullptr;
    for (const Ref<ActiveLetterTile>& tile : board.FindPlayedTiles()) {
        const GhostTile* ghost = tile->GetBoardSquare()->GetGhostTile();
        if (!ghost || ghost->GetLetter() != Letters::ToText(tile->GetTile()->m_letter)) return tile.Get();
    }
    return nullptr;
}

Sequence TutorialDimmer::ShowWayBack()
{
    const GameFlow& match = *GameFlow::Instance();
    const Transform& hand = match.GetLocalPlayer().GetPlayerHand().GetTransform();
    while (!match.GetGameBoard().GetGhostTiles().empty()) {
        co_await Seconds(PauseBetweenDrags);
        const Ref<ActiveLetterTile> stray = FindStrayLetter();
        if (!stray || Touch::IsHeld()) continue;
        RunningSequence drag = StartSequence(Drag(stray->GetTransform().GetPosition(), hand.GetPosition()));
        co_await Until([&] { return !drag.IsRunning() || Touch::IsHeld() || FindStrayLetter() != stray; });
        EndDrag(drag);
    }
}

void TutorialDimmer::DimSubmitButton()
{
    AddOpponentProfile();
    for (const Ref<SceneObject>& part : GameFlow::Instance()->GetSubmitButton()->GetDimmableParts())
        Light(*part);
    Darken(0);
}

void TutorialDimmer::DimPlayerBooster(std::string_view boosterName, float duration)
{
    const auto& cards = BoosterCardManager::Of(GameFlow::Instance()->GetLocalPlayer()).GetAllBoosterCards();
    const auto card = std::ranges::find_if(
        cards, [&](const auto& candidate) { return candidate->GetBooster()->boosterInternalName == boosterName; });
    if (card == cards.end()) return;
    Light((*card)->GetObject());
    Light(m_finger->GetObject());
    AddOpponentProfile();
    Darken(duration);
    StartSequence(ShowDrag(*card));
}

Sequence TutorialDimmer::ShowDrag(Ref<BoosterCard> card)
{
    const GameFlow& match = *GameFlow::Instance();
    const auto isOver = [&] { return !card || card->IsActivated() || match.GetLocalPlayer().IsTurnFinished(); };
    const auto isBusy = [&] {
        return IsBoosterExecuting() || Touch::IsHeld() || !match.GetGameBoard().FindPlayedTiles().empty();
    };
    while (!isOver()) {
        co_await Seconds(PauseBetweenDrags);
        if (isOver() || isBusy()) continue;
        RunningSequence drag = StartSequence(Drag(Vector2(card->GetTransform().GetPosition()) + OnCard,
                                                  match.GetGameBoard().GetTransform().GetPosition()));
        co_await Until([&] { return !drag.IsRunning() || isOver() || isBusy(); });
        EndDrag(drag);
    }
}

void TutorialDimmer::EndDrag(RunningSequence& drag)
{
    drag.Stop();
    KillTweens(*m_finger);
    AlphaTo(*m_finger, 0, 0.1f);
}

Sequence TutorialDimmer::Drag(Vector2 from, Vector2 to)
{
    Transform& finger = m_finger->GetTransform();
    const float depth = finger.GetPosition().z;
    KillTweens(finger);
    finger.SetPosition(Vector3(from, depth));
    co_await AlphaTo(*m_finger, 1, 0.2f);
    co_await MoveTo(finger, Vector3(to, depth), DragTime, Ease::InOutCubic);
    co_await AlphaTo(*m_finger, 0, 0.2f);
}

void TutorialDimmer::DimTimer(float durationUntilUndim)
{
    Light(*m_timer);
    AddOpponentProfile();
    Darken(durationUntilUndim);
}

void TutorialDimmer::DimEmote()
{
    AddOpponentProfile();
    Darken(0);
}

void TutorialDimmer::DimBonusSquares()
{
    AddOpponentProfile();
    for (const Ref<BoardSquare>& square : GameFlow::Instance()->GetGameBoard().FindAllBonusSquares())
        Light(square->GetObject());
    Darken(0);
}

void TutorialDimmer::AddOpponentProfile()
{
    for (const Ref<SceneObject>& object : {m_opponentProfile, m_opponentEmote})
        if (object && std::ranges::find(objectsCurrentlyDimmed, object) == objectsCurrentlyDimmed.end()) Light(*object);
}

void TutorialDimmer::Light(SceneObject& object) { objectsCurrentlyDimmed.emplace_back(object); }

void TutorialDimmer::Darken(float duration)
{
    if (IsBoosterExecuting()) return Release();
    std::erase_if(objectsCurrentlyDimmed, [](const Ref<SceneObject>& object) { return !object; });
    Dimmer::Instance()->Dim(*Camera::Main(), DimmerAnimInDuration, objectsCurrentlyDimmed, "", BoosterTargetMask::None,
                            "", {});
    if (duration > 0) StartSequence(UnDim(duration));
}

void TutorialDimmer::UnDimBonusSquares(const LocalicedTilePlacement* exceptions)
{
    Objects released;
    for (const Ref<BoardSquare>& square : GameFlow::Instance()->GetGameBoard().FindAllBonusSquares()) {
        const auto isHere = [&](const TilePlacement& placement) {
            return placement.m_x == square->GetX() && placement.m_y == square->GetY();
        };
        if (exceptions && std::ranges::any_of(exceptions->m_tilePlacements, isHere)) continue;
        released.emplace_back(square->GetObject());
        std::erase(objectsCurrentlyDimmed, &square->GetObject());
    }
    Dimmer::Instance()->OnlyUnDimObjects(released);
}

Sequence TutorialDimmer::UnDim(float duration)
{
    const BoosterQueue& cards = *GameFlow::Instance()->GetBoosterExecutor();
    co_await Seconds(duration);
    if (!cards.HaveBoostersActed()) {
        Release(); // only what the player may choose is lit
        co_await Until([&] { return cards.HaveBoostersActed(); });
    }
    Dimmer::Instance()->UnDim(objectsCurrentlyDimmed);
    objectsCurrentlyDimmed.clear();
}

void TutorialDimmer::Release()
{
    Dimmer::Instance()->OnlyUnDimObjects(objectsCurrentlyDimmed);
    objectsCurrentlyDimmed.clear();
}
