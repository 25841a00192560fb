#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "bots/events/AiEventExecutor.h"
#include "bots/player/AIOpponentPlayer.h"
#include "bots/tutorial/TutorialDimmer.h"
#include "match/board/GameBoard.h"
#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "match/players/BoosterHand.h"
#include "match/players/ShuffleButton.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "platform/log/Debug.h"
#include "platform/objects/Random.h"
#include "platform/objects/Time.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/boosters/BoosterLoader.h"

#include <algorithm>

namespace {

constexpr int32_t ShortestEmoteTime = 3; // seconds
constexpr float ShortestBoosterTime = 2; // seconds

TutorialTrackingStep FindTrackingStep(const std::string& name)
{
    TutorialTrackingStep found = TutorialTrackingStep::Unknown;
    VisitEnumerators(TutorialTrackingStep(), [&](std::string_view known, TutorialTrackingStep step) {
        if (known == name) found = step;
    });
    return found;
}

} // namespace

Sequence AiEventExecutor::Perform(const AIAction& action, AIEvent& event)
{
    using enum AIScript::Actions;
    GameFlow& match = *GameFlow::Instance();
    switch (action.m_actionType) {
    // ---- the bot ----
    case SendEmote:
        co_await ShowEmote(action);
        break;
    case RemoveCurrentEmote:
        m_aiPlayer->RemoveEmote();
        break;
    case SetProfilePictureFrame:
        m_aiPlayer->SetTutorialProfileImageFrame(action.m_intValue);
        break;
    case ActivateBooster:
        co_await PlayBooster(action, event);
        break;
    case ShuffleTiles: {
        m_aiPlayer->GetPlayerHand().Shuffle(/*raiseTile=*/false);
        co_await Seconds(0.5f);
        break;
    }
    case RestartSolver:
        m_aiPlayer->StartSolver();
        break;
    case IgnoreSolver:
        m_aiPlayer->IgnoreSolver(); // until the next turn, the bot lays nothing by itself
        break;
    case SkipSolutionPlacement:
        m_aiPlayer->SkipSolutionPlacement(); // the bot submits what lies on the board
        break;
    case PlaceTilesOnBoard:
        if (const auto* placement = GetLocalisedPlacement(action.m_localicedTiles))
            for (const TilePlacement& tile : placement->m_tilePlacements) {
                m_aiPlayer->PlaceTile(tile);
                co_await Seconds(0.7f);
            }
        break;
    case PlaceFakeWords:
        co_await m_aiPlayer->PlaceFakeWords(Random::Range(action.m_intValue, action.m_intValue2 + 1));
        break;
    case SubmitPlacedWord:
        m_aiPlayer->SubmitWord();
        break;
    case EnablePowerTurn:
        m_aiPlayer->ActivatePowerTurn(); // the bot aims for a higher score
        break;
    case UseBoosterTargets:
        m_aiPlayer->UseBoosterTargets(); // the bot prefers moves with the targets of its boosters
        break;
    case IncreaseFiddleAmount:
        m_aiPlayer->IncreaseFiddleAmount(); // the bot tries more words before it lays its own
        break;

    // ---- the player's hand and board ----
    case PlaceGhostTiles:
        if (const auto* placement = GetLocalisedPlacement(action.m_localicedTiles))
            match.GetGameBoard().PlaceGhostTiles(placement->m_tilePlacements);
        break;
    case DrawTilesToHandEffect: {
        PlayerHand& hand = match.GetLocalPlayer().GetPlayerHand();
        for (const Ref<ActiveLetterTile>& tile : hand.GetAllActiveLetterTiles())
            tile->DrawToHand(hand, /*initialDrawAnimation=*/true);
        break;
    }
    case RevealBooster:
        RevealBoosterCard(action.m_stringValue);
        break;
    case SetFirstAidWord: // the word that the next booster suggests
        if (const auto* placement = GetLocalisedPlacement(action.m_localicedTiles)) {
            std::string word;
            for (const TilePlacement& tile : placement->m_tilePlacements)
                word += tile.m_letter;
            match.SetWordOveride(std::move(word));
        }
        break;
    case SetRandomSeed:
        match.SetRandomSeedOveride(action.m_intValue); // no booster uses the seed
        break;
    case PingStartSquare:
        match.GetGameBoard().PingStartSquares();
        break;
    case DisableTileShuffleButton:
        if (auto* button = Scenes::FindComponent<ShuffleButton>()) button->Disable();
        break;
    case EnableTileShuffleButton:
        if (auto* button = Scenes::FindComponent<ShuffleButton>()) button->Enable();
        break;

    // ---- the clock ----
    case PauseTimer:
        m_timer->PauseTime(action.GetFloatValue()); // unlike `m_floatValue`, may be a random number from a range
        break;
    case DisableTimer:
        m_timer->DisableTimer();
        break;
    case TimerCanNotRunOutOfTime:
        m_timer->SetCanRunOutOfTime(false);
        break;

    // ---- highlights. "Dim" names what stays bright, while all else is darkened. `m_floatValue` is their duration ----
    case HighlightTimer:
        m_tutorialDimmer->DimTimer(action.m_floatValue);
        break;
    case HighlightPlayerBooster:
        m_tutorialDimmer->DimPlayerBooster(action.m_stringValue, action.m_floatValue);
        break;
    case HighlightGhostLetters:
        m_tutorialDimmer->DimGhostLetters(action.m_floatValue);
        break;
    case HighlightBonusSquares:
        m_tutorialDimmer->DimBonusSquares();
        break;
    case RemoveHighlightOnBonusSquaresExcept:
        m_tutorialDimmer->UnDimBonusSquares(GetLocalisedPlacement(action.m_localicedTiles));
        break;
    case HighlightSubmitButton:
        m_tutorialDimmer->DimSubmitButton();
        break;
    case HighlightEmote:
        m_tutorialDimmer->DimEmote();
        break;
    case UnDimDimmer:
        m_tutorialDimmer->UnDimDimmer();
        break;

    // ---- the script itself ----
    case Delay:
        co_await Seconds(action.GetFloatValue());
        break;
    case SetValue:
        m_valueDictionary[action.m_stringValue] = action.m_intValue;
        break;
    case AddValue:
        m_valueDictionary[action.m_stringValue] += action.m_intValue;
        break;
    case SendTrackingEvent:
        AnalyticsManager::TrackTutorialFunnel(FindTrackingStep(action.m_stringValue));
        break;
    case StopCurrentRunningAction: // done by `EnqueuAIActionEvent`, before the event began
        break;
    }
}

Sequence AiEventExecutor::ShowEmote(const AIAction& action)
{
    // Waits while the player chooses a card's targets. If the turn is over after that, the phrase is out of place.
    const GameFlow& match = *GameFlow::Instance();
    if (match.IsLocalPlayersTurn() && match.GetBoosterExecutor()->IsBoosterExecuting()) {
        co_await Until([&] { return !match.GetBoosterExecutor()->IsBoosterExecuting(); });
        if (match.GetLocalPlayer().IsTurnFinished()) co_return;
    }

    // The bubble is shown for `m_intValue` seconds. Until it is closed, the next action waits, but no longer than
    // `m_floatValue` seconds.
    const auto isClosed = std::make_shared<bool>(false);
    const auto duration = static_cast<float>(std::max(action.m_intValue, ShortestEmoteTime));
    m_aiPlayer->Emote(action.m_stringValue, duration, [isClosed] { *isClosed = true; });
    for (float timeLeft = action.m_floatValue; timeLeft >= 0 && !*isClosed; timeLeft -= Time::Delta())
        co_await NextFrame();
}

Sequence AiEventExecutor::PlayBooster(const AIAction& action, AIEvent& event)
{
    const GameFlow& match = *GameFlow::Instance();
    const Turn* turn = match.GetCurrentTurn();
    const bool isBotsTurn = turn && match.IsLocalPlayersTurn() == m_aiPlayer->IsLocalPlayer();
    if (!isBotsTurn) co_return;
    const auto booster = BoosterLoader::Instance()->GetBoosterWithName(action.m_boosterValue);
    BoosterCardManager& cards = BoosterCardManager::Of(*m_aiPlayer);
    if (!booster || !cards.CanBotActivateBooster(*booster)) {
        --event.m_timesExecuted; // the event hasn't had its effect, and may run again
        co_return;
    }
    cards.BotActivatedBooster(*booster);
    co_await Seconds(std::max(booster->animationDuration, ShortestBoosterTime));
}

// Lets one of the player's own cards appear, in a match that has begun without cards.
void AiEventExecutor::RevealBoosterCard(const std::string& name)
{
    BoosterCardManager& cards = BoosterCardManager::Of(GameFlow::Instance()->GetLocalPlayer());
    for (const auto& booster : cards.GetStartBoosters())
        if (booster->boosterInternalName == name) {
            BoosterCard& card = cards.MaterializeBooster(booster);
            card.SetBoosterNotActivated();
            card.GetObject().SetActive(true);
            card.PlayMaterializeEffect(/*delay=*/0, /*x=*/0); // in the middle of the screen
            return;
        }
}

const LocalicedTilePlacement*
AiEventExecutor::GetLocalisedPlacement(const std::vector<LocalicedTilePlacement>& placements) const
{
    const Language language = GameFlow::Instance()->GetCurrentLanguage();
    // If a language has several entries, the last one counts.
    const auto found = std::find_if(placements.rbegin(), placements.rend(),
                                    [&](const auto& placement) { return placement.m_language == language; });
    if (found != placements.rend()) return &*found;
    Debug::LogWarning("Content not translated");
    return nullptr;
}
