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

namespace {

// Rises from 10 to 20 in half a second when shown, and falls as long when hidden.
struct ActivatorTest : testing::Test {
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
    std::string calls;

    ActivatorCallback Note(const char* name)
    {
        return [this, name] { calls += name; };
    }
    // How long until the calls have changed.
    float Wait()
    {
        const std::string before = calls;
        float seconds = 0;
        for (; calls == before && seconds < 5; seconds += 0.05f)
            world.Run(0.05);
        return seconds;
    }
};

} // namespace

TEST_F(ActivatorTest, WithoutAnEnabledOneItIsDoneAtOnce)
{
    SceneObject& object = AuthoredFiles::Make("plain");
    object.GetComponent<AnimationActivator>()->SetEnabled(false);
    CustomActivate(object, false, {}, Note("hidden "));
    EXPECT_FALSE(object.IsActive());
    CustomActivate(object, true, 2, Note("shown"));
    EXPECT_TRUE(object.IsActive());
    EXPECT_EQ(calls, "hidden shown");
}

TEST_F(ActivatorTest, AViewStandsAtRestBeforeItTellsThatItComes)
{
    SceneObject& object = AuthoredFiles::Make("plain");
    ViewController& view = object.AddComponent<ViewController>();
    float place = 0;
    view.OnWillShow.Add(&view, [&] { place = object.GetTransform().GetLocalPosition().y; });
    for (int time = 1; time <= 3; ++time) {
        view.Push(true);
        EXPECT_EQ(place, 20) << time;
        EXPECT_EQ(object.GetTransform().GetLocalPosition().y, 10) << "the clip's first frame";
        world.Run(1.1);
        view.Pop(true);
        world.Run(0.6);
        EXPECT_FALSE(object.IsActive());
    }
}

TEST_F(ActivatorTest, WhatChangesWhileItsParentIsOffHasChangedWhenItIsBack)
{
    SceneObject& parent = SceneObject::Create("parent");
    SceneObject& object = AuthoredFiles::Make("plain");
    object.SetParent(&parent);
    CustomActivate(object, false);
    world.Run(0.6);
    const auto activateUnseen = [&](bool active) {
        parent.SetActive(false);
        CustomActivate(object, active, {}, Note("never"));
        parent.SetActive(true);
        world.Step();
        return object.IsActive();
    };
    EXPECT_TRUE(activateUnseen(true));
    EXPECT_EQ(object.GetTransform().GetLocalPosition().y, 20);
    EXPECT_FALSE(activateUnseen(false));
    EXPECT_EQ(calls, "");
}

TEST_F(ActivatorTest, ShowsAndHidesWithClips)
{
    SceneObject& object = AuthoredFiles::Make("plain");
    CustomActivate(object, true, 2, Note("shown "));
    world.Run(0.4);
    EXPECT_FLOAT_EQ(object.GetTransform().GetLocalPosition().y, 10) << "stands on the first frame while it waits";
    EXPECT_FALSE(IsActivated(object));
    world.Run(0.2);
    EXPECT_TRUE(IsActivated(object)) << "its own delay counts, not the one passed";
    world.Run(0.5);
    EXPECT_EQ(calls, "shown ");
    EXPECT_TRUE(object.GetComponent<ClipPlayer>()->IsPlaying("idle"));

    calls.clear();
    CustomActivate(object, true, {}, Note("shown "));
    world.Run(0.7);
    CustomActivate(object, false, {}, Note("hidden "));
    world.Run(0.1);
    CustomActivate(object, false, {}, Note("again "));
    EXPECT_FALSE(IsActivated(object));
    world.Run(1);
    EXPECT_EQ(calls, "hidden ") << "an interrupted show and a second hide never call back";
    EXPECT_FALSE(object.IsActive());
    EXPECT_EQ(Audio::CountPosted("POPUP_CLOSE"), 1);
    EXPECT_TRUE(object.GetComponent<BoxCollider>()->IsEnabled()) << "colliders are left alone unless asked for";
    CustomActivate(object, false, {}, Note("never"));
    world.Run(1);
    EXPECT_EQ(calls, "hidden ");
}

TEST_F(ActivatorTest, HidesFromWhereItIs)
{
    SceneObject& object = AuthoredFiles::Make("swaying");
    CustomActivate(object, true);
    world.Run(1.5);
    const auto height = [&] { return object.GetTransform().GetLocalPosition().y; };
    float last = height();
    ASSERT_GT(last, 35);
    CustomActivate(object, false);
    for (; object.IsActive(); last = height()) {
        world.Run(0.02);
        EXPECT_NEAR(height(), last, 6);
    }
}

TEST_F(ActivatorTest, AHideThatLeadsToAShowLeavesItShown)
{
    SceneObject& object = AuthoredFiles::Make("plain");
    CustomActivate(object, false, {}, [&] { CustomActivate(object, true); });
    world.Run(3);
    EXPECT_TRUE(object.IsActive());
}

TEST_F(ActivatorTest, WithoutAClipItShowsAtOnce)
{
    SceneObject& object = AuthoredFiles::Make("bare");
    CustomActivate(object, true, {}, Note("shown "));
    EXPECT_EQ(calls, "shown ");
    EXPECT_TRUE(IsActivated(object));
    CustomActivate(object, true, {}, [&] { CustomActivate(object, false); });
    EXPECT_FALSE(object.IsActive()) << "a callback that hides it again has the last word";
}

TEST_F(ActivatorTest, FollowsTheTagsOfStates)
{
    SceneObject& object = AuthoredFiles::Make("states");
    CustomActivate(object, true, 0.2f, Note("shown "));
    EXPECT_NEAR(Wait(), 0.75, 0.08);
    CustomActivate(object, false, {}, Note("hidden "));
    EXPECT_FALSE(object.GetComponent<BoxCollider>()->IsEnabled());
    EXPECT_NEAR(Wait(), 0.55, 0.08);
    EXPECT_EQ(calls, "shown hidden ");
    EXPECT_FALSE(object.IsActive());
}

TEST_F(ActivatorTest, SeveralAnimations)
{
    CustomActivate(AuthoredFiles::Make("three"), true, {}, Note("3"));
    EXPECT_NEAR(Wait(), 0.7, 0.08);
    EXPECT_EQ(calls, "333") << "once for each, when all have ended";

    SceneObject& chain = AuthoredFiles::Make("chain");
    CustomActivate(chain, true, {}, Note("c"));
    world.Run(0.1);
    EXPECT_TRUE(chain.Find("a")->GetComponent<ClipPlayer>()->IsPlaying());
    EXPECT_FALSE(chain.Find("b")->GetComponent<ClipPlayer>()->IsPlaying());
    EXPECT_NEAR(Wait(), 0.6, 0.08);
    EXPECT_EQ(calls, "333c");
}
