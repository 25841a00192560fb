#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/objects/World.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

class TweenTest : public testing::Test {
protected:
    World world;
    SceneObject& object = SceneObject::Create("tile");
    Transform& transform = object.GetTransform();

    float X() const { return transform.GetLocalPosition().x; }
    // Returns the object's position after each of the next tenths of a second.
    std::vector<Vector3> RecordPositions(int tenths)
    {
        std::vector<Vector3> positions;
        for (int i = 0; i < tenths; ++i) {
            world.Step(0.1);
            positions.push_back(transform.GetLocalPosition());
        }
        return positions;
    }
};

// Owns the sequences and handlers of the tests, and keeps their notes.
class Actor : public Component {
public:
    std::vector<std::string> notes;
    void Note() { notes.push_back("note"); }
    PUBLISH(Actor, Component)
};
REGISTER_COMPONENT(Actor)

bool IsNear(Vector3 a, Vector3 b) { return glm::length(a - b) < 1e-2f; }

} // namespace

TEST(Ease, LeadsFrom0To1)
{
    for (int i = 0; i <= static_cast<int>(Ease::InOutBounce); ++i) {
        const Ease ease = static_cast<Ease>(i);
        for (const Elastic elastic : {Elastic(), Elastic{.amplitude = 1.5f, .period = 0.5f}}) {
            constexpr float Duration = 2;
            EXPECT_NEAR(EaseAt(ease, 1e-5f, Duration, elastic), 0, 1e-3) << EnumeratorName(ease);
            EXPECT_NEAR(EaseAt(ease, 1 - 1e-5f, Duration, elastic), 1, 2e-3) << EnumeratorName(ease);
        }
    }
    const struct {
        Ease ease;
        float at, value;
    } cases[] = {
        {Ease::Linear, 0.3f, 0.3f},         {Ease::InQuad, 0.5f, 0.25f},      {Ease::OutQuad, 0.5f, 0.75f},
        {Ease::InOutCubic, 0.25f, 0.0625f}, {Ease::OutQuint, 0.5f, 0.96875f}, {Ease::OutExpo, 0.5f, 0.96875f},
        {Ease::InOutSine, 0.25f, 0.1464f},  {Ease::InBack, 0.5f, -0.0877f},   {Ease::OutBounce, 0.5f, 0.7656f},
        {Ease::OutElastic, 0.075f, 1.0f}, // a swing takes 0.3 of the duration, and reaches 1 after its first quarter
    };
    for (const auto& [ease, at, value] : cases)
        EXPECT_NEAR(EaseAt(ease, at), value, 1e-3) << EnumeratorName(ease);
}

TEST_F(TweenTest, StartsWhereItsTargetIsAfterTheDelayAndEndsExactlyAtItsGoal)
{
    int completed = 0;
    const Tween tween =
        MoveLocalTo(transform, {10, 0, 0}, 1, Ease::Linear).SetDelay(0.5f).OnComplete([&] { ++completed; });
    world.Run(0.25);
    transform.SetLocalPosition({-10, 0, 0});
    world.Run(0.75);
    EXPECT_NEAR(X(), 0, 0.01); // half-way from -10 to 10
    EXPECT_TRUE(tween.IsRunning());
    world.Run(0.5);
    EXPECT_EQ(X(), 10);
    EXPECT_FALSE(tween.IsRunning());
    EXPECT_EQ(completed, 1);
}

TEST_F(TweenTest, EndsWhenItsTargetIsDestroyedOrWhenKilled)
{
    Ref<SceneObject> other = SceneObject::Create("other");
    Actor& actor = object.AddComponent<Actor>();
    const Tween withoutTarget = MoveTo(other->GetTransform(), {5, 0, 0}, 1).OnComplete(&actor, &Actor::Note);
    other->Destroy();
    EXPECT_FALSE(withoutTarget.IsRunning());

    MoveTo(transform, Axis::X, 5, 1).OnComplete(&actor, &Actor::Note);
    const Tween scaled = ScaleTo(transform, 3, 1);
    world.Run(0.5);
    const float reached = X();
    KillTweens(transform);
    EXPECT_FALSE(scaled.IsRunning());
    world.Run(1);
    EXPECT_EQ(X(), reached);
    EXPECT_TRUE(actor.notes.empty()) << "a killed tween called its OnComplete";

    MoveTo(transform, {7, 0, 0}, 1).OnComplete(&actor, [&] {
        actor.Note();
        CompleteTweens(object); // mustn't complete the same tween again
    });
    CompleteTweens(object);
    EXPECT_EQ(X(), 7);
    EXPECT_EQ(actor.notes.size(), 1u);
}

TEST_F(TweenTest, KeepsTheOrderOfASequenceAtAnyFrameRate)
{
    Actor& actor = object.AddComponent<Actor>();
    for (const double frame : {1.0 / 60, 0.35, 5.0}) {
        transform.SetLocalPosition({0, 0, 0});
        const Tween sequence = TweenSequence(actor)
                                   .Append(MoveBy(transform, {1, 0, 0}, 0.5f))
                                   .Join(ScaleTo(transform, 2, 0.2f))
                                   .AppendCallback([&] { actor.notes.push_back(X() == 1 ? "moved" : "early"); })
                                   .AppendInterval(0.3f)
                                   .Append(MoveLocalTo(transform, {4, 0, 0}, 0.2f))
                                   .OnComplete([&] { actor.notes.push_back("end"); });
        int frames = 0;
        for (; sequence.IsRunning(); ++frames)
            world.Step(frame);
        constexpr double Duration = 0.5 + 0.3 + 0.2, RoundingError = 1e-6;
        EXPECT_EQ(frames, std::ceil(Duration / frame - RoundingError)) << "the sequence doesn't take one second";
        EXPECT_EQ(X(), 4);
        EXPECT_EQ(std::exchange(actor.notes, {}), (std::vector<std::string>{"moved", "end"}))
            << "with frames of " << frame << " seconds";
    }

    TweenSequence completed(actor);
    completed.Append(MoveLocalTo(transform, {1, 0, 0}, 1)).AppendCallback([&] { actor.Note(); });
    completed.Complete();
    EXPECT_EQ(X(), 1);
    EXPECT_EQ(actor.notes.size(), 1u);
}

TEST_F(TweenTest, CanBeAwaited)
{
    Actor& actor = object.AddComponent<Actor>();
    double ended = 0;
    const double start = Time::Now();
    actor.StartSequence([&]() -> Sequence {
        const Tween first = MoveTo(transform, {1, 0, 0}, 0.5f);
        co_await first;
        co_await first; // has ended, so this doesn't wait
        co_await MoveTo(transform, {2, 0, 0}, 0.25f).SetEase(Ease::OutElastic, {.amplitude = 1.5f, .period = 0.5f});
        ended = Time::Now() - start;
    });
    world.Run(2);
    EXPECT_NEAR(ended, 0.75, 1e-6);
}

TEST_F(TweenTest, AddsUpWithOthersThatMoveTheSameObject)
{
    MoveBy(transform, {10, 0, 0}, 1);
    MoveBy(transform, {0, 5, 0}, 0.5f, Ease::OutBack);
    MoveBy(transform, {-3, 0, 0}, 0.7f);
    MoveLocalTo(transform, Axis::Z, 2, 0.3f);
    world.Run(1);
    EXPECT_TRUE(IsNear(transform.GetLocalPosition(), {7, 5, 2}));
}

TEST_F(TweenTest, RotatesTheShortestWayOrByMoreThanACircle)
{
    transform.SetLocalEulerAngles({0, 0, 350});
    RotateLocalTo(transform, Vector3(0, 0, 30), 1, Ease::Linear);
    world.Run(0.5);
    EXPECT_TRUE(IsNear(transform.GetLocalEulerAngles(), {0, 0, 10}));
    world.Run(0.5);
    RotateBy(transform, {0, 0, 720 + 90}, 1, Ease::Linear);
    world.Run(0.5);
    EXPECT_TRUE(IsNear(transform.GetLocalEulerAngles(), {0, 0, 30 + 45})); // half of 810 degrees: a circle and 45
    world.Run(0.5);
    EXPECT_TRUE(IsNear(transform.GetLocalEulerAngles(), {0, 0, 120}));
}

TEST_F(TweenTest, FollowsPathsAndJumps)
{
    const std::vector<Vector3> points = {{100, 0, 0}, {100, 300, 0}}; // to the right, then up: 400 units
    MoveLocalAlong(transform, points, 0.4f, Ease::Linear, PathKind::Straight);
    const std::vector<Vector3> straight = RecordPositions(4);
    EXPECT_TRUE(IsNear(straight[0], {100, 0, 0}));
    EXPECT_TRUE(IsNear(straight[1], {100, 100, 0})) << "the speed isn't even";

    transform.SetLocalPosition({0, 0, 0});
    constexpr int StepsBetweenPoints = 5;
    MoveLocalAlong(transform, points, 0.4f, Ease::Linear, PathKind::CatmullRom, StepsBetweenPoints);
    const std::vector<Vector3> curved = RecordPositions(4);
    float longest = 0, shortest = 1000;
    Vector3 last(0);
    for (const Vector3 position : curved) {
        longest = std::max(longest, glm::distance(last, position));
        shortest = std::min(shortest, glm::distance(last, position));
        last = position;
    }
    EXPECT_LT(longest, shortest * 1.15f) << "the speed isn't even";
    EXPECT_GT(curved[1].x, 100) << "the path has a sharp bend instead of a curve";
    EXPECT_EQ(curved[3], points.back());

    transform.SetLocalPosition({0, 0, 0});
    JumpLocalTo(transform, {8, 0, 0}, /*height=*/40, /*count=*/2, 0.8f, Ease::Linear);
    const std::vector<Vector3> jumps = RecordPositions(8);
    EXPECT_TRUE(IsNear(jumps[1], {2, 40, 0}));
    EXPECT_TRUE(IsNear(jumps[3], {4, 0, 0}));
    EXPECT_TRUE(IsNear(jumps[5], {6, 40, 0}));
    EXPECT_EQ(jumps[7], Vector3(8, 0, 0));
}

TEST_F(TweenTest, EndsPunchesAndShakesWhereTheyBegan)
{
    const Vector3 start(3, 4, 5);
    transform.SetLocalPosition(start);
    transform.SetLocalEulerAngles({0, 0, 20});
    constexpr Vector3 Push(25, 10, 0);
    const std::function<Tween()> swings[] = {
        [&] { return PunchPosition(transform, Push, 0.5f); },
        [&] { return ShakePosition(transform, 0.5f, /*strength=*/5); },
        [&] { return ShakePosition(transform, 0.5f, 5, {.vibrato = 3, .snapping = true, .fadeOut = false}); },
        [&] { return ShakeRotation(transform, 0.5f, Vector3(20), {.vibrato = 20, .randomness = 10}); },
    };
    for (const auto& swing : swings) {
        const Tween tween = swing();
        const Quaternion rotation = transform.GetLocalRotation();
        float farthest = 0, mostRotated = 0; // units and degrees
        while (tween.IsRunning()) {
            world.Step();
            farthest = std::max(farthest, glm::distance(transform.GetLocalPosition(), start));
            mostRotated = std::max(mostRotated, glm::distance(transform.GetLocalEulerAngles(), {0, 0, 20}));
        }
        EXPECT_GT(std::max(farthest, mostRotated), 3) << "the object hardly moves";
        EXPECT_LE(farthest, std::ceil(glm::length(Push))) << "the object swings farther than it was pushed";
        EXPECT_EQ(transform.GetLocalPosition(), start);
        EXPECT_EQ(transform.GetLocalRotation(), rotation);
    }
    // After several punches and shakes at a time, the object is back where it was, too.
    ShakePosition(transform, 0.5f, 5);
    world.Run(0.2);
    PunchPosition(transform, Push, 0.5f);
    ShakeRotation(transform, 0.5f, Vector3(20));
    PunchRotation(transform, {0, 30, 0}, 0.6f);
    world.Run(1);
    EXPECT_TRUE(IsNear(transform.GetLocalPosition(), start));
    EXPECT_TRUE(IsNear(transform.GetLocalEulerAngles(), {0, 0, 20}));

    // If other code moves the object during a shake, the shake ends at the new position.
    ShakePosition(transform, 0.5f, 5);
    world.Run(0.25);
    transform.SetLocalPosition({50, 0, 0});
    world.Run(0.5);
    EXPECT_EQ(transform.GetLocalPosition(), Vector3(50, 0, 0));
}

TEST_F(TweenTest, ChangesColoursSizesAndMaterials)
{
    SlicedSprite& panel = object.AddComponent<SlicedSprite>();
    panel.SetDimensions({100, 20});
    SizeTo(panel, {300, 40}, 1, Ease::Linear);
    ColorTo(panel, Color::Hex(0xFF0000), 1, Ease::Linear);
    MaterialFloatTo(panel, "_Blend", 4, 1, Ease::Linear);
    // Two tweens may change the same colour at once.
    MaterialColorTo(panel, "_Glow", {1, 0, 0, 1}, 1, Ease::Linear);
    MaterialColorBlend(panel, "_Glow", {0, 1, 0, 0}, 1, Ease::Linear);
    float written = 0;
    TweenValue(panel, /*from=*/2, /*to=*/6, 1, [&](float value) { written = value; }, Ease::Linear);
    TextMesh& text = object.AddComponent<TextMesh>();
    AlphaTo(text, 0, 1, Ease::Linear);
    world.Run(0.5);
    text.SetColor(Color{0, 0, 1, 0.5f}); // `AlphaTo` leaves the colour as it is
    EXPECT_NEAR(panel.GetDimensions().x, 200, 1e-3);
    EXPECT_NEAR(panel.GetColor().g, 0.5f, 1e-3);
    EXPECT_NEAR(panel.GetMaterial().GetFloat("_Blend"), 2, 1e-3);
    EXPECT_NEAR(written, 4, 1e-3);
    world.Run(0.5);
    EXPECT_EQ(text.GetColor(), (Color{0, 0, 1, 0}));
    EXPECT_EQ(panel.GetMaterial().GetFloat("_Blend"), 4);
}
