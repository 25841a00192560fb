#include "platform/drawing/Camera.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/Gpu.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/drawing/Trail.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"
#include "tests/support/Allocations.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

size_t Allocations = 0; // read by `CheckAllocationsAndMeasure`, in all benchmarks of the program

namespace {

// Adds 500 objects that don't move, as many as a full screen has: sprites, panels and texts.
void FillScreen()
{
    SceneObject& scene = SceneObject::Create("scene");
    scene.AddComponent<Sprite>().SetSprite("scenery_match");
    for (int i = 0; i < 500; ++i) {
        SceneObject& object = SceneObject::Create("object", &scene);
        object.GetTransform().SetLocalPosition({i % 20 * 36 - 340, i / 20 * 50 - 600, -1});
        if (i % 5 == 0) {
            TextMesh& text = object.AddComponent<TextMesh>();
            text.SetText("Ab^CFFCB52FF12"); // shows "Ab12", with the "12" in another colour
        } else if (i % 5 == 1) {
            SlicedSprite& panel = object.AddComponent<SlicedSprite>();
            panel.SetSprite("button_tool");
        } else {
            object.AddComponent<Sprite>().SetSprite("square");
        }
    }
}

} // namespace

void* operator new(size_t size)
{
    ++Allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

// Measures a step of the world and the draw list for a screen on which nothing changes. Such a frame allocates nothing.
static void FrameAtRest(benchmark::State& state)
{
    World world;
    const Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
    FillScreen();
    DrawList list;
    const auto frame = [&] {
        world.Step();
        list.Collect(camera);
    };
    for (int i = 0; i < 3; ++i) // the first frames still allocate
        frame();

    constexpr int FramesCheckedForAllocations = 1;
    CheckAllocationsAndMeasure(state, FramesCheckedForAllocations, frame);
    state.counters["draw calls"] = static_cast<double>(list.Calls().size());
}
BENCHMARK(FrameAtRest)->Unit(benchmark::kMicrosecond);

// Measures the same for objects that move. Running tweens, clips, particles and trails allocate nothing either.
static void FrameInMotion(benchmark::State& state)
{
    World world;
    const Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
    for (int i = 0; i < 100; ++i) {
        SceneObject& object = SceneObject::Create("object");
        Sprite& sprite = object.AddComponent<Sprite>();
        sprite.SetSprite("tile_own");
        constexpr float Endless = 1e6f; // seconds
        constexpr float FarAway = 1e6f; // so that the object moves in every frame
        MoveAlong(object.GetTransform(), {{100, 500, 0}, {-200, FarAway, 0}}, Endless);
        ShakeRotation(object.GetTransform(), Endless, {0, 0, 5});
        ColorTo(sprite, Color::Hex(0xFFCB52), Endless);
        if (i % 10 == 0) {
            SceneObject& flame = SceneObject::Create("flame", &object);
            flame.AddComponent<ClipPlayer>().Play("flicker");
            ParticleSystem& sparks = flame.AddComponent<ParticleSystem>();
            sparks.SetSprite("dot");
            sparks.Play();
            flame.AddComponent<Trail>();
        }
    }
    DrawList list;
    const auto frame = [&] {
        world.Step();
        list.Collect(camera);
    };
    for (int i = 0; i < 200; ++i) // until there are as many particles as there will ever be
        frame();

    constexpr int FramesCheckedForAllocations = 100;
    CheckAllocationsAndMeasure(state, FramesCheckedForAllocations, frame);
}
BENCHMARK(FrameInMotion)->Unit(benchmark::kMicrosecond);

// Measures a frame of the full screen with its drawing, by the GPU or, on a machine without one, by the processor.
static void DrawnFrame(benchmark::State& state)
{
    World world;
    SceneObject::Create("camera").AddComponent<Camera>();
    FillScreen();
    Screen::DrawOffscreen();
    Gpu* gpu = Screen::GetGpu();
    if (!gpu) return state.SkipWithError("there is no OpenGL ES 3");
    Texture target(750, 1334);
    for (auto _ : state) {
        world.Step();
        gpu->DrawScreen(target);
        gpu->Finish();
    }
}
BENCHMARK(DrawnFrame)->Unit(benchmark::kMillisecond)->UseRealTime();
