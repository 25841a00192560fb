#pragma once

#include "peers/LocalPeers.h"
#include "platform/device/RecordingDevice.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Template.h"
#include "platform/objects/Time.h"
#include "platform/objects/World.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/Keyboard.h"
#include "platform/touch/Touch.h"
#include "services/player/UserMethods.h"
#include "ui/input/TextInputTW.h"
#include "ui/navigation/NavigationManager.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

// The menus in a world of their own, with a player who has just accepted the terms. Several may share a backend.
class MenuOfTest {
public:
    explicit MenuOfTest(const std::string& device = "phone", std::shared_ptr<Backend> backend = nullptr)
    {
        if (backend) LocalPeers::Join(std::move(backend));
        RecordingDevice::Current().id = device;
        Scenes::Load("Main");
        world.Run(1);
        Touch::Tap(0, -240); // accepts the terms
        world.Run(3);
        EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
        EXPECT_TRUE(UserMethods::LoggedIn());
    }

    // Starts the game of a player who has played before, with their files. `now` is in milliseconds since 1970.
    MenuOfTest(const std::filesystem::path& files, int64_t now) : world({.dataFolder = files})
    {
        Time::SetUtcNow(now);
        RecordingDevice::Current().id = "phone";
        OpenMenusWithoutPopups();
        EXPECT_TRUE(UserMethods::LoggedIn());
    }

    // Opens the menus anew, as after a match, but without the popups that open by themselves.
    void OpenMenusWithoutPopups()
    {
        Scenes::Load("Main");
        world.Step();
        Find("popup_queue").SetActive(false);
        world.Run(5);
    }

    static SceneObject& Find(std::string_view path)
    {
        SceneObject* object = Scenes::Find(path);
        if (!object) throw std::runtime_error("there is no " + std::string(path));
        return *object;
    }
    // Taps on the object, and then runs the menus for that many seconds.
    void Tap(std::string_view path, double seconds = 0.7)
    {
        TapAt(Find(path).GetComponent<BoxCollider>()->GetBounds().GetCenter(), seconds);
    }
    // Taps at a position in the scene. A narrow screen shows the scene smaller, but `Touch` always counts 1334 units
    // from the lower to the upper edge.
    void TapAt(Vector3 position, double seconds)
    {
        constexpr float ScreenHeight = 1334;
        const float scale = ScreenHeight / Camera::Main()->GetExtents().Height();
        Touch::Tap(position.x * scale, position.y * scale);
        world.Run(seconds);
    }
    void Type(std::string_view path, std::string_view text)
    {
        Tap(path, 0.1);
        Keyboard::Type(text);
        world.Run(0.1);
    }
    // Returns the text that the player sees at the path: "" while it is hidden.
    static std::string Text(std::string_view path)
    {
        const TextMesh& text = *Find(path).GetComponent<TextMesh>();
        return text.IsActiveAndEnabled() ? text.GetText() : "";
    }
    // Returns the name of the topmost view.
    static std::string_view View() { return NavigationManager::Instance()->CurrentView()->GetObject().GetName(); }

    World world;
};
