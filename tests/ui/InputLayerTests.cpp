/*
 * Checks that touches are switched off and on by counting, so that several callers can disable the
 * same layer or collider without knowing of each other. The first test follows the counts through
 * the cameras and a collider that depend on them. The second lets a popup lock a layer through
 * PopupLockLayerController and reads the count itself as views are pushed and popped.
 */
#include "platform/objects/World.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/InputCamera.h"
#include "tests/support/AuthoredFiles.h"
#include "ui/input/InputLayerInterface.h"
#include "ui/input/PopupLockLayerController.h"
#include "ui/navigation/NavigationManager.h"

TEST(InputLayers, GetTouchesAgainWhenEnabledAsOftenAsDisabled)
{
    AuthoredFiles files{{"templates/layers.json", R"({"children": [
        {"name": "board", "components": [{"type": "Camera"}, {"type": "InputCamera"}]},
        {"name": "menu", "components": [{"type": "Camera"}, {"type": "InputCamera"}]},
        {"name": "layers", "components": [{"type": "InputLayerInterface", "m_inputLayers": [
            {"LayerID": "Board", "UICamera": "board"}, {"LayerID": "Menu", "UICamera": "menu"}]}]}]})"}};
    World world;
    SceneObject& scene = AuthoredFiles::Make("layers");
    InputLayerInterface& layers = *InputLayerInterface::Instance();
    const auto enabledCameras = [&] {
        // The step comes first, so that a change which takes effect in the next frame is seen.
        world.Step();
        std::string names;
        for (const char* name : {"board", "menu"})
            if (scene.Find(name)->GetComponent<InputCamera>()->IsEnabled()) names += name;
        return names;
    };
    EXPECT_EQ(layers.GetLayerIDs(), (std::vector<std::string>{"Board", "Menu"}));
    layers.EnableLayerInput("Board"); // has no effect, now or later, as the layer isn't disabled
    layers.DisableLayerInput("Board");
    // Board is now disabled twice and Menu once. `EnableAllLayers` takes one from each, which
    // leaves 1 and 0, so only Menu gets touches. Had the early enabling counted as -1, Board would
    // be back as well.
    layers.DisableAllLayers();
    EXPECT_EQ(enabledCameras(), "");
    layers.EnableAllLayers();
    EXPECT_EQ(enabledCameras(), "menu");
    layers.EnableLayerInput("Board");
    EXPECT_EQ(enabledCameras(), "boardmenu");

    BoxCollider& collider = scene.AddComponent<BoxCollider>();
    layers.EnableCollider(collider); // has no effect, either
    layers.DisableCollider(collider);
    layers.DisableCollider(collider);
    layers.EnableCollider(collider);
    EXPECT_FALSE(collider.IsEnabled()) << "one call has enabled what was disabled twice";
    layers.EnableCollider(collider);
    EXPECT_TRUE(collider.IsEnabled());
}

TEST(InputLayers, AreDisabledWhileAPopupIsOpen)
{
    AuthoredFiles files{{"templates/scene.json", R"({"children": [
        {"name": "root", "components": [{"type": "ViewController"}]},
        {"name": "popup", "components": [{"type": "ViewController", "isPopup": true}]},
        {"name": "page", "components": [{"type": "ViewController"}]},
        {"name": "navigation", "components": [{"type": "NavigationManager", "rootViewController": "root"}]},
        {"name": "layers", "components": [{"type": "InputLayerInterface", "m_inputLayers": [{"LayerID": "Board"}]}]},
        {"name": "lock", "components": [{"type": "PopupLockLayerController", "m_inputLayers": ["Board"]}]}]})"}};
    World world;
    SceneObject& scene = AuthoredFiles::Make("scene");
    ViewController& popup = *scene.Find("popup")->GetComponent<ViewController>();
    // How often the board's touches were disabled and not enabled again.
    const int& locks = InputLayerInterface::Instance()->LayerStates()["Board"];
    int locksWhenShown = 0;
    popup.OnWillShow.Add(&scene, [&] { locksWhenShown = locks; });
    world.Run(0.1);

    NavigationManager::Instance()->Push(popup);
    // No time has passed since `Push`, so both the lock and `OnWillShow` must happen within that
    // call, the lock first.
    EXPECT_EQ(locksWhenShown, 1) << "the board still gets touches when the popup begins to open";
    world.Run(0.5);
    NavigationManager::Instance()->Push(*scene.Find("page")->GetComponent<ViewController>());
    world.Run(0.5);
    EXPECT_EQ(locks, 0) << "the board is still disabled, although a page covers the popup";
    // The popup is on top again and must lock the layer anew, although it was never closed.
    NavigationManager::Instance()->Pop();
    world.Run(0.5);
    EXPECT_EQ(locks, 1);
    NavigationManager::Instance()->Pop();
    // Checked before the popup has finished closing: the lock ends when the closing begins.
    EXPECT_EQ(locks, 0);
    world.Run(0.5);

    // No step follows, so the controller must stop listening to the navigation at once.
    scene.Find("lock")->Destroy();
    NavigationManager::Instance()->Push(popup);
    EXPECT_EQ(locks, 0) << "the destroyed controller still disables touches";
}
