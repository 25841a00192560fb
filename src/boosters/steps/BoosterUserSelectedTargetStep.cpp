#include "boosters/steps/BoosterUserSelectedTargetStep.h"

#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/popups/Dimmer.h"
#include "match/popups/PopupManager.h"
#include "match/state/ExecutableBooster.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/ActiveLetterTileModifier.h"
#include "match/tiles/PlayerHand.h"
#include "match/tiles/TileBag.h"
#include "platform/drawing/Camera.h"
#include "platform/log/Debug.h"
#include "platform/touch/ClickableItem.h"
#include "ui/shades/OverlayCamera.h"
#include "ui/texts/Text.h"

#include <algorithm>

namespace {

constexpr float DimDuration = 0.5f;
constexpr float BurnTime = 1.5f; // seconds until a played card has burnt; then the card rises back into the hand

void GiveIdIfNeeded(Tile& tile)
{
    constexpr int32_t NoId = -1;
    if (tile.m_id == NoId) GameFlow::Instance()->GetTileBag().GiveTileAnId(tile);
}

// Keeps the burning card above the darkness. Otherwise the lit targets would cover parts of it.
void KeepBurningCardLit(const BoosterExecutionState& state)
{
    const int32_t id = state.m_executionWrapper->executableBooster->m_id;
    const BoosterCard* card = BoosterCardManager::Of(state.GetPlayer()).GetBoosterCardWithId(id);
    Dimmer* dimmer = Dimmer::Instance();
    if (!card || card->IsInFan() || !dimmer) return;
    // Despite its name, `OnlyUnDimObjects` darkens objects. The tutorial may still keep the whole card lit: darken the
    // card now, because the tutorial would otherwise do so while the card burns.
    dimmer->OnlyUnDimObjects({card->GetObject()});
    Dimmer::Objects parts; // not the card itself, which would catch taps on the targets behind it
    for (size_t i = 0; i < card->GetObject().GetChildCount(); ++i) {
        parts.emplace_back(card->GetObject().GetChild(i));
        parts.back()->SetLayerOfTree(MaskedLayer); // the layer that stays bright
    }
    dimmer->CallLater(BurnTime, [dimmer, parts] { dimmer->OnlyUnDimObjects(parts); });
}

} // namespace

Sequence BoosterUserSelectedTargetStep::ExecuteStepSequence(std::shared_ptr<BoosterExecutionState> state)
{
    state->targetList.clear();
    if (ReturnTilesToHand()) co_await Seconds(ReturnTime);
    Debug::Log("Booster user selected target step start");
    if (!m_selectionComplete) { // it is complete already if the turn has ended before the player could choose
        StartChoosing();
        KeepBurningCardLit(*state);
        co_await Until([this] { return m_selectionComplete; });
        StopChoosing();
    }

    // Both devices must know a new letter by the same id.
    for (const BoosterTargetObject& selected : m_currentSelection) {
        if (const auto* tile = std::get_if<Ref<ActiveLetterTile>>(&selected)) {
            if (!*tile) continue;
            (*tile)->GetTileModifier()->RemoveCrossCheckMarkModifiers();
            GiveIdIfNeeded(*(*tile)->GetTile());
        }
        if (const auto* letter = std::get_if<std::shared_ptr<Tile>>(&selected)) GiveIdIfNeeded(**letter);
        state->targetList.push_back(selected);
    }
    Debug::Log("Booster user selected target step");
    co_await NextFrame();
}

void BoosterUserSelectedTargetStep::CancelExecuteStep()
{
    if (PopupManager* popups = PopupManager::Instance()) popups->CancelTilePicker();
    m_selectionComplete = true;
}

std::vector<BoosterTargetStep::TargetList> BoosterUserSelectedTargetStep::GetFilteredBoosterTargets() const
{
    using enum BoosterTargetMask;
    const GameFlow& match = *GameFlow::Instance();
    const GameBoard& board = match.GetGameBoard();
    const auto tilesOf = [](const GamePlayer& player) { return player.GetPlayerHand().GetAllActiveLetterTiles(); };

    std::vector<TargetList> lists;
    AddCandidates(lists, BoardTile, [&] { return board.FindAllTiles(); }); // only those of earlier moves
    AddCandidates(lists, PlayerHand, [&] { return tilesOf(match.GetLocalPlayer()); });
    AddCandidates(lists, OpponentHand, [&] { return tilesOf(match.GetOpponentPlayer()); });
    AddCandidates(lists, EmptyBoardSlot, [&] { return board.FindAllEmptyBasicBoardTiles(); });
    AddCandidates(lists, BoardBonus, [&] { return board.FindAllBonusSquares(); });
    AddCandidates(lists, PlayedTiles, [&] { return board.FindPlayedTiles(); }); // the pending ones
    AddCandidates(lists, BoardBlockers, [&] { return board.FindAllBoardBlockers(); });
    // New tiles, one of each letter.
    AddCandidates(lists, CreatedTile, [&] { return match.GetTileBag().GetAllTilesForCurrentLanguage(); });
    return FilterTargetList(std::move(lists));
}

// ---- the screen while the player chooses ----

void BoosterUserSelectedTargetStep::StartChoosing()
{
    m_selectionList = GetFilteredBoosterTargets();
    std::vector<Ref<SceneObject>> objects;
    std::vector<std::shared_ptr<Tile>> records; // new letters, which have no tile in the scene yet
    for (const TargetList& list : m_selectionList)
        for (const BoosterTargetObject& target : list) {
            if (const auto* tile = std::get_if<Ref<ActiveLetterTile>>(&target)) {
                (*tile)->OnClick.Add(&m_choice, [this](ActiveLetterTile& clicked) { TileClicked(clicked); });
                (*tile)->SetDraggable(false);
                objects.emplace_back((*tile)->GetObject());
            } else if (const auto* square = std::get_if<Ref<BoardSquare>>(&target)) {
                (*square)->GetObject().AddComponent<ClickableItem>().OnDown.Add(
                    &m_choice, [this, clicked = *square] { BoardSquareClicked(*clicked); });
                (*square)->SetSelectionHighlight(true);
                objects.emplace_back((*square)->GetObject());
            } else if (const auto* record = std::get_if<std::shared_ptr<Tile>>(&target)) {
                records.push_back(*record);
            }
        }
    SetupDimmer(records, std::move(objects));
}

void BoosterUserSelectedTargetStep::SetupDimmer(const std::vector<std::shared_ptr<Tile>>& records,
                                                std::vector<Ref<SceneObject>> objects)
{
    std::string doneButtonTitle; // empty: there is no such button
    if (targetData.targetMask == BoosterTargetMask::CreatedTile && !records.empty()) {
        const auto onPicked = [this, choice = Ref<Object>(m_choice)](ActiveLetterTile& picked) {
            if (!choice) return; // this step is gone
            m_currentSelection.emplace_back(picked.GetTile());
            CheckSelectionComplete();
        };
        objects.clear();
        for (const auto& offered :
             PopupManager::Instance()->ShowTilePicker(records, /*maxTiles=*/targetData.maxTargetSize, onPicked))
            objects.emplace_back(offered->GetObject());
    } else if (targetData.targetCount < 1) { // any number: the player ends the choice with a button
        doneButtonTitle = Text(targetData.buttonTitleKey);
    }
    Dimmer* dimmer = Dimmer::Instance();
    if (!dimmer) return;
    dimmer->Dim(*Camera::Main(), DimDuration, std::move(objects), Text(m_booster->InfoLocalisationKey()),
                targetData.targetMask, doneButtonTitle, [this, choice = Ref<Object>(m_choice)] {
                    if (choice) m_selectionComplete = true;
                });
}

void BoosterUserSelectedTargetStep::StopChoosing()
{
    for (const TargetList& list : std::exchange(m_selectionList, {}))
        for (const BoosterTargetObject& target : list) {
            if (const auto* tile = std::get_if<Ref<ActiveLetterTile>>(&target); tile && *tile) {
                (*tile)->OnClick.Remove(&m_choice);
                if ((*tile)->GetOwner().IsLocalPlayer() && !(*tile)->IsLockedOnBoard()) (*tile)->SetDraggable(true);
            }
            if (const auto* square = std::get_if<Ref<BoardSquare>>(&target); square && *square) {
                if (auto* item = (*square)->GetComponent<ClickableItem>()) SceneObject::Destroy(*item);
                (*square)->SetSelectionHighlight(false);
                (*square)->SetHighlight(false);
            }
        }
    if (Dimmer* dimmer = Dimmer::Instance()) dimmer->UnDim();
}

// ---- choosing ----

void BoosterUserSelectedTargetStep::TileClicked(ActiveLetterTile& tile)
{
    if (m_selectionComplete) return; // another finger, in the same frame
    const bool isSelected = Toggle(Ref(tile));
    if (targetData.targetCount < 1) { // any number: mark the tiles that are selected so far
        if (isSelected)
            tile.GetTileModifier()->ActivateSpriteModifier(targetData.tileModifier);
        else
            tile.GetTileModifier()->RemoveCrossCheckMarkModifiers();
    }
    CheckSelectionComplete();
}

void BoosterUserSelectedTargetStep::BoardSquareClicked(BoardSquare& square)
{
    if (m_selectionComplete) return;
    square.SetHighlight(Toggle(Ref(square)));
    CheckSelectionComplete();
}

bool BoosterUserSelectedTargetStep::Toggle(const BoosterTargetObject& target)
{
    if (std::erase(m_currentSelection, target) > 0) return false;
    m_currentSelection.push_back(target);
    return true;
}

void BoosterUserSelectedTargetStep::CheckSelectionComplete()
{
    // If there are fewer candidates than the booster asks for, all of them are enough.
    const auto isComplete = [&](size_t selected, size_t candidates) {
        return selected == std::min(candidates, static_cast<size_t>(std::max(targetData.targetCount, 0)));
    };
    if (targetData.targetOptions == TargetMaskOptions::And) { // the player has to choose from each list
        m_selectionComplete = std::ranges::all_of(m_selectionList, [&](const TargetList& list) {
            const auto selected = std::ranges::count_if(list, [&](const BoosterTargetObject& target) {
                return std::ranges::find(m_currentSelection, target) != m_currentSelection.end();
            });
            return isComplete(selected, list.size());
        });
    } else {
        size_t candidates = 0;
        for (const TargetList& list : m_selectionList)
            candidates += list.size();
        m_selectionComplete = isComplete(m_currentSelection.size(), candidates);
    }
}
