/*
 * Checks how objects are shown and hidden through `CustomActivate`, with each kind of activator,
 * with a disabled one, and through a `ViewController`. The templates and clips are written as JSON
 * in the fixture, so the expected heights and times follow from the numbers there. A test makes an
 * object from a template, shows or hides it, lets the world run for part of the delay or clip, and
 * looks at its height and state. Callbacks add their names to one string, which shows their order
 * as well as calls that are missing or doubled.
 */
#include "platform/motion/ClipPlayer.h"
#include "platform/objects/World.h"
#include "platform/sound/Audio.h"
#include "platform/touch/BoxCollider.h"
#include "tests/support/AuthoredFiles.h"
#include "ui/activators/AnimationActivator.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/ViewController.h"

using SceneObjectExtensions::CustomActivate;
using SceneObjectExtensions::IsActivated;

// Arguments of `CustomActivate`.
constexpr bool Show = true, Hide = false;
constexpr std::nullopt_t OwnDelay = std::nullopt; // the delay that the template gives

namespace {

// Most of these templates rise from y = 10 to 20 in half a second when they are shown, and fall to 0 in half a second
// when they are hidden.
struct ActivatorTest : testing::Test {
    // Declared before the world, so the files exist before it is built and until after it is
    // destroyed.
    AuthoredFiles files{
        {"clips/rise.json", R"({"tracks": {"position.y": [[0, 10], [0.5, 20, "Linear"]]}})"},
        {"clips/fall.json", R"({"tracks": {"position.y": [[0, 20], [0.5, 0, "Linear"]]}})"},
        {"clips/idle.json", R"({"loops": true, "tracks": {"position.x": [[0, 0], [1, 1]]}})"},
        {"templates/plain.json", R"({"components": [{"type": "BoxCollider"}, {"type": "ClipPlayer"},
            {"type": "AnimationActivator", "m_animClipShow": "clip:rise", "m_animClipHide": "clip:fall",
             "m_animClipIdle": "clip:idle", "m_defaultDelay": 0.5, "m_hideAudioEvent": "POPUP_CLOSE"}]})"},
        {"clips/sway.json", R"({"loops": true, "tracks": {"position.y": [[0, 20], [1, 40], [2, 20]]}})"},
        {"templates/swaying.json", R"({"components": [{"type": "ClipPlayer"}, {"type": "AnimationActivator",
            "m_animClipShow": "clip:rise", "m_animClipHide": "clip:fall", "m_animClipIdle": "clip:sway",
            "m_crossfadeTime": 0.2}]})"},
        {"templates/bare.json", R"({"components": [{"type": "AnimationActivator"}]})"},
        {"templates/states.json", R"({"components": [{"type": "BoxCollider"}, {"type": "Animator", "m_states": [
            {"name": "hidden", "tag": "Hidden", "exits": {"when": "Show", "to": "rising"}},
            {"name": "rising", "clip": "clip:rise", "exits": [{"when": "!Show", "to": "falling"}, {"to": "shown"}]},
            {"name": "shown", "tag": "Showing", "exits": {"when": "!Show", "to": "falling"}},
            {"name": "falling", "clip": "clip:fall", "exits": {"to": "hidden"}}]},
            {"type": "AnimatedActivator"}]})"},
        {"templates/three.json", R"({"components": [{"type": "AnimationActivatorMulti", "m_animation": ["a", "b", "c"],
            "m_defaultDelay": [0, 0.1, 0.2], "m_animClipShow": ["clip:rise", "clip:rise", "clip:rise"],
            "m_animClipHide": ["clip:fall", "clip:fall", "clip:fall"]}],
            "children": [{"name": "a", "components": [{"type": "ClipPlayer"}]},
                {"name": "b", "components": [{"type": "ClipPlayer"}]}, {"name": "c", "components": [{"type": "ClipPlayer"}]}]})"},
        {"templates/chain.json", R"({"components": [{"type": "ChainAnimationActivator", "m_animation": ["a", "b"],
            "m_crossfadeTime": 0.2, "m_animClipShow": ["clip:rise", "clip:rise"], "m_animClipHide": ["clip:fall", "clip:fall"]}],
            "children": [{"name": "a", "components": [{"type": "ClipPlayer"}]},
                {"name": "b", "components": [{"type": "ClipPlayer"}]}]})"},
    };
    World world;
    // The names of the callbacks so far, in the order of their calls.
    std::string calls;

    ActivatorCallback RecordCall(const char* name)
    {
        // Keeps the pointer and not a copy of the text, so `name` must outlive the callback, as
        // string literals do.
        return [this, name] { calls += name; };
    }
    // Returns the seconds until the next callback, 5 at most.
    float WaitForCall()
    {
        // Compares with the earlier calls, so the string needn't be cleared first. The time is
        // counted in steps of 0.05 seconds and can be up to a step too long: a callback after 0.52
        // seconds gives 0.55.
        const std::string before = calls;
        float seconds = 0;
        for (; calls == before && seconds < 5; seconds += 0.05f)
            world.Run(0.05);
        return seconds;
    }
};

} // namespace

TEST_F(ActivatorTest, WithADisabledActivatorTheObjectChangesAtOnce)
{
    SceneObject& object = AuthoredFiles::Make("plain");
    object.GetComponent<AnimationActivator>()->SetEnabled(false);
    // No time passes between the calls in this test, so both callbacks must come from within
    // `CustomActivate`.
    CustomActivate(object, Hide, OwnDelay, RecordCall("hidden "));
    EXPECT_FALSE(object.IsActive());
    CustomActivate(object, Show, /*delay=*/2, RecordCall("shown")); // without an activator, there is no delay
    EXPECT_TRUE(object.IsActive());
    EXPECT_EQ(calls, "hidden shown");
}

TEST_F(ActivatorTest, AViewIsInPlaceWhenItRaisesOnWillShow)
{
    SceneObject& object = AuthoredFiles::Make("plain");
    ViewController& view = object.AddComponent<ViewController>();
    float heightAtEvent = 0;
    // Records the height during the event. There it must be 20, the end of the rising clip, so
    // that listeners find the view in its final place. Right after `Push` it must be 10, where the
    // clip begins.
    view.OnWillShow.Add(&view, [&] { heightAtEvent = object.GetTransform().GetLocalPosition().y; });
    // From the second round on, the view comes from the falling clip, which has left it at another
    // height than a new object has.
    for (int round = 1; round <= 3; ++round) {
        view.Push(/*animated=*/true);
        EXPECT_EQ(heightAtEvent, 20) << "the view isn't where its clip ends, in round " << round;
        EXPECT_EQ(object.GetTransform().GetLocalPosition().y, 10) << "the view isn't at the first frame of its clip";
        // The delay and the clip take half a second each. Hiding has no delay, so 0.6 seconds are
        // enough for it below.
        world.Run(1.1);
        view.Pop(/*animated=*/true);
        world.Run(0.6);
        EXPECT_FALSE(object.IsActive());
    }
}

TEST_F(ActivatorTest, ChangesBelowAnInactiveParentCountWhenItIsActiveAgain)
{
    SceneObject& parent = SceneObject::Create("parent");
    SceneObject& object = AuthoredFiles::Make("plain");
    object.SetParent(&parent);
    // Hidden completely first, so that the object is inactive and at height 0 before it is to be
    // shown.
    CustomActivate(object, Hide);
    world.Run(0.6);
    // Returns whether the object is active once its parent is active again.
    const auto activateBelowInactiveParent = [&](bool active) {
        parent.SetActive(false);
        // Nothing can be animated below an inactive parent, so the change has to be kept until the
        // parent is active again.
        CustomActivate(object, active, OwnDelay, RecordCall("never"));
        parent.SetActive(true);
        world.Step();
        return object.IsActive();
    };
    EXPECT_TRUE(activateBelowInactiveParent(Show));
    // The object has taken the height at which the rising clip ends, although the clip wasn't
    // played.
    EXPECT_EQ(object.GetTransform().GetLocalPosition().y, 20);
    EXPECT_FALSE(activateBelowInactiveParent(Hide));
    EXPECT_EQ(calls, "") << "there was a callback, although nothing was animated";
}

TEST_F(ActivatorTest, ShowsAndHidesWithClips)
{
    SceneObject& object = AuthoredFiles::Make("plain");
    constexpr float IgnoredDelay = 2; // the template has a delay of its own, of 0.5 seconds
    CustomActivate(object, Show, IgnoredDelay, RecordCall("shown "));
    world.Run(0.4);
    EXPECT_FLOAT_EQ(object.GetTransform().GetLocalPosition().y, 10)
        << "the object isn't at the clip's first frame during the delay";
    EXPECT_FALSE(IsActivated(object));
    world.Run(0.2);
    EXPECT_TRUE(IsActivated(object)) << "the caller's delay counts, although the template has one";
    // By now 1.1 seconds have passed, more than the delay and the clip together, so the idle clip
    // has taken over.
    world.Run(0.5);
    EXPECT_EQ(calls, "shown ");
    EXPECT_TRUE(object.GetComponent<ClipPlayer>()->IsPlaying("idle"));

    calls.clear();
    CustomActivate(object, Show, OwnDelay, RecordCall("shown "));
    // This is 0.2 seconds into the clip, after the delay of 0.5, so the hide interrupts a show
    // that is under way.
    world.Run(0.7);
    CustomActivate(object, Hide, OwnDelay, RecordCall("hidden "));
    world.Run(0.1);
    // The first hide is still running. This one must neither start it again nor replace its
    // callback, and the sound below is posted once for both.
    CustomActivate(object, Hide, OwnDelay, RecordCall("again "));
    EXPECT_FALSE(IsActivated(object));
    world.Run(1);
    EXPECT_EQ(calls, "hidden ") << "an interrupted show, or a second hide, has called back";
    EXPECT_FALSE(object.IsActive());
    EXPECT_EQ(Audio::CountPosted("POPUP_CLOSE"), 1);
    EXPECT_TRUE(object.GetComponent<BoxCollider>()->IsEnabled())
        << "the colliders were switched off, although the template doesn't ask for that";
    // The object is hidden already, so there is nothing to animate and no callback.
    CustomActivate(object, Hide, OwnDelay, RecordCall("never"));
    world.Run(1);
    EXPECT_EQ(calls, "hidden ");
}

TEST_F(ActivatorTest, HidingDuringTheIdleClipDoesntJump)
{
    SceneObject& object = AuthoredFiles::Make("swaying");
    CustomActivate(object, Show);
    world.Run(1.5); // rises for half a second, then sways up to 40
    const auto height = [&] { return object.GetTransform().GetLocalPosition().y; };
    float last = height();
    // The falling clip begins at 20. Near 40, a change of clips without a crossfade would show as
    // a drop of almost 20.
    ASSERT_GT(last, 35);
    CustomActivate(object, Hide);
    for (; object.IsActive(); last = height()) {
        world.Run(0.02);
        // Falling takes 0.8 per step, and the crossfade over 0.2 seconds has to make up for about
        // 20 more, or 2 per step. A limit of 6 allows both, but no jump.
        EXPECT_NEAR(height(), last, 6) << "the object jumps within a fiftieth of a second";
    }
}

TEST_F(ActivatorTest, TheCallbackOfAHideMayShowTheObjectAgain)
{
    SceneObject& object = AuthoredFiles::Make("plain");
    // The object must be switched off before this callback runs, or the hide would undo the show
    // that the callback begins.
    CustomActivate(object, Hide, OwnDelay, [&] { CustomActivate(object, Show); });
    world.Run(3);
    EXPECT_TRUE(object.IsActive());
}

TEST_F(ActivatorTest, WithoutAClipTheObjectIsShownAtOnce)
{
    SceneObject& object = AuthoredFiles::Make("bare");
    CustomActivate(object, Show, OwnDelay, RecordCall("shown "));
    EXPECT_EQ(calls, "shown ");
    EXPECT_TRUE(IsActivated(object));
    // The show must have finished its own changes before it calls back, as anything it did to the
    // object afterwards would undo this hide.
    CustomActivate(object, Show, OwnDelay, [&] { CustomActivate(object, Hide); });
    EXPECT_FALSE(object.IsActive()) << "the object is visible, although the callback has hidden it again";
}

TEST_F(ActivatorTest, AnAnimatorsTagsEndAShowOrHide)
{
    SceneObject& object = AuthoredFiles::Make("states");
    CustomActivate(object, Show, /*delay=*/0.2f, RecordCall("shown "));
    // The delay and the clip take 0.7 seconds, and `WaitForCall` measures in steps of 0.05.
    EXPECT_NEAR(WaitForCall(), 0.75, 0.08);
    CustomActivate(object, Hide, OwnDelay, RecordCall("hidden "));
    // Unlike the template "plain", this one has its colliders off while it is being hidden.
    EXPECT_FALSE(object.GetComponent<BoxCollider>()->IsEnabled());
    EXPECT_NEAR(WaitForCall(), 0.55, 0.08);
    EXPECT_EQ(calls, "shown hidden ");
    EXPECT_FALSE(object.IsActive());
}

TEST_F(ActivatorTest, PlaysSeveralClipsTogetherOrInAChain)
{
    CustomActivate(AuthoredFiles::Make("three"), Show, OwnDelay, RecordCall("3"));
    // The last clip begins after 0.2 seconds, and takes 0.5.
    EXPECT_NEAR(WaitForCall(), 0.7, 0.08) << "the callbacks didn't wait for the last clip";
    // `WaitForCall` returns after the first step with a callback, so all three came within the
    // same 0.05 seconds.
    EXPECT_EQ(calls, "333") << "the callback wasn't called once for each clip";

    SceneObject& chain = AuthoredFiles::Make("chain");
    CustomActivate(chain, Show, OwnDelay, RecordCall("c"));
    world.Run(0.1);
    EXPECT_TRUE(chain.Find("a")->GetComponent<ClipPlayer>()->IsPlaying());
    EXPECT_FALSE(chain.Find("b")->GetComponent<ClipPlayer>()->IsPlaying());
    // With the 0.1 seconds above, the chain takes about 0.7. Two clips of 0.5 seconds one after
    // the other would take 1, so the second begins about 0.2 seconds after the first, while that
    // is still playing. The chain calls back once, not once for each clip.
    EXPECT_NEAR(WaitForCall(), 0.6, 0.08) << "the callback didn't wait for the second clip";
    EXPECT_EQ(calls, "333c");
}
