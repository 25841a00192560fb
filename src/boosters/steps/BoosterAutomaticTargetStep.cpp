/*
 * Picks a stage's targets without asking the player. The sequence takes over the targets of the
 * stage before, gathers candidate lists, joins them or keeps them apart, filters them, and then
 * picks by rule. Picks go by position in a list, so both devices agree only if they build the same
 * lists in the same order and use the same seed. The result reaches the shared state only after
 * returned tiles have had time to get back to the hand.
 */
#include "boosters/steps/BoosterAutomaticTargetStep.h"

#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/state/ExecutableBooster.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/TileBag.h"
#include "platform/log/Debug.h"
#include "platform/objects/Random.h"

#include <algorithm>

namespace {

// Returns all tiles that the player holds, drags or has laid in this turn, ordered by id: one device can't see what is
// being dragged on the other, nor the order in the hand.
std::vector<Ref<ActiveLetterTile>> GetTilesById(const GamePlayer& player)
{
    std::vector<Ref<ActiveLetterTile>> tiles;
    GameFlow::Instance()->GetTileBag().ForEachActiveTile([&](ActiveLetterTile& tile) {
        // Tiles laid in this turn aren't locked yet, so they still count as the player's own here.
        if (&tile.GetOwner() == &player && !tile.IsLockedOnBoard()) tiles.emplace_back(tile);
    });
    // `Random`, `First` and `Last` pick by position: without a common order, the same seed would
    // hit different tiles on the two devices.
    std::ranges::sort(tiles, {}, [](const auto& tile) { return tile->GetTile()->m_id; });
    return tiles;
}

} // namespace

Sequence BoosterAutomaticTargetStep::ExecuteStepSequence(std::shared_ptr<BoosterExecutionState> state)
{
    // Must come before `GetBoosterTargets`, which leaves out these targets if the stage asks for
    // it. The shared list stays empty until the new targets are stored below.
    m_previousTargets = std::exchange(state->targetList, {});
    // Pick the targets before waiting: the other device can't know of a tile that the player lays meanwhile.
    const bool tilesReturn = ReturnTilesToHand();
    TargetList targets = GetBoosterTargets(state->m_seed);
    if (tilesReturn) co_await Seconds(ReturnTime);
    Debug::Log("Booster Automatic target step");
    state->targetList = std::move(targets);
    GameFlow::Instance()->GetOpponentPlayer().SetBoosterTargets(state->targetList); // only a bot remembers them
    co_await NextFrame();
}

BoosterTargetStep::TargetList BoosterAutomaticTargetStep::GetBoosterTargets(int32_t seed) const
{
    std::vector<TargetList> lists = GetSelectionLists(); // the candidates
    SetSelectionOptions(lists);                          // joins the lists, unless the stage picks from each
    // Filtering comes after joining, and for vowels or consonants it also reverses the order.
    // Lists {A, E} and {O} joined and filtered for vowels become O, E, A, so `First` with a count
    // of 1 picks O.
    return GetSelectionList(FilterTargetList(std::move(lists)), seed);
}

std::vector<BoosterTargetStep::TargetList> BoosterAutomaticTargetStep::GetSelectionLists() const
{
    using enum BoosterTargetMask;
    const GameFlow& match = *GameFlow::Instance();
    const GameBoard& board = match.GetGameBoard();
    // The masks are seen from the side of whoever plays the booster. On the device where the
    // opponent's booster runs, `PlayerHand` therefore means the opponent's tiles.
    const GamePlayer& player = m_executedByLocalPlayer ? match.GetLocalPlayer() : match.GetOpponentPlayer();
    const GamePlayer& other = m_executedByLocalPlayer ? match.GetOpponentPlayer() : match.GetLocalPlayer();
    const BoosterCardManager& cards = BoosterCardManager::Of(player);
    const BoosterCardManager& otherCards = BoosterCardManager::Of(other);

    std::vector<TargetList> lists;
    // The order of these calls is the order of the lists, and so decides which targets a seed
    // picks. Changing it on one device only would make the two disagree.
    AddCandidates(lists, BoardTile, [&] { return board.FindAllTiles(); }); // only those of earlier moves
    AddCandidates(lists, PlayerHand, [&] { return GetTilesById(player); });
    AddCandidates(lists, OpponentHand, [&] { return GetTilesById(other); });
    AddCandidates(lists, EmptyBoardSlot, [&] { return board.FindAllEmptyBasicBoardTiles(); });
    AddCandidates(lists, BoardBonus, [&] { return board.FindAllBonusSquares(); });
    AddCandidates(lists, BoardWord, [&] { return board.GetAllBoardWords(); });
    AddCandidates(lists, PlayedTiles, [&] { return board.FindPlayedTiles(); }); // the pending ones
    AddCandidates(lists, BoardBlockers, [&] { return board.FindAllBoardBlockers(); });
    // New tiles, one of each letter.
    AddCandidates(lists, CreatedTile, [&] { return match.GetTileBag().GetAllTilesForCurrentLanguage(); });
    AddCandidates(lists, PlayerBoosters, [&] { return cards.GetAllBoosterCards(); });
    AddCandidates(lists, OpponentBoosters, [&] { return otherCards.GetAllBoosterCards(); });
    AddCandidates(lists, UsedPlayerBoosters, [&] {
        // Leave out this card itself. One device counts it as used before its run, the other one only afterwards.
        auto used = cards.GetBoostersPlayedSoFar();
        std::erase_if(used, [&](const auto& card) { return card->GetExecutableBooster()->m_id == m_booster->m_id; });
        return used;
    });
    AddCandidates(lists, UsedOpponentBoosters, [&] { return otherCards.GetBoostersPlayedSoFar(); });
    AddCandidates(lists, NotUsedPlayerBoosters, [&] { return cards.GetNotActivatedBoosters(); });
    AddCandidates(lists, NotUsedOpponentBoosters, [&] { return otherCards.GetNotActivatedBoosters(); });
    AddCandidates(lists, BoosterExecuting,
                  [&] { return std::vector<Ref<BoosterCard>>{cards.GetBoosterCardWithId(m_booster->m_id)}; });

    // Before the sequence has run, `m_previousTargets` is empty and nothing is left out. A list
    // that loses all its entries stays in place as an empty one and adds no picks.
    if (targetData.targetMask & IgnoreAlreadyUsedTargets)
        for (TargetList& list : lists)
            std::erase_if(list, [&](const BoosterTargetObject& target) {
                return std::ranges::find(m_previousTargets, target) != m_previousTargets.end();
            });
    return lists;
}

void BoosterAutomaticTargetStep::SetSelectionOptions(std::vector<TargetList>& lists) const
{
    // The target count holds for each list. With a count of 2 and two long lists, `And` gives four
    // targets, while the joined list gives two.
    if (targetData.targetOptions == TargetMaskOptions::And) return; // picks targets from each list
    TargetList all;
    for (const TargetList& list : lists)
        all.insert(all.end(), list.begin(), list.end());
    lists = {std::move(all)};
}

BoosterTargetStep::TargetList BoosterAutomaticTargetStep::GetSelectionList(std::vector<TargetList> lists,
                                                                           int32_t seed) const
{
    // Seeded once for all lists, so the random picks from a later list also depend on how many
    // were drawn from the earlier ones.
    Random::Seed(seed);
    TargetList picked;
    for (TargetList& list : lists) {
        // Keeps the count between 0 and the size of the list, so the iterators below stay in range
        // and nothing is drawn from an empty list. For three candidates, a count of 5 becomes 3
        // and a count of -1 becomes 0.
        const auto count = std::min(list.size(), static_cast<size_t>(std::max(targetData.targetCount, 0)));
        switch (targetData.automaticTargetType) {
        case AutomaticTargetType::First:
            picked.insert(picked.end(), list.begin(), list.begin() + count);
            break;
        case AutomaticTargetType::Last:
            // Picks from the end backwards: a count of 2 from A, B, C gives C, then B.
            picked.insert(picked.end(), list.rbegin(), list.rbegin() + count);
            break;
        case AutomaticTargetType::Random:
            for (size_t i = 0; i < count; ++i) {
                const auto pick = list.begin() + Random::Range(0, static_cast<int32_t>(list.size()));
                picked.push_back(std::move(*pick));
                // Removing the entry keeps it from being drawn twice and shrinks the next range:
                // five candidates, then four, then three.
                list.erase(pick);
            }
            break;
        // Ignores the target count.
        case AutomaticTargetType::All:
            picked.insert(picked.end(), list.begin(), list.end());
            break;
        case AutomaticTargetType::Next: // picks nothing; no booster uses it
            break;
        }
    }
    return picked;
}
