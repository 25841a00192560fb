#include "platform/drawing/DrawList.h"
#include "tests/support/Allocations.h"
#include "tests/support/TilesOfTest.h"

#include <benchmark/benchmark.h>

// Drags a tile over a full board. This should allocate no memory, and need only a few draw calls for all tiles.
static void DraggedTile(benchmark::State& state)
{
    TilesOfTest table;
    MatchOfTest& match = table.match;
    for (int x = 0; x < 9; ++x)
        for (int y = 1; y < 9; ++y)
            match.LayLocked(x, y, 'A' + x + y);
    for (const char letter : std::string("BOATSIE"))
        match.Deal(letter);
    for (int i = 0; i < 7; ++i)
        table.DealToOpponent('A');
    match.board.ClearHighlights();
    match.board.GetSquare(4, 4).HideBonusSquare(); // its animation would count, too
    match.world.Run(1);

    DrawList list;
    int frames = 0;
    const auto frame = [&] {
        const auto angle = static_cast<float>(++frames) / 20;
        Touch::Move(300 * std::cos(angle), 300 * std::sin(angle));
        match.world.Step();
        list.Collect(*Camera::Main());
    };
    table.Press(*match.hand.GetAtIndex(3));
    for (int i = 0; i < 200; ++i) // lets buffers grow to their final size
        frame();

    constexpr int CheckedFrames = 100;
    CheckAllocationsAndMeasure(state, CheckedFrames, frame);
    state.counters["draw calls"] = static_cast<double>(list.Calls().size());
}
BENCHMARK(DraggedTile)->Unit(benchmark::kMicrosecond);
