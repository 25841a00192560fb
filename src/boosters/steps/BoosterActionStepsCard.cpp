/*
 * Draws, discards, locks, copies and re-enables booster cards. Discarding, locking and re-enabling
 * go through the cards among the run's targets, while drawing may ignore the targets and use the
 * stage's mask instead. Copying changes the run itself: it appends the steps of another card's
 * booster to those of the running card. Drawing and discarding return the cards concerned, so that
 * effects can show them, and the other steps return nothing.
 */
#include "boosters/BoosterExecutor.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "boosters/steps/BoosterActionSteps.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/state/ExecutableBooster.h"
#include "services/boosters/BoosterLoader.h"

#include <algorithm>

namespace {

// The side of the card decides, not the side that runs the booster, so one target list may hold
// cards of both players.
BoosterCardManager& GetManager(const BoosterCard& card)
{
    const GameFlow& match = *GameFlow::Instance();
    return BoosterCardManager::Of(card.IsLocalPlayer() ? match.GetLocalPlayer() : match.GetOpponentPlayer());
}

// Searches the events of every type, though a copy takes over just the `OnActivete` ones. A
// booster with a copying action anywhere is therefore ruled out as an original.
bool CopiesOthers(const Booster& booster)
{
    for (const BoosterEvent& event : booster.boosterEvents)
        for (const BoosterStage& stage : event.eventStages)
            for (const BoosterAction& action : stage.actions)
                if (action.actionType == BoosterActionType::ActivateBoosterCopy) return true;
    return false;
}

} // namespace

std::vector<EffectTarget> BoosterActionStepDrawBooster::ExecuteStep(BoosterExecutionState& state)
{
    if (action->actionType != BoosterActionType::DrawRandomBooster) return {}; // drawing by rarity does nothing
    // A negative amount gives one card to the owner of each target. With 0, nobody gets a card.
    const bool isForOwnersOfTargets = action->amount < 1;
    // With -1 and three targets, three boosters are drawn, one for each target. With 2, two are
    // drawn for a single player, however many targets there are.
    const int count = action->amount < 0 ? static_cast<int>(state.targetList.size()) : action->amount;
    // One of the opponent's bits is enough: a mask with cards of both sides gives the new cards to
    // the other player. This has no effect when the owners of the targets get them.
    const bool isForOther =
        m_targetMask & (BoosterTargetMask::OpponentBoosters | BoosterTargetMask::UsedOpponentBoosters);
    // The booster that creates the cards.
    const auto& parent = state.m_executionWrapper->executableBooster->GetBooster();

    std::vector<EffectTarget> drawn;
    const auto boosters = BoosterLoader::Instance()->GetRandomBoosters(state.m_seed, count);
    // Runs over the boosters that the loader returned, which needn't be as many as `count`.
    for (size_t i = 0; i < boosters.size(); ++i) {
        BoosterCardManager* manager = &BoosterCardManager::Of(isForOther ? state.GetOtherPlayer() : state.GetPlayer());
        if (isForOwnersOfTargets) {
            const auto* target = std::get_if<Ref<BoosterCard>>(&state.targetList[i]);
            // Booster `i` belongs to target `i`. A target that isn't a card uses up its booster,
            // so the pairs after it stay matched.
            if (!target || !*target) continue;
            manager = &GetManager(**target);
        }
        drawn.push_back({EffectTargetType::DrawBooster, Ref(manager->MaterializeBooster(boosters[i], parent))});
    }
    return drawn;
}

std::vector<EffectTarget> BoosterActionStepDiscardBooster::ExecuteStep(BoosterExecutionState& state)
{
    std::vector<EffectTarget> discarded;
    for (BoosterCard* card : state.GetTargets<BoosterCard>()) {
        discarded.push_back({EffectTargetType::DiscardedBooster, Ref(*card)});
        GetManager(*card).DestroyBoosterInHand(*card); // stays on the screen until an effect burns it
    }
    return discarded;
}

std::vector<EffectTarget> BoosterActionStepReactivateBooster::ExecuteStep(BoosterExecutionState& state)
{
    for (BoosterCard* card : state.GetTargets<BoosterCard>())
        if (card->IsActivated()) card->SetBoosterNotActivated(); // can be played again
    return {};
}

// Goes through the list from its end, so it relies on the targets being in the order in which they
// were played. Take A and B, both played, then C, not played: C is skipped, and B is returned
// unless its booster copies others, in which case A is.
BoosterCard* BoosterActionStepActivateBoosterCopy::FindOriginal(const std::vector<BoosterTargetObject>& targets)
{
    for (auto target = targets.rbegin(); target != targets.rend(); ++target) {
        const auto* card = std::get_if<Ref<BoosterCard>>(&*target);
        if (!card || !*card || !(*card)->IsActivated()) continue;
        const std::shared_ptr<const Booster> booster = (*card)->GetExecutableBooster()->GetBooster();
        // Two cards that copy others would copy each other for ever.
        if (booster && !CopiesOthers(*booster)) return card->Get();
    }
    return nullptr;
}

std::vector<EffectTarget> BoosterActionStepActivateBoosterCopy::ExecuteStep(BoosterExecutionState& state)
{
    const BoosterCard* original = FindOriginal(state.targetList);
    // With no original, the run keeps the steps it has and nothing is copied.
    if (!original) return {};
    BoosterExecutionWrapper& running = *state.m_executionWrapper;
    const std::shared_ptr<Booster> booster = original->GetExecutableBooster()->GetBooster();

    // The copy has the booster of the original card, and all else from the card that is running.
    const auto copy = std::make_shared<ExecutableBooster>();
    copy->m_id = running.executableBooster->m_id;
    copy->m_boosterName = booster->boosterInternalName;
    copy->m_seed = state.m_seed;
    copy->m_targets = running.executableBooster->m_targets;
    copy->SetBooster(booster);

    // The run now lasts as long as the longer of the two animations.
    float& duration = running.executableBooster->GetBooster()->animationDuration;
    duration = std::max(duration, booster->animationDuration);

    for (const BoosterEvent& event : booster->boosterEvents) {
        if (event.eventType != BoosterEventType::OnActivete) continue;
        // A wrapper describes one booster and one event, so each event gets a temporary one to
        // create its steps. Just the steps are kept. They go behind those already in the run, in
        // the order of the events.
        BoosterExecutionWrapper copiedRun{.executableBooster = copy,
                                          .boosterEvent = {booster, &event},
                                          .executedByLocalPlayer = running.executedByLocalPlayer,
                                          .executedByBot = running.executedByBot};
        executor->CreateExecutionSteps(copiedRun);
        std::ranges::move(copiedRun.steps, std::back_inserter(running.steps));
    }
    return {};
}

std::vector<EffectTarget> BoosterActionStepLockBooster::ExecuteStep(BoosterExecutionState& state)
{
    // If the card is played in turn 5, this gives 7, as turn 6 is the opponent's. Targets that
    // have been played already are left unlocked.
    const int unlockAt = GameFlow::Instance()->GetCurrentTurn()->m_index + 2; // after the opponent's next turn
    for (BoosterCard* card : state.GetTargets<BoosterCard>())
        if (!card->IsActivated()) card->LockUntil(unlockAt, state.GetCardFlightDuration());
    return {};
}
