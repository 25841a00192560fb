#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"
#include "words/Dictionary.h"
#include "words/TWRandom.h"
#include "words/solver/FastSolverThread.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <string>
#include <vector>

// Measures how fast dictionaries are loaded and moves are found, with word lists of up to 15 letters a word.

namespace {

// Loads a dictionary with words of up to 15 letters, which the build makes for this benchmark only.
void Load(Dictionary& dictionary, const std::string& name)
{
    const auto folder = Resources::Folder();
    Resources::SetFolder(folder.parent_path() / "long_words");
    dictionary.LoadDictionary(name, /*loadSolverWordList=*/true);
    Resources::SetFolder(folder);
}

struct Position {
    Grid<SimpleBoardSquare> board{15, 15};
    std::vector<std::shared_ptr<Tile>> hand;
};

// Makes boards as in the middle of a match: half of the bag was drawn, and played in moves that the solver found.
std::vector<Position> MakePositions(const Dictionary& dictionary, int count)
{
    constexpr std::u16string_view tiles =
        u"AAAAAAAAABBCCCDDDDEEEEEEEEEEEEEEEFFGGHHIIIIIIIIJKLLLLLMMNNNNNNOOOOOOOPPQRRRRRRR"
        u"SSSSSSSTTTTTTUUUVWXYZ";
    std::vector<Position> positions;
    for (int seed = 0; seed < count; ++seed) {
        TWRandom random(seed);
        std::u16string bag(tiles);
        random.Shuffle(bag);
        Position position;
        position.board(7, 7).m_startSquare = true;
        int id = 0;
        while (true) {
            while (position.hand.size() < 7) {
                constexpr int64_t NoOwner = 0;
                position.hand.push_back(std::make_shared<Tile>(bag.back(), /*score=*/1, id++, NoOwner));
                bag.pop_back();
            }
            if (bag.size() <= tiles.size() / 2) break;
            Solver::FastSolverThread solver(position.board, position.hand, dictionary.GetLetterGraph(),
                                            dictionary.GetWordListCache());
            solver.FindSolutions();
            if (solver.GetSolutions().empty()) break;
            const auto& move = solver.GetSolutions()[random.NextInt(static_cast<int>(solver.GetSolutions().size()))];
            for (int i = 0; i < move.GetNumTilesToUse(); ++i) {
                const auto& [tileId, x, y, hasCrossingWord] = move.GetMoveAtIndex(i);
                const auto tile = std::find_if(position.hand.begin(), position.hand.end(),
                                               [&](const auto& tile) { return tile->m_id == tileId; });
                position.board(x, y).m_filled = position.board(x, y).m_locked = true;
                position.board(x, y).m_filledWith = *tile;
                position.hand.erase(tile);
            }
        }
        positions.push_back(std::move(position));
    }
    return positions;
}

void LoadDictionary(benchmark::State& state, const char* name)
{
    Debug::SetProduction(true); // as players have it: without debug logs
    World world;
    auto& dictionary = SceneObject::Create("dictionary").AddComponent<Dictionary>();
    for (auto _ : state)
        Load(dictionary, name);
    Debug::SetProduction(false);
}
BENCHMARK_CAPTURE(LoadDictionary, English, "en")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LoadDictionary, Swedish, "sv")->Unit(benchmark::kMillisecond);

// Solves every position once a round. The counters in "us" are the microseconds for one position.
void FindMoves(benchmark::State& state)
{
    Debug::SetProduction(true);
    World world;
    auto& dictionary = SceneObject::Create("dictionary").AddComponent<Dictionary>();
    Load(dictionary, "en");
    const auto positions = MakePositions(dictionary, 200);
    std::vector<double> times;
    size_t moves = 0;
    for (auto _ : state)
        for (const auto& position : positions) {
            const auto start = std::chrono::steady_clock::now();
            Solver::FastSolverThread solver(position.board, position.hand, dictionary.GetLetterGraph(),
                                            dictionary.GetWordListCache());
            solver.FindSolutions();
            times.push_back(
                std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count());
            moves += solver.GetSolutions().size();
        }
    Debug::SetProduction(false);

    std::sort(times.begin(), times.end());
    state.counters["median_us"] = times[times.size() / 2];
    state.counters["p90_us"] = times[times.size() * 9 / 10];
    state.counters["moves"] = static_cast<double>(moves) / static_cast<double>(times.size());
}
BENCHMARK(FindMoves)->Unit(benchmark::kMillisecond);

} // namespace
