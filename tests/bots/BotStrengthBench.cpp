#include "platform/log/Log.h"
#include "services/bots/RandomNumberGenerator.h"
#include "tests/bots/BotMatch.h"
#include "words/WordList.h"

#include <benchmark/benchmark.h>

#include <cmath>

// How strong the bots are: whole matches against a person of some practice, who lays common words of some 15 points.
// A row is a bot; the gentle ones come first.

namespace {

class Person {
public:
    explicit Person(MatchClient& client) : m_client(client)
    {
        client.onOwnTurn = [this] {
            WordSolutionFinder::Instance()->FindSolutions(
                m_client.flow->GetGameBoard(), [this](const std::vector<FoundSolution>& moves) { Play(moves); },
                m_client.flow->GetLocalPlayer().GetPlayerHand());
        };
    }

private:
    void Play(const std::vector<FoundSolution>& moves)
    {
        const auto aim = RandomNumberGenerator::Normal(15, 6);
        const FoundSolution* closest = nullptr;
        const auto distance = [&](const FoundSolution& move) {
            const MoveResultSimple& result = *move.GetExpectedMoveResult();
            return std::abs(static_cast<float>(result.GetScore()) - aim) +
                   (m_words.ContainsWord(result.GetWord()) ? 0 : 1000);
        };
        for (const FoundSolution& move : moves)
            if (!closest || distance(move) < distance(*closest)) closest = &move;
        if (closest) Lay(*m_client.flow, *closest);
        m_client.flow->SubmitLocalPlayer(m_client.id, false);
    }

    MatchClient& m_client;
    WordList m_words = WordList::Load(Language::en, "en");
};

void Measure(benchmark::State& state, const std::string& bot, int tournamentWins)
{
    double points = 0, letters = 0, words = 0, seconds = 0, turns = 0, won = 0, matches = 0;
    const Log::Capture log;
    for (auto _ : state) {
        BotMatch match(*AIBehaviour::Load(bot), static_cast<int>(matches), Language::en, tournamentWins);
        Person person(match.client);
        match.Play();
        for (const BotMatch::Move& move : match.moves) {
            if (move.isOwn) continue;
            ++turns;
            points += move.score;
            seconds += move.time;
            words += !move.word.empty();
            letters += static_cast<double>(move.word.size());
        }
        const GameFlow& flow = *match.client.flow;
        won += flow.GetOpponentPlayer().GetScore() > flow.GetLocalPlayer().GetScore();
        ++matches;
    }
    state.counters["points"] = points / turns;
    state.counters["letters"] = letters / words;
    state.counters["seconds"] = seconds / turns;
    state.counters["won"] = won / matches;
}

const int s_registered = [] {
    for (const char* bot : {"second_match", "third_match", "beachcomber", "gardener", "ferryman", "lamplighter",
                            "miller", "cartographer", "harbour_master", "storm_caller", "goldsmith", "corsair"})
        benchmark::RegisterBenchmark((std::string("Bot/") + bot).c_str(), Measure, bot, -1)->Iterations(60);
    for (const int wins : {0, 5, 9, 11})
        benchmark::RegisterBenchmark(("Bot/tournament_after_wins:" + std::to_string(wins)).c_str(), Measure, "miller",
                                     wins)
            ->Iterations(60);
    return 0;
}();

} // namespace
