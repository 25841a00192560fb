/*
 * Lets particle systems and trails run in a World and checks where and how many quads they draw.
 * Quads collects what the camera would draw and reduces each quad to its middle, so the tests see
 * the drawn result and not the inner state. It can't tell one source from another, so anything
 * else that draws has to be disabled first. The last test saves a picture for people to look at,
 * and checks only that the file exists.
 */
#include "platform/drawing/Camera.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Trail.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"

#include <gtest/gtest.h>

namespace {

class ParticleTest : public testing::Test {
protected:
    World world;
    Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
    SceneObject& object = SceneObject::Create("flame");

    // The middles of the quads that are drawn.
    std::vector<Vector3> Quads()
    {
        DrawList list;
        list.Collect(camera);
        std::vector<Vector3> middles;
        // Each quad has four vertices, and the first and third are opposite corners, whose mean is
        // the middle. Adding 3 to the index, instead of subtracting it from the size, keeps an
        // empty list from wrapping round to a huge number.
        for (size_t i = 0; i + 3 < list.Vertices().size(); i += 4)
            middles.push_back((list.Vertices()[i].position + list.Vertices()[i + 2].position) * 0.5f);
        return middles;
    }
};

using TrailTest = ParticleTest;

} // namespace

TEST_F(ParticleTest, LiveOnWhenTheSystemStops)
{
    ParticleSystem& system = object.AddComponent<ParticleSystem>();
    system.SetSprite("dot");
    system.SetRate(50);
    system.SetLifetime({0.5f, 0.5f});
    world.Run(0.5);
    // Time has passed, but without Play no particle may appear.
    EXPECT_FALSE(system.IsAlive());
    system.Play();
    world.Run(2);
    // 50 particles a second that live for half a second make 50 * 0.5 = 25 at any time.
    EXPECT_NEAR(static_cast<double>(system.GetCount()), 25, 1)
        << "each particle lives for half a second, but there aren't as many as appear in that time";
    EXPECT_EQ(Quads().size(), system.GetCount());

    system.Stop();
    world.Run(0.25);
    EXPECT_NEAR(static_cast<double>(system.GetCount()), 12, 2) << "not half of the particles are still alive";
    // 0.55 seconds have now passed since Stop, more than the lifetime of the last particle.
    world.Run(0.3);
    EXPECT_FALSE(system.IsAlive());
}

TEST_F(ParticleTest, AreSpreadAlongTheWayOfTheObject)
{
    ParticleSystem& system = object.AddComponent<ParticleSystem>();
    system.SetSprite("dot");
    system.SetRate(100);
    system.SetLifetime({5, 5});
    system.Play();
    object.GetTransform().SetLocalPosition({100, 0, 0}); // before its first frame
    world.Step(0.1);
    for (const Vector3 particle : Quads())
        EXPECT_NEAR(particle.x, 100, 1) << "a particle appeared where the object was before the system's first frame";
    object.GetTransform().SetLocalPosition({200, 0, 0});
    world.Step(0.1);
    const std::vector<Vector3> particles = Quads();
    ASSERT_GE(particles.size(), 19u);              // ten in each frame of a tenth of a second, give or take one
    // Older particles come first, so the second frame begins at about index 10. Index 10 is
    // expected at x = 110 and index 11 at 120; the tolerance of 11 allows for a count that is off
    // by one.
    for (size_t i = 10; i < particles.size(); ++i) // ten particles on the 100 units between x = 100 and 200
        EXPECT_NEAR(particles[i].x, 110 + 10 * (static_cast<float>(i) - 10), 11)
            << "the particles of one long frame aren't spread evenly";
}

TEST_F(ParticleTest, AppearOnTheSurfaceOfAMesh)
{
    MeshRenderer& surface = SceneObject::Create("back").AddComponent<MeshRenderer>();
    surface.GetTransform().SetLocalPosition({500, 0, 0});
    // A small triangle, and a large one from x = 50 on.
    surface.GetMesh().positions = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}, {50, 0, 0}, {50, 100, 0}, {150, 0, 0}};
    // The areas are 0.5 and 100 * 100 / 2 = 5000. If particles were shared out by triangle and not
    // by area, about half would land on the small one.
    surface.GetMesh().triangles = {0, 1, 2, 3, 4, 5};
    ParticleSystem& system = object.AddComponent<ParticleSystem>();
    system.SetSprite("dot");
    system.SetRate(1000);
    system.SetSurface(&surface);
    system.Play();
    world.Step(0.1);
    surface.SetEnabled(false); // so that `Quads` has only the particles
    int onLarge = 0;
    for (const Vector3 particle : Quads()) {
        // The mesh lies at x = 500, so this gives the position within it. The slanted side of the
        // large triangle is where x - 50 + y = 100, and 101 adds the margin of one unit.
        const Vector3 local = particle - Vector3(500, 0, 0);
        // Within the larger triangle, or at most a unit beside it.
        onLarge += local.x > 49 && local.y > -1 && local.x - 50 + local.y < 101;
    }
    EXPECT_GE(onLarge, 98) << "of 100 particles, too many have appeared outside the larger triangle";
}

TEST_F(TrailTest, FollowsItsObjectFadesAndCanBeCleared)
{
    Trail& trail = object.AddComponent<Trail>();
    trail.SetLifetime(0.5f);
    MoveTo(object.GetTransform(), {600, 0, 0}, 1, Ease::Linear);
    world.Run(0.9);
    const Bounds bounds = trail.GetBounds();
    EXPECT_NEAR(bounds.max.x, 540, 1); // where the object is now; half a second ago it was at 240
    std::vector<Vector3> quads = Quads();
    // An assertion, because the first element of an empty list mustn't be read below.
    ASSERT_GT(quads.size(), 20u);
    EXPECT_NEAR(quads.front().x, 245, 10) << "the trail isn't as long as the way of the last half second";

    object.GetTransform().SetLocalPosition({0, 300, 0});
    trail.Clear();
    // The movement to x = 600 still has a tenth of a second left, and would pull the object back
    // and draw a new streak.
    KillTweens(object);
    world.Step();
    EXPECT_TRUE(Quads().empty()) << "a jump has left a streak, though the trail was cleared";
    MoveTo(object.GetTransform(), {100, 300, 0}, 0.1f);
    world.Run(0.2);
    EXPECT_FALSE(Quads().empty());
    // The object has stood still for 0.7 seconds by the end of this, longer than the trail's
    // lifetime of 0.5.
    world.Run(0.6);
    EXPECT_TRUE(Quads().empty());
}

// Draws the authored particle systems, and a trail: build/screens/particles.png.
TEST_F(ParticleTest, AreDrawnOnTheScreen)
{
    const auto play = [&](std::string_view name, Vector3 position) {
        SceneObject& system = SceneObject::Instantiate(name);
        system.GetTransform().SetLocalPosition(position);
        system.GetComponent<ParticleSystem>()->Play();
    };
    play("sparks", {-200, 300, 0});
    play("smoke", {0, 300, 0});
    play("dust", {200, 300, 0});
    Trail& trail = object.AddComponent<Trail>();
    trail.SetWidth(40);
    // The colours and the alpha have keys of their own, each from 0 to 1 along the trail.
    trail.SetColors({{{0, Color::Hex(0xFFCB52)}, {1, Color::Hex(0xFF6B78)}}, {{0, 1}, {1, 0}}}); // fades out
    object.GetTransform().SetLocalPosition({-300, -300, 0});
    MoveAlong(object.GetTransform(), {{0, 0, 0}, {250, -300, 0}}, 0.6f, Ease::Linear);
    // Stops during the movement of 0.6 seconds, while the trail is still there to be drawn.
    world.Run(0.35);
    EXPECT_TRUE(std::filesystem::exists(Screen::Save("particles")));
}
