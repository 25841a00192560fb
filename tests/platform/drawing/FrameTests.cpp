#include "platform/drawing/Camera.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"

#include <gtest/gtest.h>
#include <sanitizer/allocator_interface.h>

namespace {

// Counts only this thread's allocations: the hook that counts can't be removed, and later tests have several threads.
thread_local int s_allocations = 0;

} // namespace

TEST(Frame, AllocatesNoMemoryWhileNothingChanges)
{
    World world;
    const Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
    SceneObject::Create("sprite").AddComponent<Sprite>().SetSprite("square");
    TextMesh& text = SceneObject::Create("text").AddComponent<TextMesh>();
    text.SetText("Tarnwick");
    text.StartSequence([]() -> Sequence { co_await Seconds(1000); }); // waits in every frame of the test
    DrawList list;
    const auto frame = [&] {
        world.Step();
        list.Collect(camera);
    };
    for (int i = 0; i < 3; ++i) // the first frames still allocate
        frame();

    ASSERT_TRUE(__sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { ++s_allocations; },
                                                          [](const volatile void*) {}));
    const int before = s_allocations;
    frame();
    EXPECT_EQ(s_allocations - before, 0) << "a frame without changes allocates memory";
}
