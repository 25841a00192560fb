/*
 * Times the processor's work for a frame in which each sprite gets a new place and depth. The
 * scene is built once, before the timed loop, and the same draw list is filled again in each
 * round.
 */
#include "platform/drawing/Camera.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/Sprite.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"

#include <benchmark/benchmark.h>

#include <cmath>

// Measures a frame with 2,000 moving sprites, without the GPU: moving them, a step of the world, and the draw list.
static void MovingSprites(benchmark::State& state)
{
    World world;
    Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
    std::vector<Transform*> sprites;
    for (int i = 0; i < 2000; ++i) {
        SceneObject& object = SceneObject::Create("sprite");
        object.AddComponent<Sprite>().SetSprite(i % 2 ? "tile_own" : "flame");
        sprites.push_back(&object.GetTransform());
    }

    DrawList list;
    float time = 0;
    for (auto _ : state) {
        time += 0.02f;
        for (size_t i = 0; i < sprites.size(); ++i) {
            // The index spreads the sprites along the path and, as z, puts each one unit behind
            // the one before, so neighbours in depth show different pictures.
            const float phase = time + static_cast<float>(i);
            sprites[i]->SetLocalPosition({300 * std::sin(phase), 600 * std::cos(phase * 0.7f), phase});
        }
        world.Step();
        list.Collect(camera);
        // Keeps the compiler from dropping work whose result isn't used.
        benchmark::DoNotOptimize(list.Vertices().data());
    }
    state.counters["draw calls"] = static_cast<double>(list.Calls().size());
    // A sprite has four vertices.
    state.counters["sprites"] = static_cast<double>(list.Vertices().size() / 4);
}
BENCHMARK(MovingSprites)->Unit(benchmark::kMicrosecond);
