/*
 * Plays clips, curves, an animator and a shard in a World and checks what they have changed at
 * chosen moments. The clip tests build a Clip from JSON with MakeClip, hand it to the fixture's
 * ClipPlayer and let World::Run or Step advance the time. They then read the object, its child
 * "face" or the Lamp on that child. Play, SetTime and Sample apply a pose at once, without a frame
 * in between. Speed and layer belong to a clip within its player, and are set there before the
 * clip is played.
 */
#include "platform/log/Log.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Curve.h"
#include "platform/motion/Gradient.h"
#include "platform/motion/Shard.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Operations.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/objects/World.h"

#include <gtest/gtest.h>

namespace {

// Has a field of each kind for clips to change, and notes which of its operations they call.
class Lamp : public Component {
public:
    // Clips find these fields by the names listed in PUBLISH. Numbers with fractions and colours
    // blend between keys, while whole numbers and texts jump.
    float m_strength = 1;
    int m_order = 0;
    Color m_color;
    std::string m_label = "off";
    // Filled in the order in which the operations are called. It isn't listed in PUBLISH, as it is
    // only for the tests to read.
    std::vector<std::string> calls;

private:
    // Private, but clips call them by name through OPERATIONS.
    void Flash() { calls.push_back("flash"); }
    void Land() { calls.push_back("land"); }
    OPERATIONS(Component, Flash, Land)
    PUBLISH(Lamp, Component, m_strength, m_order, m_color, m_label)
};
REGISTER_COMPONENT(Lamp)

// Destroys its object when a clip calls "End".
class Ender : public Component {
    void End() { GetObject().Destroy(); }
    OPERATIONS(Component, End)
    PUBLISH(Ender, Component)
};
REGISTER_COMPONENT(Ender)

std::shared_ptr<const Clip> MakeClip(std::string_view json)
{
    std::string error;
    auto clip = ReadJson<Clip>(json, &error);
    EXPECT_TRUE(clip) << error;
    // A clip with a mistake has already failed the test above; the empty clip in its place avoids
    // reading an empty optional.
    return std::make_shared<Clip>(clip.value_or(Clip()));
}

class ClipTest : public testing::Test {
protected:
    // Members are initialised in the order of declaration, so the world has to stay in front of
    // the objects that are created in it.
    World world;
    SceneObject& object = SceneObject::Create("tile");
    SceneObject& face = SceneObject::Create("face", &object);
    Lamp& lamp = face.AddComponent<Lamp>();
    ClipPlayer& player = object.AddComponent<ClipPlayer>();

    Vector3 Position() const { return object.GetTransform().GetLocalPosition(); }
    // `rise` takes a second, and `sway` half a second.
    const std::shared_ptr<const Clip> rise = MakeClip(R"({"tracks": {"position.y": [[0, 10], [1, 20, "Linear"]]}})");
    const std::shared_ptr<const Clip> sway = MakeClip(R"({"tracks": {"position": [[0, [5, 0]], [0.5, [6, 0]]]}})");
};

} // namespace

TEST(Curve, RunsFromKeyToKeyAndIsConstantBeyondThem)
{
    const auto curve = ReadJson<Curve>(R"([[1, 2], [2, 4], [4, 0, "InQuad"]])");
    ASSERT_TRUE(curve);
    // The ease in a key shapes the stretch that leads to it. At time 3, half-way from 4 to 0,
    // "InQuad" has covered 0.5 * 0.5 = 0.25 of the way, which gives 4 - 4 * 0.25 = 3.
    const std::pair<float, float> cases[] = {{0, 2}, {1, 2}, {1.5f, 3}, {2, 4}, {3, 3}, {4, 0}, {9, 0}};
    for (const auto& [time, value] : cases)
        EXPECT_FLOAT_EQ(curve->At(time), value) << time;
    EXPECT_EQ(curve->GetLastTime(), 4);
    // The name of an ease alone is a curve from 0 to 1: 1 - 0.5 * 0.5 = 0.75.
    EXPECT_FLOAT_EQ(ReadJson<Curve>(R"("OutQuad")")->At(0.5f), 0.75f);
    EXPECT_FALSE(ReadJson<Curve>("[[1, 2], [0, 4]]")) << "keys in the wrong order were accepted";

    // Six digits mean an opaque colour, and the last two of eight are the alpha, so it falls from
    // 1 to 0.
    const auto gradient = ReadJson<Gradient>(R"([[0, "FF0000"], [1, "00FF0000"]])");
    ASSERT_TRUE(gradient);
    EXPECT_EQ(gradient->At(0.5f), (Color{0.5f, 0.5f, 0, 0.5f}));
}

TEST_F(ClipTest, AnimatesObjectsAndPublishedFields)
{
    object.GetTransform().SetLocalPosition({0, 0, 3});
    // A track's name is the path of a child, if any, then the field, with the component after a
    // colon where it is given. At half a second the linear tracks are half-way, while "InQuad"
    // gives 8 * 0.5 * 0.5 = 2 for the strength. The label changes at exactly that moment, the
    // order and the second call only later.
    const auto clip = MakeClip(R"({
        "tracks": {"position": [[0, [0, 0]], [1, [10, 20], "Linear"]],
                   "rotation": [[0, 0], [1, 720, "Linear"]],
                   "face.scale": [[0, 1], [1, 3, "Linear"]],
                   "face.m_strength": [[0, 0], [1, 8, "InQuad"]],
                   "face:Lamp.m_color": [[0, "000000"], [1, "FFFFFF", "Linear"]],
                   "face.m_order": [[0, 2], [0.6, 5]],
                   "face.m_label": [[0, "dim"], [0.5, "bright"]]},
        "calls": [[0, "face.Flash"], [0.9, "face.Land"]]})");
    lamp.m_color.a = 0.25f;
    const PlayingClip playing = player.Play(clip);
    EXPECT_EQ(lamp.m_label, "dim") << "the clip's first pose wasn't applied at once";
    world.Run(0.5);
    EXPECT_NEAR(Position().x, 5, 1e-3);
    EXPECT_EQ(Position().z, 3) << "a track of two numbers has changed z";
    EXPECT_NEAR(object.GetTransform().GetLocalEulerAngles().z, 0, 0.1); // after the first of two full circles
    EXPECT_NEAR(face.GetTransform().GetLocalScale().z, 2, 1e-3);
    EXPECT_NEAR(lamp.m_strength, 2, 1e-3);
    EXPECT_NEAR(lamp.m_color.g, 0.5f, 1e-3);
    EXPECT_EQ(lamp.m_color.a, 0.25f) << "colours of six digits have changed the alpha";
    EXPECT_EQ(lamp.m_order, 2); // whole numbers jump from key to key, here at 0.6
    EXPECT_EQ(lamp.m_label, "bright");
    EXPECT_EQ(lamp.calls, std::vector<std::string>{"flash"});
    EXPECT_TRUE(playing.IsPlaying());
    world.Run(0.5);
    EXPECT_FALSE(playing.IsPlaying());
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_EQ(Position(), Vector3(10, 20, 3));
    EXPECT_EQ(lamp.calls, (std::vector<std::string>{"flash", "land"}));
    world.Run(1);
    EXPECT_EQ(Position(), Vector3(10, 20, 3)) << "the object didn't stay where the clip left it";
}

TEST_F(ClipTest, PlaysAtAnySpeedAndFromAnyTime)
{
    player.SetSpeed(rise, 0); // stands still, but counts as playing
    player.Play(rise);
    world.Run(3);
    EXPECT_EQ(Position().y, 10);
    EXPECT_TRUE(player.IsPlaying(rise));
    // The clip begins anew at double speed: a quarter of a second covers half of it, so y is 10 +
    // 10 * 0.5 = 15.
    player.SetSpeed(rise, 2);
    player.Play(rise);
    world.Run(0.25);
    EXPECT_NEAR(Position().y, 15, 1e-3);
    // No frame runs before the next check, so the new time has to show immediately: 10 + 10 * 0.9
    // = 19.
    player.SetTime(rise, 0.9f);
    EXPECT_NEAR(Position().y, 19, 1e-3);
    player.Stop(rise);
    // Sample sets the pose for one moment without starting the clip, which is why the player still
    // counts as idle.
    player.Sample(rise, 0.2f);
    EXPECT_NEAR(Position().y, 12, 1e-3);
    EXPECT_FALSE(player.IsPlaying());
}

TEST_F(ClipTest, QueuesAndCrossFades)
{
    const auto idle = MakeClip(R"({"loops": true, "tracks": {"position.y": [[0, 40], [0.5, 40]]}})");
    player.Play(rise);
    const PlayingClip queued = player.PlayNext(idle, /*crossFade=*/0.4f);
    // A queued clip already counts as playing while it waits for its turn.
    EXPECT_TRUE(queued.IsPlaying());
    world.Run(1);
    EXPECT_FALSE(player.IsPlaying(rise));
    EXPECT_TRUE(player.IsPlaying(idle));
    // `rise` has ended at y = 20 and `idle` stays at 40. After 0.2 of the 0.4 seconds the mixture
    // is (20 + 40) / 2 = 30.
    world.Run(0.2);
    EXPECT_NEAR(Position().y, 30, 0.01)
        << "half-way through the cross-fade, the object isn't half-way from the old clip's pose to the new one's";
    world.Run(5);
    EXPECT_EQ(Position().y, 40);
    EXPECT_TRUE(player.IsPlaying(idle));
    player.Play(rise);
    EXPECT_FALSE(queued.IsPlaying()) << "two clips play on the same layer";
}

TEST_F(ClipTest, CrossFadesRotationsTheShortestWay)
{
    struct Case {
        Vector3 from;
        const char* key; // the goal as the clip gives it
        Vector3 goal;    // the same between 0 and 360 degrees
    };
    // Different Euler angles can describe one rotation, so fading each angle by itself might take
    // a detour. In the last case the short way is 20 degrees through 0, not 340 degrees back; in
    // the one before, -360 degrees is the same as 0.
    const Case cases[] = {{{180, 0, 0}, "[180, 0, 0]", {180, 0, 0}}, // a tile that lies face down
                          {{120, 0, 0}, "[180, 0, 0]", {180, 0, 0}},
                          {{120, 0, 0}, "[0, 0, 0]", {0, 0, 0}},
                          {{60, 0, 0}, "[-360, 0, 0]", {0, 0, 0}},
                          {{0, 0, 350}, "[0, 0, 10]", {0, 0, 10}}};
    for (const auto& [from, key, goal] : cases) {
        SCOPED_TRACE(key);
        Transform& transform = object.GetTransform();
        // 1 once the object has reached the goal.
        const auto nearness = [&, goalRotation = FromEulerAngles(goal)] {
            // The dot product of two unit quaternions is the cosine of half the angle between
            // them. A quaternion and its negative are the same rotation, hence the absolute value.
            return std::abs(glm::dot(transform.GetLocalRotation(), goalRotation));
        };
        transform.SetLocalEulerAngles(from);
        float nearest = nearness();
        // Both keys are equal, so all movement comes from the cross-fade and not from the clip.
        player.Play(MakeClip(std::string(R"({"tracks": {"rotation": [[0, )") + key + "], [1, " + key + "]]}}"),
                    /*crossFade=*/0.5f);
        for (int frame = 0; frame < 40; ++frame) {
            world.Step();
            // The small margin allows for rounding, above all once the goal is reached and the
            // nearness no longer grows.
            EXPECT_GT(nearness(), nearest - 1e-4f) << "the object rotates away from its goal in frame " << frame;
            nearest = nearness();
        }
        EXPECT_NEAR(nearest, 1, 1e-4);
    }
}

TEST_F(ClipTest, WinsOverClipsOfLowerLayers)
{
    const auto bump = MakeClip(R"({"tracks": {"position.y": [[0, 100], [0.5, 100]]}})");
    player.SetLayer(bump, 2);
    player.Play(bump);
    player.Play(rise);
    player.Play(sway); // replaces `rise`, which is on the same layer
    EXPECT_FALSE(player.IsPlaying(rise));
    world.Run(0.25);
    // `sway` has a track for y too, but `bump` is on the higher layer and wins there. It has no
    // track for x, so x still comes from `sway`, half-way from 5 to 6.
    EXPECT_EQ(Position().y, 100);
    EXPECT_NEAR(Position().x, 5.5, 1e-3);
}

TEST_F(ClipTest, CanBeAwaitedAndEndsWithItsObject)
{
    double ended = 0;
    const double start = Time::Now();
    lamp.StartSequence([&]() -> Sequence {
        co_await player.Play(rise);
        co_await player.Play(sway);
        ended = Time::Now() - start;
    });
    world.Run(2);
    // The second clip starts only when the first has ended: 1 + 0.5 seconds.
    EXPECT_NEAR(ended, 1.5, 1e-6);

    const PlayingClip playing = player.Play(rise);
    object.SetActive(false);
    EXPECT_FALSE(playing.IsPlaying());
    // On an inactive object a clip doesn't start at all.
    EXPECT_FALSE(player.Play(rise).IsPlaying());
    object.SetActive(true);
    const PlayingClip last = player.Play(rise);
    object.Destroy();
    // The handle can still be asked after its object was destroyed.
    EXPECT_FALSE(last.IsPlaying());
}

TEST_F(ClipTest, LogsMissingFieldsAndClips)
{
    Log::Capture log;
    player.Play(MakeClip(R"({"tracks": {"back.position": [[0, 1]], "face.m_label.x": [[0, 1]]}})"));
    player.Play("no_such_clip");
    // Nothing is expected for "face.m_label.x", as a text has no x: it only has to do no harm.
    EXPECT_TRUE(log.Contains("back.position"));
    EXPECT_TRUE(log.Contains("no_such_clip"));
    // MakeClip would fail the test for these texts, so they are read directly.
    EXPECT_FALSE(ReadJson<Clip>(R"({"track": {}})")) << "an unknown member was accepted";
    EXPECT_FALSE(ReadJson<Clip>(R"({"loops": true})")) << "a looping clip without a length was accepted";
}

TEST_F(ClipTest, MayDisableOrDestroyItsOwnObject)
{
    // The clip switches its object off, and so ends before it calls "End". The object has no such operation yet:
    // the call would only log an error.
    player.Play(MakeClip(R"({"tracks": {"active": [[0, true], [0.1, false]]}, "calls": [[0.1, "End"]]})"));
    world.Run(0.5);
    EXPECT_FALSE(object.IsActive());
    object.SetActive(true);

    object.AddComponent<Ender>();
    // Unlike a plain reference, a Ref can be tested after its object was destroyed.
    Ref<SceneObject> ref = object;
    player.Play(MakeClip(R"({"calls": [[0.1, "End"], [0.1, "End"]]})")); // the second call finds the object destroyed
    world.Run(0.5);
    EXPECT_FALSE(ref);
}

TEST(Animator, FollowsFlagsAndTriggers)
{
    World world;
    SceneObject& object = SceneObject::Create("popup");
    // The animator begins in its first state when it is enabled, so the object stays inactive
    // until the states have been filled in below.
    object.SetActive(false);
    Animator& animator = object.AddComponent<Animator>();
    // An exit is taken when its flag or trigger is set, or with "!" when it isn't. The one without
    // "when" waits for the end of the state's clip. Exits may be a list or a single object.
    const auto json = JsonValue::Parse(R"([
        {"name": "hidden", "tag": "Hidden", "exits": {"when": "Show", "to": "appearing"}},
        {"name": "appearing", "exits": [{"when": "!Show", "to": "hidden"}, {"to": "shown"}]},
        {"name": "shown", "tag": "Showing",
         "exits": [{"when": "Wink", "to": "appearing"}, {"when": "!Show", "to": "hidden"}]}])");
    // Sets the animator's states, as a template would.
    const PublishedField& field = *animator.GetType().FindField("m_states");
    class : public ReferenceFinder {
        Found FindReference(const JsonValue&, TypeKey) override { return {}; }
    } noReferences; // these states have none
    field.read(noReferences, *json, field.address(animator));
    // The address has no type, so this cast is valid only as long as m_states is a vector of
    // AnimatorState.
    auto& states = *static_cast<std::vector<AnimatorState>*>(field.address(animator));
    // This clip of half a second keeps the animator in "appearing" after 0.3 seconds, and lets it
    // go on before 0.6.
    states[1].clip = MakeClip(R"({"tracks": {"scale": [[0, 0], [0.5, 1]]}})");

    object.SetActive(true);
    world.Run(0.1);
    EXPECT_EQ(animator.GetTag(), "Hidden");
    animator.SetBool("Show", true);
    world.Run(0.3);
    EXPECT_EQ(animator.GetTag(), ""); // it is in the state "appearing"
    world.Run(0.3);
    EXPECT_EQ(animator.GetTag(), "Showing");
    animator.SetTrigger("Wink");
    world.Run(0.1);
    EXPECT_EQ(animator.GetState(), "appearing");
    world.Run(1);
    // The run is longer than the clip, so a trigger that was still set would have led from "shown"
    // back to "appearing".
    EXPECT_EQ(animator.GetState(), "shown") << "a trigger was used twice";
    animator.SetBool("Show", false);
    world.Run(0.1);
    EXPECT_EQ(animator.GetTag(), "Hidden");
    animator.SetBool("Show", true);
    world.Run(0.1);
    object.SetActive(false);
    object.SetActive(true);
    // "Show" is still set, but no frame has run yet in which the animator could leave its first
    // state.
    EXPECT_EQ(animator.GetTag(), "Hidden") << "an animator that is enabled again doesn't begin in its first state";
}

TEST(Shard, FliesAfterItsFirstImpulse)
{
    World world;
    Shard& shard = SceneObject::Create("shard").AddComponent<Shard>();
    world.Run(0.5);
    EXPECT_EQ(shard.GetTransform().GetPosition(), Vector3(0));
    // The impulse acts as a speed: 100 units per second to the right for one second. Upwards, 1000
    // units per second are used up by a constant gravity that brings the shard back to its
    // starting height after that second.
    shard.AddImpulse({100, 1000, 0});
    world.Run(1);
    EXPECT_NEAR(shard.GetTransform().GetPosition().x, 100, 0.1);
    EXPECT_NEAR(shard.GetTransform().GetPosition().y, 0, 0.5)
        << "after a second, gravity hasn't brought the shard down again";
}

// Finds mistakes in the clips of assets/clips.
TEST(Clips, CanAllBeLoaded)
{
    World world;
    for (const std::string& name : Clip::Names())
        EXPECT_TRUE(Clip::Load(name)) << "the clip \"" << name << "\" has a mistake, which is in the log";
}
