/*
 * Checks the components that fit texts, sprites, cameras and touch areas to a size, a neighbour or
 * the screen. The fixture holds templates as JSON; the tests make objects from them, let the world
 * run where the components need a frame to start, and then change a text, the screen, the device
 * or a collider. Scales, sizes and positions are compared with values worked out from the numbers
 * in the template.
 */
#include "platform/device/RecordingDevice.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/CameraAnchor.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/log/Log.h"
#include "platform/objects/World.h"
#include "platform/touch/BoxCollider.h"
#include "tests/support/AuthoredFiles.h"

namespace {

struct FittingTest : testing::Test {
    // Built before `world` and destroyed after it, as members follow the order of their
    // declaration, so the templates exist for as long as the world does. The tests repeat numbers
    // from this JSON; change both together.
    AuthoredFiles files{
        {"templates/width.json", R"({"components": [{"type": "TextMesh", "m_text": "some words that are too long"},
            {"type": "ScaleTextToFitWidth", "m_maxWidth": 200}]})"},
        {"templates/height.json", R"({"components": [{"type": "TextMesh", "m_text": "three\nlines\nhere"},
            {"type": "ScaleTextToFitHeight", "m_maxHeight": 60}]})"},
        {"templates/rows.json", R"({"components": [{"type": "TextMesh", "m_text": "a\nb\nc"},
            {"type": "ScaleTextDownToFitOnRows", "m_rows": 2}]})"},
        {"templates/pair.json", R"({"components": [{"type": "ScaleTextsToFitWidth", "m_maxWidth": 100, "text1": "a",
            "text2": "b"}], "children": [{"name": "a", "components": [{"type": "TextMesh", "m_text": "short"}]},
            {"name": "b", "components": [{"type": "TextMesh", "m_text": "this one is longer"}]},
            {"name": "c", "components": [{"type": "TextMesh"}, {"type": "CopyScaleFromText", "m_copyScale": "a"}]},
            {"name": "d", "components": [{"type": "GradientTextMesh", "m_text": "Größe"}, {"type": "ToUpper"}]}]})"},
        {"templates/aligned.json",
         R"({"components": [{"type": "TextAlign", "m_AlignTo": "name", "m_textToAlign": "points", "m_position": "Right",
            "m_distance": 10, "m_centerInView": true}, {"type": "SpriteAlignToText", "m_AlignTo": "name",
            "m_spriteToAlign": "icon", "m_distance": 20, "m_offset": [0, 3]}],
            "children": [{"name": "name", "position": [0, 40], "components": [{"type": "TextMesh", "m_text": "Astrid"}]},
            {"name": "points", "components": [{"type": "TextMesh", "m_text": "12"}]},
            {"name": "icon", "components": [{"type": "Sprite"}]},
            {"name": "frame", "components": [{"type": "SlicedSprite"}, {"type": "AdjustSpriteToText", "m_AdjustTo":
             "name", "m_paddingLeft": 10, "m_paddingRight": 20, "m_minSize": [100, 80], "m_scale": [2, 1],
             "m_offset": [5, 6]}]}]})"},
        {"templates/screen.json",
         R"({"components": [{"type": "ScreenRatioController", "m_cameras": ["main", "deep"]}],
            "children": [{"name": "main", "tag": "MainCamera", "components": [{"type": "Camera"}]},
            {"name": "deep", "components": [{"type": "Camera", "m_layers": ["3D"], "m_orthographic": false}]},
            {"name": "ground", "components": [{"type": "Sprite"}, {"type": "ScaleToFitCamera"}]},
            {"name": "panel", "components": [{"type": "SlicedSprite", "m_dimensions": [10, 20]},
             {"type": "StretchToFillScreen", "m_side": "Width"}]},
            {"name": "band", "components": [{"type": "SlicedSprite", "m_dimensions": [10, 20]},
             {"type": "ScaleToFitWidth", "m_scaleHeight": false}]},
            {"name": "touch", "components": [{"type": "BoxCollider"}, {"type": "ScaleColliderToCamera",
             "m_collider": "touch"}]},
            {"name": "back", "components": [{"type": "ScaleBackgroundScript"}]},
            {"name": "large", "components": [{"type": "CameraScale"}]},
            {"name": "edges", "components": [{"type": "EdgesForBackground", "m_camera": "main",
             "isSidePadding": true}]}]})"},
        {"templates/bars.json",
         R"({"components": [{"type": "IphoneXTopBarsScaling", "m_topBarAnchor": "top", "m_bottomBarAnchors": ["bottom"],
             "m_topbarBackground": "top", "m_bottombarBackground": "bottom", "m_selectionBackground": "chosen"}],
            "children": [{"name": "top", "components": [{"type": "CameraAnchor", "m_offset": [9, -10]},
              {"type": "SlicedSprite", "m_dimensions": [700, 140]}]},
            {"name": "badge", "components": [{"type": "CameraAnchor", "m_offset": [9, -10]},
              {"type": "IphoneXAnchorPaddig", "m_anchor": "badge"}]},
            {"name": "bottom", "components": [{"type": "CameraAnchor", "m_anchor": "LowerCenter"},
              {"type": "SlicedSprite", "m_dimensions": [600, 110]}]},
            {"name": "chosen", "components": [{"type": "SlicedSprite", "m_dimensions": [600, 110]}]}]})"},
        {"templates/packed.json",
         R"({"components": [{"type": "BoxCollider", "m_size": [500, 50]}, {"type": "AnchorColliders", "m_padding": 10,
             "m_containerCollider": ".", "m_childColliders": [{"collider": "a"}, {"collider": "b"},
             {"collider": "c", "anchor": "Right"}]}],
            "children": [{"name": "a", "components": [{"type": "BoxCollider", "m_size": [60, 50]}]},
             {"name": "b", "components": [{"type": "BoxCollider", "m_size": [80, 50]}]},
             {"name": "c", "components": [{"type": "BoxCollider", "m_size": [100, 50]}]}]})"},
    };
    World world;

    // An empty path means the object itself. The results of `Find` and `GetComponent` aren't
    // checked, so the path must lead to an object with a TextMesh.
    static TextMesh& Text(const SceneObject& object, std::string_view path = {})
    {
        return *(path.empty() ? object : *object.Find(path)).GetComponent<TextMesh>();
    }
    static Vector3 PositionOf(const SceneObject& object, std::string_view path)
    {
        return object.Find(path)->GetTransform().GetLocalPosition();
    }
};

} // namespace

TEST_F(FittingTest, TextsShrinkToTheirMaximumSize)
{
    TextMesh& wide = Text(AuthoredFiles::Make("width"));
    TextMesh& high = Text(AuthoredFiles::Make("height"));
    TextMesh& rows = Text(AuthoredFiles::Make("rows"));
    // Must be measured before the first step, as the fitting then changes the scale and with it
    // the estimated bounds. A text 400 units wide, for example, would need the scale 200 / 400 =
    // 0.5.
    const float width = wide.GetEstimatedBounds().Width();
    const float height = high.GetEstimatedBounds().Height();
    world.Step();
    EXPECT_NEAR(wide.GetScale().x, 200 / width, 0.001);
    EXPECT_NEAR(wide.GetEstimatedBounds().Width(), 200, 0.5);
    EXPECT_NEAR(high.GetScale().y, 60 / height, 0.001);
    EXPECT_NEAR(rows.GetScale().x, 0.1f, 0.001)
        << "the scale isn't the smallest one, although three forced lines never fit on two";

    // No step follows, so `SetText` itself must lead to a new fit. A text with enough room gets
    // the scale 1 again and isn't enlarged to 200 units.
    wide.SetText("short");
    EXPECT_EQ(wide.GetScale(), Vector3(1));
    wide.SetText("this text is as long as the one before, or longer");
    EXPECT_NEAR(wide.GetEstimatedBounds().Width(), 200, 0.5);

    // Without forced breaks the number of lines depends on the scale: smaller letters put more
    // words into a line of 200 units, until two lines are enough. The scale must also recover from
    // the 0.1 of the text before.
    rows.SetText("a few words that need three lines");
    rows.SetWrapWidth(200);
    EXPECT_EQ(rows.GetLineCount(), 2);
    EXPECT_GT(rows.GetScale().x, 0.6f);
    // "^C33FFFFFF" only sets the colour. The long word mustn't be broken to fill the second line.
    rows.SetText("^C33FFFFFFGlückswürfelbecher");
    EXPECT_EQ(rows.GetLines(), "Glückswürfelbecher");
    EXPECT_GT(rows.GetScale().x, 0.6f);
}

TEST_F(FittingTest, TextsShareTheirScaleAndStayInCapitals)
{
    const SceneObject& pair = AuthoredFiles::Make("pair");
    // The scale passes through two components, so it gets some time to arrive: the pair fits `a`
    // and `b`, and `c` copies the scale of `a`.
    world.Run(0.1);
    EXPECT_LT(Text(pair, "a").GetScale().x, 1);
    EXPECT_EQ(Text(pair, "a").GetScale(), Text(pair, "b").GetScale());
    EXPECT_EQ(Text(pair, "c").GetScale(), Text(pair, "a").GetScale());
    // At first `b` was the longer text and decided the scale of both. Now `a` decides: it must
    // fill the 100 units, and `b` has to follow.
    Text(pair, "a").SetText("now this is the longer of the two");
    world.Run(0.1);
    EXPECT_NEAR(Text(pair, "a").GetEstimatedBounds().Width(), 100, 0.5);
    EXPECT_EQ(Text(pair, "c").GetScale(), Text(pair, "b").GetScale());

    // The capital form of ß is SS, so five letters become six; replacing letter by letter in place
    // wouldn't do.
    EXPECT_EQ(Text(pair, "d").GetText(), "GRÖSSE");
    Text(pair, "d").SetText("neu");
    EXPECT_EQ(Text(pair, "d").GetText(), "NEU");
}

TEST_F(FittingTest, NeighboursAndFramesFollowTheLengthOfAText)
{
    const SceneObject& object = AuthoredFiles::Make("aligned");
    world.Step();
    TextMesh& name = Text(object, "name");
    const float points = Text(object, "points").GetEstimatedBounds().Width();
    for (const char* text : {"Astrid", "Bartholomäus"}) {
        name.SetText(text);
        const float half = name.GetEstimatedBounds().Width() / 2;
        // The pair reaches from x - half to x + half + 10 + points, and its middle must be 0. The
        // width of the name cancels out: with points 30 units wide, x is -(30 + 10) / 2 = -20 for
        // the short and the long name alike.
        const float x = -(points + 10) / 2; // the name and the points are centred as a pair
        EXPECT_NEAR(PositionOf(object, "name").x, x, 0.01);
        EXPECT_NEAR(PositionOf(object, "points").x, x + half + 10 + points / 2, 0.01);
        EXPECT_NEAR(PositionOf(object, "icon").x, x - half - 20, 0.01);
        // The icon's offset of 3 is subtracted, whereas the frame's offset below is added.
        EXPECT_EQ(PositionOf(object, "icon").y, PositionOf(object, "name").y - 3);
    }
    const auto& frame = *object.Find("frame")->GetComponent<SlicedSprite>();
    // The padding is added before the scale and so grows with it: a name 170 units wide gives (170
    // + 30) * 2 = 400.
    constexpr float Padding = 10 + 20, Scale = 2;
    EXPECT_NEAR(frame.GetDimensions().x, (name.GetEstimatedBounds().Width() + Padding) * Scale, 0.01);
    EXPECT_EQ(PositionOf(object, "frame"), PositionOf(object, "name") + Vector3(5, 6, 0));
    // An empty text leaves only the padding of 30, which is less than the minimum of 100. So the
    // minimum counts: 100 * 2 = 200 for the width and 80 * 1 = 80 for the height.
    name.SetText("");
    EXPECT_EQ(frame.GetDimensions(), Vector2(200, 80)) << "the frame hasn't its smallest size, which is scaled, too";

    Log::Capture log;
    // The unsuitable anchor causes a message, but the alignment goes on. The name is still empty,
    // so half its width is 0 and drops out of the expected distance.
    name.SetAnchor(Anchor::MiddleLeft);
    EXPECT_TRUE(log.Contains("only works for center text anchor at the moment"));
    EXPECT_NEAR(PositionOf(object, "points").x, PositionOf(object, "name").x + 10 + points / 2, 0.01)
        << "the points aren't beside the name any more";
}

TEST_F(FittingTest, CamerasAndBackgroundsFitScreensOfEveryShape)
{
    const SceneObject& screen = AuthoredFiles::Make("screen");
    world.Step();
    const auto& main = *screen.Find("main")->GetComponent<Camera>();
    const auto& deep = *screen.Find("deep")->GetComponent<Camera>();
    struct Case {
        Vector2 pixels;
        float zoom;
        // In units, not pixels: pixels / zoom. A width of 600 at the zoom 0.8 shows 750 units, and
        // a height of 1334 shows 1667.5.
        Vector2 visible;
        bool hasEdges; // whether the decoration at the sides is visible
    };
    // The last case is the second one again: everything must fit a narrow screen after a wide one, too.
    for (const Case& test : {Case{{750, 1334}, 1, {750, 1334}, false}, Case{{600, 1334}, 0.8f, {750, 1667.5f}, false},
                             Case{{900, 1334}, 1, {900, 1334}, false}, Case{{901, 1334}, 1, {901, 1334}, true},
                             Case{{600, 1334}, 0.8f, {750, 1667.5f}, false}}) {
        // The scene is already running and no step follows, so everything checked below must react
        // to the change of the size itself.
        Screen::SetSize(test.pixels);
        const Vector2 roundedUp = glm::ceil(test.visible - 0.01f); // 750.001, too, becomes 750
        EXPECT_FLOAT_EQ(main.GetZoom(), test.zoom);
        EXPECT_FLOAT_EQ(deep.GetZoom(), test.zoom)
            << "the perspective camera hasn't the zoom that the main camera needs";
        EXPECT_NEAR(screen.Find("ground")->GetTransform().GetLocalScale().y, roundedUp.y, 1);
        constexpr float Border = 4; // the panel is a little wider than the screen
        EXPECT_NEAR(screen.Find("panel")->GetComponent<SlicedSprite>()->GetDimensions().x, roundedUp.x + Border, 1);
        EXPECT_EQ(screen.Find("panel")->GetComponent<SlicedSprite>()->GetDimensions().y, 20);
        EXPECT_NEAR(screen.Find("band")->GetComponent<SlicedSprite>()->GetDimensions().x, test.visible.x, 0.1);
        EXPECT_GE(screen.Find("touch")->GetComponent<BoxCollider>()->GetSize().x, test.visible.x - 0.1);
        // The same on every screen, unlike `back` in the next check, which makes up for the zoom:
        // 1 / 0.8 = 1.25 on the narrow screen.
        EXPECT_EQ(screen.Find("large")->GetTransform().GetLocalScale(), Vector3(1.2f, 1.2f, 1));
        EXPECT_FLOAT_EQ(screen.Find("back")->GetTransform().GetLocalScale().y, 1 / test.zoom);
        // The widths 900 and 901 lie on the two sides of the limit from which the edges are shown.
        EXPECT_EQ(screen.Find("edges")->IsActive(), test.hasEdges) << test.pixels.x;
    }
}

TEST_F(FittingTest, BarsLeaveRoomForANotch)
{
    for (const char* model : {"Recording", "iPhone10,6"}) {
        // Must be set before `Make`, since the results are read right after it, without a step of
        // the world.
        RecordingDevice::Current().model = model;
        const bool isNotched = model[0] == 'i'; // then there are 72 units more at the top, and 32 at the bottom
        const SceneObject& bars = AuthoredFiles::Make("bars");
        const auto size = [&](const char* name) {
            return bars.Find(name)->GetComponent<SlicedSprite>()->GetDimensions();
        };
        // A notch moves both anchors from -10 to -10 - 72 = -82 and sets their x from 9 to 0. Two
        // different components do this, one for the bar and one for the badge, and they must
        // agree.
        for (const char* upper : {"top", "badge"})
            EXPECT_EQ(bars.Find(upper)->GetComponent<CameraAnchor>()->GetOffset(),
                      isNotched ? Vector2(0, -82) : Vector2(9, -10));
        EXPECT_EQ(bars.Find("bottom")->GetComponent<CameraAnchor>()->GetOffset().y, isNotched ? 32 : 0);
        // The bar grows by as much as its anchor moves: 140 + 72 = 212. For the lower one it is
        // 110 + 32 = 142.
        EXPECT_EQ(size("top"), isNotched ? Vector2(700, 212) : Vector2(700, 140));
        // With a notch, the lower bar also becomes as wide as the upper one.
        EXPECT_EQ(size("bottom"), isNotched ? Vector2(700, 142) : Vector2(600, 110));
        EXPECT_EQ(size("chosen"), size("bottom"));
    }
}

TEST_F(FittingTest, TouchAreasLieSideBySideFromTheEdges)
{
    const SceneObject& object = AuthoredFiles::Make("packed");
    world.Step();
    // The areas are 60, 80 and 100 units wide, 10 apart; the last one is at the right edge of the container.
    EXPECT_EQ(PositionOf(object, "a").x, 10);
    // The expected values are left edges, counted from the left edge of the container: 10 + 60 +
    // 10 = 80.
    EXPECT_EQ(PositionOf(object, "b").x, 80);
    // Anchored to the right, so it is counted from the other end, whatever the width of its
    // neighbours: 500 - 10 - 100 = 390.
    EXPECT_EQ(PositionOf(object, "c").x, 390);
    // Only the container changes. The packing must notice this in the next frame and move `c` to
    // 600 - 10 - 100 = 490.
    object.GetComponent<BoxCollider>()->SetSize({600, 50, 0});
    world.Step();
    EXPECT_EQ(PositionOf(object, "c").x, 490);
}
