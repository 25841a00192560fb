/*
 * Feeds taps, moves, mouse and keys into a world and compares the events that come out. Calls to
 * `Touch` only queue input, which the following steps turn into events, so a check comes after a
 * step. The items of `TouchTest` write into one shared list, and reading it empties it, so a check
 * sees just the frames since the last reading. The camera is chosen before distance counts; a
 * smaller z is nearer. The tests at the end cover colliders, the back key and the keyboard without
 * that fixture.
 */
#include "platform/drawing/Camera.h"
#include "platform/drawing/Mask.h"
#include "platform/drawing/Screen.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/World.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/InputCamera.h"
#include "platform/touch/Keyboard.h"
#include "platform/touch/Touch.h"

#include <gtest/gtest.h>

namespace {

using Calls = std::vector<std::string>;

class TouchTest : public testing::Test {
protected:
    TouchTest() { m_boardInput = &AddCamera("Board", /*depth=*/1); }

    InputCamera& AddCamera(std::string_view layer, float depth)
    {
        SceneObject& object = SceneObject::Create(std::string(layer) + "Camera");
        auto& camera = object.AddComponent<Camera>();
        // Each camera made here shows a single layer, so an item gets touches only through the
        // camera for its layer.
        camera.SetLayers({std::string(layer)});
        camera.SetDepth(depth);
        object.GetTransform().SetPosition({0, 0, -500});
        return object.AddComponent<InputCamera>();
    }

    // Adds an item that notes its events in `calls`: "name down", "name click" and so on. "up" comes only if the finger
    // slides off the item, or if the item is disabled, and "release" whenever the finger is lifted.
    ClickableItem& AddItem(const std::string& name, Vector3 position, Vector3 size, std::string_view layer = "Board",
                           SceneObject* parent = nullptr)
    {
        SceneObject& object = SceneObject::Create(name, parent);
        object.SetLayer(layer);
        // Counts from the parent if there is one, so a cell at z = -5 in a list at z = 5 lies at
        // 0.
        object.GetTransform().SetLocalPosition(position);
        object.AddComponent<BoxCollider>().SetSize(size);
        auto& item = object.AddComponent<ClickableItem>();
        // `name` is captured by value, because the caller's string may be gone when the event
        // comes.
        item.OnDown.Add(&item, [this, name] { calls.push_back(name + " down"); });
        item.OnUp.Add(&item, [this, name] { calls.push_back(name + " up"); });
        item.OnClick.Add(&item, [this, name] { calls.push_back(name + " click"); });
        item.OnRelease.Add(&item, [this, name] { calls.push_back(name + " release"); });
        item.OnHoverOver.Add(&item, [this, name] { calls.push_back(name + " over"); });
        item.OnHoverOut.Add(&item, [this, name] { calls.push_back(name + " out"); });
        return item;
    }

    // Runs some frames, and returns what the items have noted in them.
    Calls StepAndGetCalls(int frames = 1)
    {
        for (int i = 0; i < frames; ++i)
            world.Step();
        return std::exchange(calls, {});
    }

    World world;
    Calls calls;
    InputCamera* m_boardInput;
    static constexpr int Finger = 1; // calls without a finger mean the mouse, which also hovers
};

} // namespace

TEST_F(TouchTest, SpreadsATapOverTwoFrames)
{
    AddItem("button", {100, 200, 0}, {80, 60, 0});
    // The button reaches from 60 to 140 and from 170 to 230, so this lies inside and the 141 below
    // just outside.
    Touch::Tap(130, 220, Finger);
    EXPECT_EQ(StepAndGetCalls(), Calls{"button down"});
    // Press and release get a frame each, so code that asks once a frame can see both.
    EXPECT_TRUE(Touch::IsHeld() && Touch::WasPressed());
    EXPECT_EQ(StepAndGetCalls(), (Calls{"button click", "button release"}));
    EXPECT_TRUE(!Touch::IsHeld() && Touch::WasReleased());
    Touch::Tap(141, 220, Finger); // beside the button
    EXPECT_EQ(StepAndGetCalls(2), Calls{});
}

TEST_F(TouchTest, KeepsAnItemHeldWhenTheFingerSlidesOffButDoesNotClickIt)
{
    ClickableItem& tile = AddItem("tile", {0, 0, 0}, {100, 100, 0});
    Touch::Press(0, 0, Finger);
    Touch::Move(10, 0, Finger); // too little to count as sliding off
    EXPECT_EQ(StepAndGetCalls(), Calls{"tile down"});
    Touch::Move(200, -150, Finger);
    EXPECT_EQ(StepAndGetCalls(), Calls{"tile up"});
    // The touch point follows the finger beyond the item's edge, on the item's plane at z = 0.
    EXPECT_NEAR(tile.GetTouchPoint().x, 200, 0.01f);
    EXPECT_NEAR(tile.GetTouchPoint().y, -150, 0.01f);
    EXPECT_NEAR(tile.GetTouchPoint().z, 0, 0.01f);
    // The item has had its "up" already, so disabling it brings no second one; the "release" must
    // still come.
    tile.GetObject().SetActive(false);
    Touch::Release(Finger);
    EXPECT_EQ(StepAndGetCalls(), Calls{"tile release"});
    EXPECT_FALSE(tile.IsHeld());
}

TEST_F(TouchTest, DoesNotClickAnItemThatWasDisabledMeanwhile)
{
    ClickableItem& cell = AddItem("cell", {0, 0, 0}, {100, 100, 0});
    Touch::Press(0, 0, Finger);
    StepAndGetCalls();
    cell.GetObject().SetActive(false);
    cell.GetObject().SetActive(true); // as a list does to show another row in the same cell
    Touch::Release(Finger);
    // The cell is active again when the finger lifts, so being active then isn't enough for a
    // click: the interruption has ended the press.
    EXPECT_EQ(StepAndGetCalls(), (Calls{"cell up", "cell release"}));
    Touch::Tap(0, 0, Finger);
    EXPECT_EQ(StepAndGetCalls(2), (Calls{"cell down", "cell click", "cell release"}));
}

TEST_F(TouchTest, HasTheSamePositionsOnEveryScreen)
{
    AddItem("corner", {-300, -600, 0}, {40, 40, 0});
    for (const Vector2 size : {Vector2(375, 667), Vector2(1080, 2340), Vector2(1920, 1080)}) {
        Screen::SetSize(size);
        Touch::Tap(-300, -600, Finger); // brings "down", "click" and "release"
        EXPECT_EQ(StepAndGetCalls(2).size(), 3u) << "the corner isn't touched on a screen " << size.x << " pixels wide";
    }
}

TEST_F(TouchTest, GoesToTheNearestItemOfTheTopmostCamera)
{
    AddItem("ground", {0, 0, 10}, {750, 1334, 0});
    AddItem("behind", {0, 0, 0}, {100, 100, 0});
    AddItem("later", {0, 0, 0}, {100, 100, 0});      // as near as "behind", but later in the tree
    SceneObject& slot = SceneObject::Create("slot"); // has a collider but no item, so it lets touches through
    slot.SetLayer("Board");
    // Nearer than all the items, so it would win if a collider alone could take a touch.
    slot.GetTransform().SetPosition({0, 0, -20});
    slot.AddComponent<BoxCollider>();
    Touch::Tap(0, 0, Finger);
    EXPECT_EQ(StepAndGetCalls(2).front(), "later down");

    InputCamera& popups = AddCamera("Popup", /*depth=*/5);
    // Farther away than every item of the board, and yet touched first, because depth 5 of its
    // camera beats depth 1.
    AddItem("popup", {0, 0, 50}, {100, 100, 0}, "Popup");
    Touch::Tap(0, 0, Finger);
    EXPECT_EQ(StepAndGetCalls(2).front(), "popup down");
    // The popup camera finds nothing at y = 300, so the touch goes on to the board, where only
    // "ground" reaches that far.
    Touch::Tap(0, 300, Finger); // beside the popup
    EXPECT_EQ(StepAndGetCalls(2).front(), "ground down");

    popups.SetEnabled(false);
    Touch::Tap(0, 0, Finger);
    EXPECT_EQ(StepAndGetCalls(2).front(), "later down");
    m_boardInput->SetEnabled(false);
    Touch::Tap(0, 0, Finger);
    EXPECT_EQ(StepAndGetCalls(2), Calls{});
}

TEST_F(TouchTest, AlsoGoesToAListWhoseCellIsTouched)
{
    ClickableItem& list = AddItem("list", {0, 0, 5}, {600, 800, 0});
    list.SetHearsChildren(true);
    AddItem("cell", {0, 100, -5}, {500, 80, 0}, "Board", &list.GetObject());
    Touch::Press(0, 100, Finger);
    EXPECT_EQ(StepAndGetCalls(), (Calls{"cell down", "list down"}));
    // Leaves the cell, which ends at y = 140, but not the list, which ends at 400. So only the
    // cell loses its click.
    Touch::Move(0, 200, Finger);
    EXPECT_EQ(StepAndGetCalls(), Calls{"cell up"});
    Touch::Release(Finger);
    EXPECT_EQ(StepAndGetCalls(), (Calls{"cell release", "list click", "list release"}));

    auto& mask = list.GetObject().AddComponent<Mask>();
    mask.SetDimensions({600, 150}); // from y = 75 on the cell is hidden
    Touch::Tap(0, 90, Finger);      // must touch nothing
    // The cell begins at y = 60, so this hits the strip up to 75 that the mask leaves visible.
    Touch::Tap(0, 70, Finger);
    EXPECT_EQ(StepAndGetCalls(3).front(), "cell down");
    Touch::Move(0, 70); // by the mouse
    EXPECT_EQ(StepAndGetCalls(), (Calls{"cell over", "list over"}));
}

TEST_F(TouchTest, LetsSeveralFingersHoldDifferentItems)
{
    AddItem("a", {-200, 0, 0}, {100, 100, 0});
    AddItem("b", {200, 0, 0}, {100, 100, 0});
    Touch::Press(-200, 0, /*finger=*/1);
    Touch::Press(200, 0, /*finger=*/2);
    Touch::Press(-200, 0, /*finger=*/3); // does nothing: the first finger holds "a" already
    EXPECT_EQ(StepAndGetCalls(), (Calls{"a down", "b down"}));
    // This finger holds nothing, so lifting it brings no event and leaves "a" to the first finger.
    Touch::Release(3);
    Touch::Release(1);
    Touch::Release(2);
    EXPECT_EQ(StepAndGetCalls(), (Calls{"a click", "a release", "b click", "b release"}));
}

TEST_F(TouchTest, HoversWithTheMouseOnly)
{
    ClickableItem& button = AddItem("button", {0, 0, 0}, {100, 100, 0});
    Touch::Move(0, 0, Finger);
    EXPECT_EQ(StepAndGetCalls(), Calls{});
    Touch::Move(0, 0);
    EXPECT_EQ(StepAndGetCalls(2), Calls{"button over"});
    Touch::Tap(0, 0); // may come from a touch screen that reports touches as a mouse: then nothing hovers afterwards
    EXPECT_EQ(StepAndGetCalls(3), (Calls{"button down", "button out", "button click", "button release"}));
    // The mouse has rested on the button since the tap; it takes a movement, even of one unit, to
    // hover again.
    Touch::Move(1, 0);
    EXPECT_EQ(StepAndGetCalls(2), Calls{"button over"});
    button.GetObject().GetTransform().SetPosition({0, 300, 0}); // the button moves, not the mouse
    EXPECT_EQ(StepAndGetCalls(2), Calls{"button out"});
    Touch::Press(0, 0);
    Touch::Move(0, 300);
    EXPECT_EQ(StepAndGetCalls(2), Calls{}) << "a mouse with a pressed button hovers";
}

TEST_F(TouchTest, LetsAHandlerDestroyTheTouchedItem)
{
    ClickableItem& item = AddItem("item", {0, 0, 0}, {100, 100, 0});
    // Runs after the handler from `AddItem`, so the click is still noted. The "release" would come
    // later, and a destroyed item gets none.
    item.OnClick.Add(&item, [&item] { item.GetObject().Destroy(); });
    std::vector<ClickableItem*> pressed;
    Touch::OnPress().Add(&SceneObject::Create("listener"), [&](ClickableItem* which) { pressed.push_back(which); });
    Touch::Tap(0, 0, Finger);
    EXPECT_EQ(StepAndGetCalls(2), (Calls{"item down", "item click"}));
    Touch::Tap(0, 0, Finger);
    StepAndGetCalls(2);
    // A press that hits no item is reported as null. The first pointer is only compared, since its
    // item is gone.
    EXPECT_EQ(pressed, (std::vector<ClickableItem*>{&item, nullptr}))
        << "the second tap has touched the destroyed item";
}

TEST(BoxColliders, AreFoundByARayFromFarToNear)
{
    World world;
    const auto add = [](std::string_view name, Vector3 position) -> BoxCollider& {
        SceneObject& object = SceneObject::Create(name);
        object.GetTransform().SetPosition(position);
        return object.AddComponent<BoxCollider>(); // 100 units wide and high
    };
    add("near", {0, 0, -5});
    add("far", {20, 0, 10});
    BoxCollider& rotated = add("rotated", {60, 0, 0});
    add("disabled", {0, 0, 0}).SetEnabled(false);
    add("scaled to nothing", {0, 0, 0}).GetTransform().SetLocalScale(0);

    const auto names = [](Vector2 at) {
        Calls found;
        for (const ColliderHit& hit : BoxCollider::HitAll({{at.x, at.y, -300}, {0, 0, 1}}))
            found.push_back(hit.collider->GetObject().GetName());
        return found;
    };
    EXPECT_EQ(names({0, 0}), (Calls{"far", "near"}));
    // "far" spans x from -30 to 70, "rotated" from 10 to 110 and "near" from -50 to 50, so all
    // three contain 45. The z values 10, 0 and -5 give the order.
    EXPECT_EQ(names({45, 0}), (Calls{"far", "rotated", "near"}));
    rotated.GetTransform().SetLocalEulerAngles({0, 0, 45}); // now a corner points to the right, and reaches farther
    // Half the diagonal is 50 * sqrt(2), about 70.7, so the corner now reaches x = 130.7 instead
    // of 110.
    EXPECT_EQ(names({125, 0}), Calls{"rotated"});
    EXPECT_EQ(names({105, 45}), Calls{}); // where a corner was before the rotation
    rotated.SetSize({300, 10, 0});
    EXPECT_NEAR(rotated.GetBounds().GetSize().x, (300 + 10) / std::sqrt(2.0f), 0.1f); // at 45 degrees
}

TEST(BackKey, OnlyClosesTheKeyboardIfThatIsOpen)
{
    World world;
    Keyboard::Open("");
    Touch::PressBack();
    world.Step();
    EXPECT_FALSE(Keyboard::IsOpen());
    // The keyboard has used up this press, so the rest of the program mustn't see it as well.
    EXPECT_FALSE(Touch::WasBackPressed());
    Touch::PressBack();
    world.Step();
    EXPECT_TRUE(Touch::WasBackPressed());
    world.Step();
    EXPECT_FALSE(Touch::WasBackPressed());
}

TEST(Keyboards, EditTheTextAtTheCaret)
{
    World world;
    SceneObject& field = SceneObject::Create("field");
    Calls changes;
    int done = 0;
    Keyboard::OnChange().Add(&field, [&](const std::string& text) { changes.push_back(text); });
    Keyboard::OnDone().Add(&field, [&] { ++done; });

    Keyboard::Type("ignored"); // the keyboard isn't open
    Keyboard::Open("år");
    // "år" has two characters, so the third press finds the caret at the start already and must
    // leave it there.
    for (const EditKey key : {EditKey::Left, EditKey::Left, EditKey::Left})
        Keyboard::Press(key);
    Keyboard::Type("f\tö");              // the tab is left out
    EXPECT_EQ(Keyboard::GetCaret(), 3u); // in bytes
    Keyboard::Press(EditKey::Delete);    // removes both bytes of the "å"
    Keyboard::Press(EditKey::End);
    Keyboard::Press(EditKey::Backspace);
    Keyboard::Press(EditKey::Backspace);
    // Opening, moving the caret and the ignored text report nothing; each edit reports the whole
    // text once.
    EXPECT_EQ(changes, (Calls{"föår", "för", "fö", "f"}));
    Keyboard::Press(EditKey::Done);
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(Keyboard::IsOpen());
}
