#pragma once

#include "platform/objects/Time.h"
#include "platform/text/Dates.h"
#include "tests/support/MenuOfTest.h"

#include <memory>
#include <string>
#include <string_view>

// The game on one device, with its screens. It can be killed at any moment and started again with the same files, while
// the backend keeps running.
class PhoneOfTest {
public:
    explicit PhoneOfTest(std::string_view date = "2026-01-15T12:00:00") { Start(date); }

    // Kills a running game first. Without a date, the clock goes on from where it was.
    void Start(std::string_view date = "")
    {
        const int64_t now = date.empty() ? Time::UtcNow() : *ReadDate(date);
        world.reset();
        world = std::make_unique<World>(WorldOptions{.dataFolder = m_files.DataFolder()});
        Time::SetUtcNow(now);
        if (backend) LocalPeers::Join(backend);
        RecordingDevice::Current().id = "phone";
        Scenes::Load("Splash");
        world->Run(3);
        if (!backend) Touch::Tap(0, -240); // accepts the terms at the first start
        world->Run(5);
        backend = LocalPeers::Current().GetBackend();
        ASSERT_TRUE(UserMethods::LoggedIn());
    }
    // Call it before `OpenMenus`: without a name, the menus open with a popup that asks for one.
    static void SetPlayerName()
    {
        const auto player = UserMethods::Player();
        player->userNameForTag = player->username = "Robin";
        UserMethods::UpdateUsername(player, /*receiver=*/nullptr);
    }
    void OpenMenus(double seconds = 3)
    {
        Scenes::Load("Main");
        world->Run(seconds);
    }
    void Tap(std::string_view path, double seconds) { TapOn(MenuOfTest::Find(path), seconds); }
    void TapOn(const SceneObject& object, double seconds)
    {
        const Vector3 middle = object.GetComponent<BoxCollider>()->GetBounds().GetCenter();
        Touch::Tap(middle.x, middle.y);
        world->Run(seconds);
    }

    // ---- what the backend has stored ----

    Books& GetBooks() const { return backend->GetPlayers().GetBooks(); }
    static int64_t PlayerId() { return UserMethods::Player()->userId; }
    int64_t GetBalance(int32_t currency) const { return GetBooks().GetBalance(PlayerId(), currency); }
    int64_t CountCards() const
    {
        int64_t cards = 0;
        for (const auto& item : GetBooks().GetInventory(PlayerId()))
            cards += item.name.starts_with("b_") ? item.count : 0; // the names of cards begin so
        return cards;
    }

    std::unique_ptr<World> world;
    std::shared_ptr<Backend> backend;

private:
    World m_files; // only for its folder, which all runs of the game share
};
