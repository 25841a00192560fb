#include "boosters/BoosterExecutor.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "match/state/ExecutableBooster.h"
#include "platform/log/Log.h"
#include "services/boosters/BoosterLoader.h"
#include "tests/bots/BotMatch.h"

#include <benchmark/benchmark.h>

#include <algorithm>

// Measures what a card is worth: by how many points it improves its player's lead in the middle of a match. The lead is
// the difference between the scores, plus what a good move would score for the player, minus what a good move would
// score for the other player. Targets are chosen at random. Cards that change the timer, other cards or what the
// players can see have no effect on this value.

namespace {

class CardMeasurement : public Object {
public:
    CardMeasurement(BotMatch& match, std::string card) : m_client(match.client), m_card(std::move(card))
    {
        m_client.onOwnTurn = [this] {
            if (++m_turn < 4) // measures in the client's fourth turn
                m_client.PlayWord();
            else
                m_client.flow->StartSequence([this] { return PlayCard(); });
        };
        for (double time = 0; time < 600 && !m_isDone && !m_client.isOver; time += 0.05)
            m_client.Step(0.05);
    }

    std::optional<double> worth; // in points; none if the card couldn't be played

private:
    Sequence PlayCard()
    {
        const GameFlow& match = *m_client.flow;
        // The card is the bot's, though this is the client's turn.
        GamePlayer &playing = match.GetOpponentPlayer(), &other = match.GetLocalPlayer();
        const auto record = BoosterCardManager::Of(playing)
                                .CreateBooster(BoosterLoader::Instance()->GetBoosterWithName(m_card))
                                .GetExecutableBooster();
        record->m_seed = 1;
        for (const BoosterStage& stage : record->GetBooster()->boosterEvents[0].eventStages)
            if (stage.target.targetType == BoosterTargetType::UserSelected)
                ChooseTargets(stage.target, playing, record->m_targets);
        double before = 0, after = 0;
        co_await m_client.flow->StartSequence(MeasureLead(playing, other, before));
        if (BoosterExecutor::Of(match).CanBoosterBeExecuted(record)) {
            // As if the card came from another device: it then keeps the targets that were chosen above.
            BoosterExecutor::Of(match).ExecuteBooster(record, BoosterEventType::OnActivete,
                                                      /*executedByLocalPlayer=*/false, /*executedByBot=*/false);
            co_await Until([&] { return !BoosterExecutor::Of(match).IsBoosterExecuting(); });
            co_await m_client.flow->StartSequence(MeasureLead(playing, other, after));
            worth = after - before;
        }
        m_isDone = true;
    }

    static void ChooseTargets(const BoosterTarget& target, const GamePlayer& playing,
                              std::vector<BoosterTargetObject>& chosen)
    {
        const GameFlow& match = *GameFlow::Instance();
        if (target.targetMask & BoosterTargetMask::CreatedTile) {
            constexpr int32_t NoId = -1;
            auto letter = std::make_shared<Tile>(u'E', /*score=*/1, NoId, playing.GetUserId());
            match.GetTileBag().GiveTileAnId(*letter);
            chosen.emplace_back(letter);
            return;
        }
        const auto pick = [&](auto candidates) {
            const bool isAnyNumberAllowed = target.targetCount < 1;
            for (int i = isAnyNumberAllowed ? 3 : target.targetCount; i > 0; --i) {
                const auto picked = ::Random::Pick(candidates);
                std::erase(candidates, picked);
                chosen.emplace_back(picked);
            }
        };
        if (target.targetMask & BoosterTargetMask::PlayerHand)
            pick(playing.GetPlayerHand().GetAllActiveLetterTiles());
        else
            pick(match.GetGameBoard().FindAllEmptyBasicBoardTiles());
    }

    Sequence MeasureLead(GamePlayer& playing, GamePlayer& other, double& lead)
    {
        lead = playing.GetScore() - other.GetScore();
        for (const auto& [player, sign] : {std::pair{&playing, 1}, {&other, -1}}) {
            bool isFound = false;
            WordSolutionFinder::Instance()->FindSolutions(
                m_client.flow->GetGameBoard(),
                [&, sign = sign](std::vector<FoundSolution> moves) {
                    lead += sign * ScoreOfGoodMove(std::move(moves));
                    isFound = true;
                },
                player->GetPlayerHand());
            co_await Until([&] { return isFound; });
        }
    }

    // Returns the score of a move that is better than nine of ten others.
    static double ScoreOfGoodMove(std::vector<FoundSolution> moves)
    {
        if (moves.empty()) return 0;
        const auto scoreOf = [](const FoundSolution& move) { return move.GetExpectedMoveResult()->GetScore(); };
        const auto good = moves.begin() + static_cast<std::ptrdiff_t>(moves.size() * 9 / 10);
        std::ranges::nth_element(moves, good, {}, scoreOf);
        return scoreOf(*good);
    }

    MatchClient& m_client;
    const std::string m_card;
    int m_turn = 0;
    bool m_isDone = false;
};

void Measure(benchmark::State& state, const std::string& card)
{
    double sum = 0, count = 0;
    int seed = 0;
    const Log::Capture log;
    for (auto _ : state) {
        BotMatch match(*AIBehaviour::Load("gardener"), ++seed);
        if (const auto worth = CardMeasurement(match, card).worth) {
            sum += *worth;
            ++count;
        }
    }
    state.counters["points"] = count > 0 ? sum / count : 0;
    state.counters["matches"] = count;
    state.counters["cost"] = Booster::Load(card)->manaCost;
}

// Registers the benchmarks before `main` runs.
const int s_registered = [] {
    for (const char* card :
         {"spark",     "twin",        "tide",        "new_hand",      "first_aid", "boulder",    "cold_snap",
          "whirlpool", "lucky_dice",  "trade_winds", "beacon",        "ember",     "rusty_lock", "deep_pockets",
          "fog",       "meteor",      "sunrise",     "crown",         "harvest",   "bonus_rain", "discard",
          "any_tile",  "the_gambler", "rock_n_roll", "bonus_shuffle", "the_rock",  "magic_tile"})
        benchmark::RegisterBenchmark((std::string("Card/") + card).c_str(), Measure, card)->Iterations(40);
    return 0;
}();

} // namespace
