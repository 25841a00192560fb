#include "boosters/BoosterExecutor.h"

#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "boosters/steps/BoosterActionSteps.h"
#include "boosters/steps/BoosterAutomaticTargetStep.h"
#include "boosters/steps/BoosterEffectGroupStep.h"
#include "boosters/steps/BoosterEffectStep.h"
#include "boosters/steps/BoosterOpponentTargetStep.h"
#include "boosters/steps/BoosterUserSelectedTargetStep.h"
#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/state/ExecutableBooster.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/TileBag.h"
#include "platform/objects/Random.h"

#include <algorithm>

REGISTER_COMPONENT(BoosterExecutor)

namespace {

using TargetList = BoosterTargetStep::TargetList;

bool IsEmpty(const TargetList& list) { return list.empty(); }

// Picks new letters at random. All other targets are those that the bot itself has prepared for its boosters.
TargetList ChooseTargetsOfBot(const BoosterTarget& target, const std::shared_ptr<const Booster>& booster)
{
    const GameFlow& match = *GameFlow::Instance();
    if (!(target.targetMask & BoosterTargetMask::CreatedTile)) return match.GetOpponentPlayer().GetBoosterTargets();
    // One list of candidates for each kind of target.
    std::vector<TargetList> lists = BoosterUserSelectedTargetStep(target, booster).GetFilteredBoosterTargets();
    std::erase_if(lists, IsEmpty);
    TargetList picked;
    for (int i = 0; i < target.targetCount && !lists.empty(); ++i) {
        const TargetList& list = Random::Pick(lists);
        picked.push_back(Random::Pick(list));
        if (auto* letter = std::get_if<std::shared_ptr<Tile>>(&picked.back()))
            *letter = std::make_shared<Tile>(**letter); // the same letter may be picked twice, as two tiles
    }
    return picked;
}

// Makes the step that picks the stage's targets. Returns null for a stage without targets.
std::shared_ptr<BoosterExecutionStep> MakeTargetStep(const BoosterTarget& target,
                                                     const BoosterExecutionWrapper& wrapper)
{
    if (target.targetMask <= BoosterTargetMask::None) return nullptr; // a negative mask is invalid, and counts as none
    const bool playedHere = wrapper.executedByLocalPlayer || wrapper.executedByBot;
    const auto& booster = wrapper.executableBooster->GetBooster();
    switch (target.targetType) {
    case BoosterTargetType::Automatic: // both devices pick, with the same result
        return std::make_shared<BoosterAutomaticTargetStep>(target, wrapper);
    case BoosterTargetType::AutomaticSendTargets: // the device that plays the card picks
        if (playedHere) return std::make_shared<BoosterAutomaticTargetStep>(target, wrapper);
        break;
    case BoosterTargetType::UserSelected:
        if (wrapper.executedByLocalPlayer) return std::make_shared<BoosterUserSelectedTargetStep>(target, booster);
        if (wrapper.executedByBot)
            return std::make_shared<BoosterOpponentTargetStep>(target, ChooseTargetsOfBot(target, booster));
        break;
    default:
        return nullptr;
    }
    // The card was played on the other device, which has sent its targets. Or a bot's card has a later event, such as
    // the end of a turn: bots choose targets only when they play a card.
    return std::make_shared<BoosterOpponentTargetStep>(target, wrapper.executableBooster->m_targets);
}

// Whether the booster first returns the pending tiles to the hand, and then picks tiles from the hand. Until then, the
// hand may be empty.
bool WillReturnTilesToHand(const BoosterTarget& target)
{
    return target.returnTilesToHand && (target.targetMask & BoosterTargetMask::PlayerHand) &&
           !GameFlow::Instance()->GetGameBoard().FindPlayedTiles().empty();
}

// Undoes the choice for an aborted card: removes picked letters that aren't in a hand yet, and returns the tiles of a
// suggested word to the hand.
void UndoChoice(const TargetList& targets)
{
    const GameFlow& match = *GameFlow::Instance();
    for (const BoosterTargetObject& target : targets) {
        if (std::holds_alternative<std::shared_ptr<const FoundSolution>>(target))
            match.GetGameBoard().ReturnTilesToHand();
        const auto* letter = std::get_if<std::shared_ptr<Tile>>(&target);
        ActiveLetterTile* picked = letter ? match.GetTileBag().GetActiveTileWithId((*letter)->m_id) : nullptr;
        if (picked && picked->IsInitialState()) picked->DiscardTile(ActiveLetterTile::AnimationOptions::Destroy);
    }
}

// Whether an effect with this filter is shown on this device: `Both` always is, `LocalPlayer` only for boosters that
// the local player has played, `OpponentPlayer` only for boosters that the opponent has played.
bool MatchesPlayer(EffectPlayerFilter filter, bool executedByLocalPlayer)
{
    return filter != (executedByLocalPlayer ? EffectPlayerFilter::OpponentPlayer : EffectPlayerFilter::LocalPlayer);
}

} // namespace

BoosterExecutor& BoosterExecutor::Of(const GameFlow& match)
{
    return static_cast<BoosterExecutor&>(*match.GetBoosterExecutor());
}

// ---- the queue ----

bool BoosterExecutor::ExecuteBooster(const std::shared_ptr<ExecutableBooster>& executableBooster,
                                     BoosterEventType eventType, bool executedByLocalPlayer, bool executedByBot)
{
    const std::shared_ptr<const Booster> booster = executableBooster->GetBooster();
    if (!booster) return false;
    bool found = false;
    for (const BoosterEvent& event : booster->boosterEvents) {
        if (event.eventType != eventType) continue;
        auto wrapper = std::make_shared<BoosterExecutionWrapper>();
        wrapper->executableBooster = executableBooster;
        wrapper->boosterEvent = {booster, &event}; // keeps the whole definition alive
        wrapper->executedByLocalPlayer = executedByLocalPlayer;
        wrapper->executedByBot = executedByBot;
        EnqueuBoosterEvent(std::move(wrapper));
        found = true;
    }
    return found;
}

void BoosterExecutor::EnqueuBoosterEvent(std::shared_ptr<BoosterExecutionWrapper> wrapper)
{
    m_boosterQueue.push_back(std::move(wrapper));
    ExecuteBoosterQueue();
}

void BoosterExecutor::ExecuteBoosterQueue()
{
    if (m_boosterBeingExecuted || m_boosterQueue.empty()) return;
    m_boosterBeingExecuted = std::move(m_boosterQueue.front());
    m_boosterQueue.pop_front();
    m_boosterBeingExecuted->stage = BoosterRunStage::Acting;
    OnBeginExecuting(*m_boosterBeingExecuted);
    CreateExecutionSteps(*m_boosterBeingExecuted);
    StartSequence(ExecuteBoosterSteps(m_boosterBeingExecuted));
}

void BoosterExecutor::CreateExecutionSteps(BoosterExecutionWrapper& wrapper)
{
    const auto add = [&](std::shared_ptr<BoosterExecutionStep> step) {
        if (!step) return;
        step->executor = this;
        wrapper.steps.push_back(std::move(step));
    };
    for (const BoosterStage& stage : wrapper.boosterEvent->eventStages) {
        add(MakeTargetStep(stage.target, wrapper));
        for (const BoosterAction& action : stage.actions)
            add(MakeBoosterActionStep(action, stage.target.targetMask));
        for (const BoosterEffect& effect : stage.effects)
            if (effect.enabled && MatchesPlayer(effect.playerFilter, wrapper.executedByLocalPlayer))
                add(std::make_shared<BoosterEffectStep>(effect, wrapper.executedByLocalPlayer));
        for (const BoosterEffectGroup& group : stage.effectGroups)
            if (group.enabled) add(std::make_shared<BoosterEffectGroupStep>(group, wrapper.executedByLocalPlayer));
    }
}

Sequence BoosterExecutor::ExecuteBoosterSteps(std::shared_ptr<BoosterExecutionWrapper> wrapper)
{
    const std::shared_ptr<ExecutableBooster> executableBooster = wrapper->executableBooster;
    const auto state =
        std::make_shared<BoosterExecutionState>(executableBooster->m_seed, wrapper->executedByLocalPlayer, wrapper);
    TargetList chosenTargets; // which are sent to the other device
    bool hasActed = false;
    ++m_unfinishedRuns;
    // A run that has changed the match can't be aborted any more.
    const auto abortIfNeeded = [&](bool hasChosen = true) {
        if (!hasActed && ShouldAbort(*wrapper, hasChosen)) wrapper->stage = BoosterRunStage::Aborted;
        return wrapper->IsAborted();
    };
    for (size_t i = 0; i < wrapper->steps.size() && !wrapper->IsAborted(); ++i) { // an action may add steps
        const std::shared_ptr<BoosterExecutionStep> step = wrapper->steps[i];
        if (wrapper->isCancelled) step->CancelExecuteStep(); // the step still runs, but doesn't wait for a choice
        if (abortIfNeeded()) break;
        if (step->action) state->AddEffectTargets(step->ExecuteStep(*state));
        // Picking targets and showing effects take time. Of the actions, only the suggestion of a word does.
        if (!step->action || step->m_waitForCompletion) {
            // An effect may go on after the run, so its sequence owns the step.
            const auto run = StartSequence([step, state] { return step->ExecuteStepSequence(state); });
            if (step->m_waitForCompletion) co_await run;
        }
        if (step->ChoosesTargets()) {
            chosenTargets = state->targetList;
            // The only action that chooses targets suggests a word. Finding none is no reason to abort.
            const bool hasChosen = !chosenTargets.empty() || (step->action && !wrapper->isCancelled);
            if (abortIfNeeded(hasChosen)) break;
        }
        // Copying a card only adds steps, which change the match later.
        hasActed |= step->action && step->action->actionType != BoosterActionType::ActivateBoosterCopy;
    }
    if (wrapper->IsAborted())
        UndoChoice(state->targetList);
    else
        wrapper->stage = BoosterRunStage::Animating;
    StartSequence(RevealBoardAfterEffects(state));
    executableBooster->m_targets = std::move(chosenTargets);
    FinishedExecutingBoosterSteps(*wrapper); // an event

    if (!wrapper->IsAborted()) co_await Seconds(executableBooster->GetBooster()->animationDuration);
    m_boosterBeingExecuted = nullptr;
    ExecuteBoosterQueue();
}

Sequence BoosterExecutor::RevealBoardAfterEffects(std::weak_ptr<const BoosterExecutionState> state)
{
    co_await Until([&] { return state.expired(); }); // each effect holds the state
    if (--m_unfinishedRuns > 0) co_return;           // another run's effects may still have something to reveal
    for (const Ref<BoardSquare>& square : GameFlow::Instance()->GetGameBoard().GetAllBoardSquares())
        square->ShowBlockerAndBonus();
}

bool BoosterExecutor::ShouldAbort(const BoosterExecutionWrapper& wrapper, bool hasChosen)
{
    // Only a card that the local player has just played can be returned to the hand.
    if (!wrapper.executedByLocalPlayer || wrapper.boosterEvent->eventType != BoosterEventType::OnActivete) return false;
    const GameFlow& match = *GameFlow::Instance();
    return !hasChosen || !match.IsTurnOpenInRoom() || !match.IsConnectedToRoom();
}

// Ends the player's choice for the current booster, and for each queued one as soon as it runs. All run to their end.
Sequence BoosterExecutor::CancelAllExecutingBoosters()
{
    while (m_boosterBeingExecuted) {
        CancelCurrentBooster();
        co_await NextFrame();
    }
    co_await NextFrame();
}

bool BoosterExecutor::HaveBoostersActed() const
{
    const bool isActing = m_boosterBeingExecuted && m_boosterBeingExecuted->stage == BoosterRunStage::Acting;
    return !isActing && m_boosterQueue.empty();
}

// Like `CancelAllExecutingBoosters`, but only waits until all boosters have changed the match, not for the animation of
// the last one.
Sequence BoosterExecutor::CancelAllChoices()
{
    while (!HaveBoostersActed()) {
        CancelCurrentBooster();
        co_await NextFrame();
    }
}

void BoosterExecutor::CancelCurrentBooster()
{
    BoosterExecutionWrapper& booster = *m_boosterBeingExecuted;
    if (std::exchange(booster.isCancelled, true)) return;
    for (size_t i = 0; i < booster.steps.size(); ++i)
        booster.steps[i]->CancelExecuteStep();
}

// ---- whether a card can be played ----

bool BoosterExecutor::CanBoosterBeExecuted(const std::shared_ptr<ExecutableBooster>& executableBooster) const
{
    const Random::StateGuard guard; // restores the random numbers, which picking targets uses up
    const auto opponents = GameFlow::Instance()->GetOpponentPlayer().GetBoosterHand()->GetHandOfExecutableBoosters();
    const bool belongsToOpponent = std::ranges::find(opponents, executableBooster) != opponents.end();
    return CanBeExecuted(executableBooster, !belongsToOpponent);
}

bool BoosterExecutor::CanBeExecuted(const std::shared_ptr<ExecutableBooster>& executableBooster,
                                    bool byLocalPlayer) const
{
    const std::shared_ptr<const Booster> booster = executableBooster->GetBooster();
    if (!booster) return false;
    for (const BoosterEvent& event : booster->boosterEvents)
        for (const BoosterStage& stage : event.eventStages) {
            // As in `MakeTargetStep`, a negative mask counts as none.
            if (stage.target.targetMask <= BoosterTargetMask::None || WillReturnTilesToHand(stage.target)) continue;
            if (stage.target.targetType != BoosterTargetType::Automatic) {
                // Is there anything to choose from?
                const auto lists = BoosterUserSelectedTargetStep(stage.target, booster).GetFilteredBoosterTargets();
                if (std::ranges::all_of(lists, IsEmpty)) return false;
                continue;
            }
            const BoosterExecutionWrapper wrapper{.executableBooster = executableBooster,
                                                  .executedByLocalPlayer = byLocalPlayer};
            const TargetList targets =
                BoosterAutomaticTargetStep(stage.target, wrapper).GetBoosterTargets(executableBooster->m_seed);
            if (targets.empty()) return false;
            // If this booster copies another one, that one has to find its targets, too.
            if (std::ranges::find(stage.actions, BoosterActionType::ActivateBoosterCopy, &BoosterAction::actionType) ==
                stage.actions.end())
                continue;
            const BoosterCard* original = BoosterActionStepActivateBoosterCopy::FindOriginal(targets);
            if (!original) return false;
            const auto copy = std::make_shared<ExecutableBooster>();
            copy->m_id = executableBooster->m_id;
            copy->SetBooster(original->GetExecutableBooster()->GetBooster());
            copy->m_seed = executableBooster->m_seed;
            if (!CanBeExecuted(copy, byLocalPlayer)) return false;
        }
    return true;
}
