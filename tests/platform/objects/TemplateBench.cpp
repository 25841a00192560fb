#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"

#include <benchmark/benchmark.h>

// Copies 30 objects into the scene, in the mix of a popup: panels, texts, buttons. That should take less than 50
// microseconds, without the copies' destruction.
static void InstantiateThirtyObjects(benchmark::State& state)
{
    World world;
    SceneObject& original = SceneObject::Create("popup");
    original.SetActive(false);
    SceneObject* parent = &original;
    for (int i = 1; i < 30; ++i) {
        SceneObject& object = SceneObject::Create("part " + std::to_string(i), parent);
        if (i % 3 == 0) {
            object.AddComponent<SlicedSprite>().SetSprite("button_small");
            object.AddComponent<BoxCollider>();
            object.AddComponent<ClickableItem>();
        } else if (i % 3 == 1) {
            object.AddComponent<Sprite>().SetSprite("square");
        } else {
            object.AddComponent<TextMesh>().SetText("A short text");
        }
        if (i % 6 == 0) parent = &object; // the tree is a few levels deep
    }
    original.SetActive(true); // so that the copies wake

    int copies = 0;
    for (auto _ : state) {
        SceneObject& copy = SceneObject::Instantiate(original);
        state.PauseTiming();
        copy.Destroy();
        if (++copies % 50 == 0) world.Step(); // frees the memory of the destroyed copies
        state.ResumeTiming();
    }
}
BENCHMARK(InstantiateThirtyObjects)->Unit(benchmark::kMicrosecond);
