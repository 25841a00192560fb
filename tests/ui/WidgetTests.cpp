/*
 * Checks small interface components one at a time: buttons, dragging, movement, badges, fading,
 * size animations, a ring mesh, icons beside a text and sprites that depend on the language. All
 * tests but the one for the overlay make their object from a JSON template that the fixture
 * provides. They then send touches or call the component, run the world where the effect needs
 * time, and compare positions, looks, sounds or callbacks. The numbers they expect come from the
 * templates, so a change to a template usually needs one in its test.
 */
#include "platform/drawing/Camera.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/log/Log.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/objects/World.h"
#include "platform/sound/Audio.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/InputCamera.h"
#include "platform/touch/Touch.h"
#include "tests/support/AuthoredFiles.h"
#include "ui/shades/CloseOverlay.h"
#include "ui/texts/LanguageSelection.h"
#include "ui/toolbox/DonutQuad.h"
#include "ui/toolbox/HooverNode.h"
#include "ui/widgets/AnimateDetailAlpha.h"
#include "ui/widgets/ButtonStateDisplay.h"
#include "ui/widgets/DraggableObject.h"
#include "ui/widgets/LocalLerpToPosition.h"
#include "ui/widgets/NotificationBadge.h"

namespace {

struct WidgetTest : testing::Test {
    // In these templates, "." refers to the object that has the component, and a name such as
    // "face" refers to one of its children.
    AuthoredFiles files{
        {"templates/button.json", R"({"components": [{"type": "BoxCollider"}, {"type": "ClickableItem"},
            {"type": "ButtonStateDisplay", "m_uiItem": ".", "m_offsetTransform": "face", "m_downOffset": [0, -6, 0],
             "m_buttonDefault": "up", "m_buttonDown": "down", "m_disabledButton": "off"}],
            "children": [{"name": "face"}, {"name": "up"}, {"name": "down"}, {"name": "off", "active": false}]})"},
        {"templates/tile.json",
         R"({"position": [100, 200], "components": [{"type": "BoxCollider"}, {"type": "ClickableItem"},
            {"type": "DraggableObject", "m_interactionCollider": "."}, {"type": "LocalLerpToPosition"}]})"},
        {"templates/faded.json",
         R"({"components": [{"type": "AnimateDetailAlpha", "m_sprites": "s", "m_textMeshes": "t",
            "m_detailAlpha": 0.5}], "children": [{"name": "s", "components": [{"type": "Sprite"}]},
            {"name": "t", "components": [{"type": "TextMesh"}]}]})"},
        {"clips/grow.json", R"({"tracks": {":AnimateDetailSpriteDimensions.m_dimensions.x": [[0, 10], [0.2, 30]]}})"},
        {"templates/growing.json",
         R"({"components": [{"type": "ClipPlayer"}, {"type": "SlicedSprite", "m_dimensions": [10, 20]},
            {"type": "AnimateDetailSpriteDimensions", "m_sprite": "."}]})"},
        {"templates/ring.json", R"({"components": [{"type": "MeshRenderer"}, {"type": "DonutQuad", "m_hole": 0.5}]})"},
        {"templates/floating.json", R"({"components": [{"type": "HooverNode", "m_hooverNode": "node"}],
            "children": [{"name": "node"}]})"},
        {"templates/line.json", R"({"components": [{"type": "TextMesh"}, {"type": "AlignSpritesToSidesofText",
            "m_leftIcon": "left", "m_rightIcon": "right", "m_padding": 10}],
            "children": [{"name": "left"}, {"name": "right", "position": [0, 5]}]})"},
        {"templates/picture.json", R"({"components": [{"type": "Sprite"},
            {"type": "LocalisedSprite", "m_originalSpriteName": "sha"}]})"},
        {"clips/shrink.json", R"({"tracks": {"scale": [[0, 1], [0.2, 0]]}})"},
        {"templates/fading_dot.json", R"({"components": [{"type": "ClipPlayer"},
            {"type": "AnimationActivator", "m_animClipHide": "clip:shrink"}],
            "children": [{"name": "text", "components": [{"type": "TextMesh"}]}]})"},
        {"templates/dot.json", R"({"children": [{"name": "text", "components": [{"type": "TextMesh"}]}]})"},
    };
    // It is declared after the files, so the templates and clips are there before the world is
    // created and remain until it has been destroyed.
    World world;

    WidgetTest()
    {
        SceneObject& camera = SceneObject::Create("camera");
        camera.SetTag("MainCamera");
        camera.AddComponent<Camera>();
        camera.AddComponent<InputCamera>();
    }
};

} // namespace

TEST_F(WidgetTest, ButtonsLookPressedOrDisabled)
{
    SceneObject& object = AuthoredFiles::Make("button");
    ButtonStateDisplay& button = *object.GetComponent<ButtonStateDisplay>();
    // Steps the world first, so that the last touch or change has taken effect, and then joins the
    // names of the active looks. Two looks at once would give "updown", for example, so comparing
    // with one name also proves that the others are hidden.
    const auto visibleLook = [&] {
        world.Step();
        std::string names;
        for (const char* name : {"up", "down", "off"})
            if (object.Find(name)->IsActive()) names += name;
        return names;
    };
    for (int i = 0; i < 3; ++i) { // must leave only one subscription, or the sounds below are played more than once
        object.SetActive(false);
        object.SetActive(true);
    }
    EXPECT_EQ(visibleLook(), "up");
    // The template has no position, so the button is at the origin, where this touch hits it.
    Touch::Press(0, 0);
    EXPECT_EQ(visibleLook(), "down");
    // This is the template's `m_downOffset`, which must be taken back on release.
    EXPECT_EQ(object.Find("face")->GetTransform().GetLocalPosition().y, -6);
    Touch::Release();
    EXPECT_EQ(visibleLook(), "up");
    EXPECT_EQ(object.Find("face")->GetTransform().GetLocalPosition().y, 0);
    EXPECT_EQ(Audio::CountPosted("BUTTON_DOWN"), 1);
    EXPECT_EQ(Audio::CountPosted("BUTTON_UP"), 1);

    Touch::Press(0, 0);
    world.Step();
    Touch::Move(300, 300);
    // The look changes back as soon as the finger has left the button, before it is lifted.
    EXPECT_EQ(visibleLook(), "up");
    Touch::Release();
    world.Step();
    // The first press has given one of the two sounds and this one the other, whether it is played
    // at leaving the button or at the release.
    EXPECT_EQ(Audio::CountPosted("BUTTON_UP"), 2)
        << "the sound isn't played exactly once if the finger slides off the button";

    button.SetInteractable(false);
    Touch::Press(0, 0);
    EXPECT_EQ(visibleLook(), "off");
    Touch::Release();
    EXPECT_EQ(visibleLook(), "off");
    // The count is still that of the two presses before, as a disabled button makes no sound.
    EXPECT_EQ(Audio::CountPosted("BUTTON_DOWN"), 2);
    button.SetInteractable(true);
    EXPECT_EQ(visibleLook(), "up");

    // The button is disabled by its own click, while the touch is still being handled. Its face
    // must nevertheless get back from -6 to 0.
    object.GetComponent<ClickableItem>()->OnClick.Add(&object, [&] { button.SetInteractable(false); });
    Touch::Tap(0, 0);
    world.Run(0.1);
    EXPECT_EQ(object.Find("face")->GetTransform().GetLocalPosition().y, 0)
        << "the button still looks pressed after its click has disabled it";
}

TEST_F(WidgetTest, DraggableObjectsReportTheFingersPosition)
{
    SceneObject& tile = AuthoredFiles::Make("tile");
    DraggableObject& drag = *tile.GetComponent<DraggableObject>();
    std::string events;
    Vector3 finger(0);
    drag.OnDragBegin.Add(&tile, [&] { events += "begin "; });
    drag.OnDragUpdate.Add(&tile, [&](Vector3 position) { finger = position; });
    drag.OnDragEnd.Add(&tile, [&] { events += "end "; });
    const auto press = [&] {
        // This is the position in the tile's template, so the press hits its collider.
        Touch::Press(100, 200);
        world.Step();
    };
    press();
    Touch::Release();
    world.Step();
    EXPECT_EQ(events, "") << "a drag has begun before dragging was enabled";

    // Dragging is off until this call, so the press before it has reported nothing.
    drag.SetDragEnabled(true);
    press();
    Touch::Move(-50, 30);
    world.Run(0.1);
    // The update gives the finger's position and not the distance from the press, which would be
    // -150 and -170.
    EXPECT_NEAR(finger.x, -50, 0.01);
    EXPECT_NEAR(finger.y, 30, 0.01);
    // Dragging is switched off in the middle of a drag, and the finger is lifted afterwards.
    // Together they must report one end: neither none, which would leave a listener waiting, nor
    // two.
    drag.SetDragEnabled(false);
    Touch::Release();
    world.Step();
    EXPECT_EQ(events, "begin end ");
}

TEST_F(WidgetTest, ObjectsReturnToTheirPositionUprightAndAtFullSize)
{
    SceneObject& tile = AuthoredFiles::Make("tile");
    Transform& transform = tile.GetTransform();
    LocalLerpToPosition& mover = *tile.GetComponent<LocalLerpToPosition>();
    transform.SetLocalEulerAngles({0, 0, 40});
    transform.SetLocalScale(2);
    int arrived = 0;
    mover.StartReturnLocal({0, 0, 0}, /*overTime=*/1, [&] { ++arrived; });
    world.Run(0.5); // half of the way from (100, 200)
    // At half of the time, x has gone from 100 to 50, the scale from 2 to 1.5 and the angle from
    // 40 to 20 degrees. The tolerances allow for the length of the world's steps.
    EXPECT_NEAR(transform.GetLocalPosition().x, 50, 4);
    EXPECT_NEAR(transform.GetLocalScale().x, 1.5, 0.05);
    EXPECT_NEAR(transform.GetLocalEulerAngles().z, 20, 2);
    mover.MoveTowards({500, 0, 0}); // cancels the return
    // The return would have arrived 0.5 seconds from here, so a run of a whole second shows that
    // its callback has been dropped.
    world.Run(1);
    EXPECT_EQ(arrived, 0);

    // With no time to take, the object must arrive and call back within the call itself, as no
    // step follows. It also has to replace the movement that was started above.
    mover.StartReturnLocal({7, 8, 9}, /*overTime=*/0, [&] { ++arrived; });
    EXPECT_EQ(arrived, 1);
    EXPECT_EQ(transform.GetLocalPosition(), Vector3(7, 8, 9));
    EXPECT_EQ(transform.GetLocalScale(), Vector3(1));
    EXPECT_EQ(transform.GetLocalRotation(), Quaternion(1, 0, 0, 0));
}

TEST_F(WidgetTest, AHooverNodeFloatsWithinItsRange)
{
    SceneObject& object = AuthoredFiles::Make("floating");
    const Transform& node = object.Find("node")->GetTransform();
    float farthest = 0;
    // These are 600 samples over 60 seconds. One sample wouldn't do, as the node may be close to
    // its middle at that moment.
    for (int i = 0; i < 600; ++i) {
        world.Run(0.1);
        farthest = std::max(farthest, std::abs(node.GetLocalPosition().x));
    }
    EXPECT_GT(farthest, 3) << "within a minute, the object has hardly moved";
    EXPECT_LE(farthest, 10);
    EXPECT_NE(node.GetLocalPosition().y, 0);
}

TEST_F(WidgetTest, BadgesStayInTheCornerOfTheirButtonUntilItIsClicked)
{
    SceneObject& button = AuthoredFiles::Make("button");
    ClickableItem& item = *button.GetComponent<ClickableItem>();
    BoxCollider& collider = *button.GetComponent<BoxCollider>();
    // Half of this size puts the upper right corner at (50, 30), so a badge 10 units inside it is
    // at (40, 20).
    collider.SetSize({100, 60, 0});
    // A `Ref` becomes false once its target is destroyed, which the checks after the click rely
    // on. A plain reference would be left dangling there.
    const Ref<NotificationBadge> badge = button.AddComponent<NotificationBadge>();
    badge->ShowBadge(Template::Get("dot"), item, collider, "1");
    badge->ShowBadge("2"); // changes only the text
    const Ref<SceneObject> dot = button.Find("dot");
    ASSERT_TRUE(dot);
    EXPECT_EQ(dot->GetTransform().GetLocalPosition(), Vector3(40, 20, 0)); // 10 units from the corner, on both axes
    EXPECT_EQ(dot->Find("text")->GetComponent<TextMesh>()->GetText(), "2");
    // The click is raised directly, without a touch or a step. As "dot" has no clip for hiding, it
    // must be gone as soon as the call returns.
    item.OnClick();
    EXPECT_FALSE(dot);
    EXPECT_FALSE(badge) << "the badge's component is left, although a badge is shown only once";

    button.AddComponent<NotificationBadge>().ShowBadge(Template::Get("fading_dot"), item, collider, "!");
    item.OnClick();
    // The clip "shrink" takes 0.2 seconds, so after 0.1 the badge is still there, on its way out.
    world.Run(0.1);
    EXPECT_TRUE(button.Find("fading_dot"));
    // This interrupts the clip, which then can't remove the badge at its end. Without a removal at
    // this point, the badge would be back when the button is active again.
    button.SetActive(false); // as when the click has opened another screen
    button.SetActive(true);
    EXPECT_FALSE(button.Find("fading_dot"));
}

TEST_F(WidgetTest, SpritesAndTextsFadeTogether)
{
    SceneObject& object = AuthoredFiles::Make("faded");
    AnimateDetailAlpha& alpha = *object.GetComponent<AnimateDetailAlpha>();
    const Sprite& sprite = *object.Find("s")->GetComponent<Sprite>();
    // Nothing has set the alpha yet, so the sprite starts at 0 and not at the 0.5 of
    // `m_detailAlpha`.
    EXPECT_EQ(sprite.GetAlpha(), 0) << "the sprite is visible at the start";
    alpha.SetAlpha(0.5f);
    EXPECT_EQ(sprite.GetAlpha(), 0.25f); // 0.5 times the template's `m_detailAlpha`
    EXPECT_EQ(object.Find("t")->GetComponent<TextMesh>()->GetAlpha(), 0.25f);
}

TEST_F(WidgetTest, AClipAnimatesTheSizeOfAPanel)
{
    SceneObject& object = AuthoredFiles::Make("growing");
    SlicedSprite& panel = *object.GetComponent<SlicedSprite>();
    // The clip moves the width from 10 to 30 within 0.2 seconds, so the run below goes past its
    // end. It has no track for the height, which therefore has to stay at the template's 20.
    object.GetComponent<ClipPlayer>()->Play("grow");
    world.Run(0.3);
    EXPECT_EQ(panel.GetDimensions(), Vector2(30, 20))
        << "the height has changed, although the clip only animates the width";
    // If the animated component went on writing its value after the clip, the next step would set
    // the panel back to (30, 20).
    panel.SetDimensions({50, 60});
    world.Step();
    EXPECT_EQ(panel.GetDimensions(), Vector2(50, 60)) << "the panel can't be resized after the clip has ended";
}

TEST_F(WidgetTest, ARingHasAHole)
{
    const Mesh& ring = AuthoredFiles::Make("ring").GetComponent<MeshRenderer>()->GetMesh();
    ASSERT_EQ(ring.positions.size(), 8u); // four outer corners, and then the four of the hole
    EXPECT_EQ(ring.positions[0], Vector3(-0.5f, 0.5f, 0));
    // A hole of 0.5 is half as wide as the ring, so its corners are at 0.25 instead of 0.5. Corner
    // i + 4 of the hole belongs to outer corner i.
    EXPECT_EQ(ring.positions[4], Vector3(-0.25f, 0.25f, 0));
    EXPECT_EQ(ring.uvs[1], Vector2(1, 1));
    // Texture coordinates are positions moved by 0.5: the lower right corner of the hole, at
    // (0.25, -0.25), gets (0.75, 0.25).
    EXPECT_EQ(ring.uvs[6], Vector2(0.75f, 0.25f));
    // Each of the four sides between the outer edge and the hole takes two triangles, which makes
    // 8 triangles with 3 indices each.
    EXPECT_EQ(ring.triangles.size(), 24u);
}

TEST_F(WidgetTest, CloseOverlayReportsATapFarFromItsPanel)
{
    SceneObject& panel = SceneObject::Create("panel");
    panel.GetTransform().SetPosition({200, 300, 0});
    panel.AddComponent<BoxCollider>();
    panel.AddComponent<ClickableItem>();
    int dismissed = 0;
    panel.AddComponent<CloseOverlay>().OnDismiss.Add(&panel, [&] { ++dismissed; });
    world.Step();
    // This is 570 units to the left of the panel and 960 below it, so the overlay has to reach far
    // beyond the panel, even when the panel isn't in the middle.
    Touch::Tap(-370, -660);
    world.Run(0.1);
    EXPECT_EQ(dismissed, 1);
}

TEST_F(WidgetTest, IconsStayAtBothEndsOfAText)
{
    SceneObject& line = AuthoredFiles::Make("line");
    world.Step();
    TextMesh& text = *line.GetComponent<TextMesh>();
    // The second word is shorter, so the icons have to move inwards again and not only keep clear
    // of the longest text so far.
    for (const char* words : {"HARVEST", "CUP"}) {
        text.SetText(words);
        world.Step();
        const float side = text.GetEstimatedBounds().Width() / 2 + 10; // with the padding
        EXPECT_FLOAT_EQ(line.Find("left")->GetTransform().GetLocalPosition().x, -side);
        EXPECT_FLOAT_EQ(line.Find("right")->GetTransform().GetLocalPosition().x, side);
        // Only x follows the text; the y of 5 comes from the template and must be kept.
        EXPECT_EQ(line.Find("right")->GetTransform().GetLocalPosition().y, 5);
    }
}

TEST_F(WidgetTest, LocalisedSpritesDependOnTheLanguage)
{
    const auto shown = [](Language language, const char* name) {
        LanguageSelection::SetAppLanguage(language);
        // The language is set before the picture is made. The name has to differ between calls,
        // because the earlier picture still exists and `Scenes::Find` might return that one.
        AuthoredFiles::Make("picture").SetName(name);
        World::Current().Step();
        return std::string(Scenes::Find(name)->GetComponent<Sprite>()->GetSprite());
    };
    EXPECT_EQ(shown(Language::de, "a"), "shade"); // "sha" + "de"
    Log::Capture log;
    // There is no "sha" + "sv", so the name falls back to "sha" + "en".
    EXPECT_EQ(shown(Language::sv, "b"), "shaen") << "the English sprite isn't shown in place of a missing one";
}
