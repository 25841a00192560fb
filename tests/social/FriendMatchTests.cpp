#include "match/flow/GameFlow.h"
#include "menus/TabBar.h"
#include "platform/drawing/Screen.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "services/Methods.h"
#include "services/RtpHost.h"
#include "services/friends/FriendsMethods.h"
#include "tests/social/FriendsPage.h"
#include "tests/support/LayWord.h"
#include "tests/support/NetworkOfTest.h"

#include <algorithm>
#include <filesystem>

namespace {

// Two players, each with a device of their own, on one clock and one backend.
class TwoDevices {
public:
    TwoDevices()
    {
        for (MenuOfTest* device : {&anna, &bo}) {
            const World::Scope scope(device->world);
            OpenMenusAs(*device, device == &anna ? "Anna" : "Bo");
        }
    }

    void Run(double seconds)
    {
        for (double passed = 0; passed < seconds; passed += Frame)
            Step();
    }
    bool RunUntil(const std::function<bool()>& condition, double limit = 60)
    {
        for (double passed = 0; passed < limit && !condition(); passed += Frame)
            Step();
        return condition();
    }
    // Does something on one device, and then lets the time pass on both. So taps in `action` wait for 0 seconds.
    void ActOn(MenuOfTest& device, const std::function<void()>& action, double seconds = 1)
    {
        {
            const World::Scope scope(device.world);
            action();
        }
        Run(seconds);
    }
    template <class Function>
    auto CallOn(MenuOfTest& device, Function function)
    {
        const World::Scope scope(device.world);
        return function();
    }
    std::string ViewOf(MenuOfTest& device)
    {
        return CallOn(device, [] { return std::string(MenuOfTest::View()); });
    }

    bool AreAt(std::string_view annasScene, std::string_view bosScene)
    {
        const auto scene = [] { return Scenes::GetCurrent(); };
        return CallOn(anna, scene) == annasScene && CallOn(bo, scene) == bosScene;
    }

    // Each call makes a column of the picture that `SavePictures` writes, with both screens one above the other.
    void CaptureScreens()
    {
        for (MenuOfTest* device : {&anna, &bo})
            m_pictures.push_back(CallOn(*device, [] { return Screen::Capture(); }));
    }
    void SavePictures(const std::string& name)
    {
        constexpr int Scale = 2;
        const int width = m_pictures[0]->GetWidth() / Scale, height = m_pictures[0]->GetHeight() / Scale;
        Texture strip(width * static_cast<int>(m_pictures.size() / 2), 2 * height);
        for (size_t i = 0; i < m_pictures.size(); ++i)
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x)
                    strip.SetPixel(static_cast<int>(i / 2) * width + x, static_cast<int>(1 - i % 2) * height + y,
                                   m_pictures[i]->GetPixel(x * Scale, y * Scale));
        // Saves a picture only to get its path: the strip replaces it.
        const auto path = CallOn(anna, [&] { return Screen::Save(name); });
        strip.WritePng(path);
    }

    MenuOfTest anna{"phone"};
    MenuOfTest bo{"tablet", BackendOf(anna)};

private:
    static constexpr double Frame = 1.0 / 30;

    void Step()
    {
        for (MenuOfTest* device : {&anna, &bo}) {
            const World::Scope scope(device->world);
            device->world.Step(Frame);
        }
    }

    std::vector<std::shared_ptr<Texture>> m_pictures;
};

} // namespace

TEST(FriendMatch, LeadsFromTheSearchForAFriendToTheResultInTheirChat)
{
    TwoDevices devices;
    MenuOfTest &anna = devices.anna, &bo = devices.bo;
    for (MenuOfTest* device : {&anna, &bo})
        devices.ActOn(*device, [&] { OpenFriends(*device); });

    devices.ActOn(anna, [&] {
        anna.Type("menu/pages/friends/list/content/search", "Bo#0002");
        Keyboard::Press(EditKey::Done);
    });
    // After `PollTime`, the other device knows what has been done.
    devices.ActOn(anna, [&] { TapRow(anna, "Bo", "add"); }, PollTime);
    devices.CaptureScreens();
    devices.ActOn(bo, [&] { TapRow(bo, "Anna", "answer/accept"); }, PollTime + 1);
    devices.CaptureScreens();

    devices.ActOn(anna, [&] { TapRow(anna, "Bo", "chat"); });
    devices.ActOn(anna, [&] {
        anna.Type("chat_view/foot/field", "A match before supper?");
        anna.Tap("chat_view/foot/send", 0);
    });
    devices.Run(PollTime);
    devices.ActOn(bo, [&] { TapRow(bo, "Anna", "chat"); });
    devices.CaptureScreens();
    devices.ActOn(bo, [&] { bo.Tap("chat_view/head/back", 0); });
    devices.ActOn(anna, [&] { anna.Tap("chat_view/head/back", 0); }, PollTime);

    devices.ActOn(anna, [&] { TapRow(anna, "Bo", "play"); });
    ASSERT_TRUE(devices.RunUntil([&] { return devices.ViewOf(bo) == "friend_challenge_popup"; }));
    devices.Run(1);
    devices.CaptureScreens();
    devices.ActOn(bo, [&] { bo.Tap("friend_challenge_popup/answer/accept", 0); });
    ASSERT_TRUE(devices.RunUntil([&] { return devices.AreAt("Board", "Board"); }));

    // Both players lay a word in each of their turns.
    for (MenuOfTest* device : {&anna, &bo})
        devices.CallOn(*device, [] {
            GameFlow& flow = *GameFlow::Instance();
            flow.OnTurnBegin.Add(&flow, [&flow](const Turn& turn) {
                const int64_t player = turn.m_playerId;
                if (player == flow.GetLocalPlayer().GetUserId())
                    LayWord(flow, [&flow, player] { flow.SubmitLocalPlayer(player, /*timeRanOut=*/false); });
            });
        });
    devices.Run(45); // into the middle of the match, for the picture
    devices.CaptureScreens();
    Chats& chats = BackendOf(anna)->GetChats();
    constexpr int64_t ChatId = 1, AnnasId = 1; // the backend's first chat and first player
    const auto readLastMessage = [&] { return chats.Read(ChatId, AnnasId).MessagesList.back().Message; };
    ASSERT_TRUE(devices.RunUntil([&] { return readLastMessage().starts_with("score_board,"); }, 600));
    devices.Run(8); // until the result is shown
    devices.CaptureScreens();
    for (MenuOfTest* device : {&anna, &bo})
        devices.ActOn(*device, [] { Touch::Tap(0, 300); }); // closes the result
    ASSERT_TRUE(devices.RunUntil([&] { return devices.AreAt("Main", "Main"); }));
    devices.Run(6);
    for (MenuOfTest* device : {&anna, &bo})
        devices.ActOn(*device, [] { Touch::PressBack(); }); // closes the popup of a new level
    for (MenuOfTest* device : {&anna, &bo})
        devices.ActOn(*device, [&] { OpenFriends(*device); }, PollTime);
    devices.ActOn(anna, [&] { TapRow(anna, "Bo", "chat"); });
    devices.ActOn(bo, [&] { TapRow(bo, "Anna", "chat"); });
    devices.CaptureScreens();
    devices.SavePictures("friend_match");
}

TEST(FriendMatch, CanBeCancelledAtAnyTime)
{
    TwoDevices devices;
    MenuOfTest &anna = devices.anna, &bo = devices.bo;
    const std::shared_ptr<Backend> backend = BackendOf(anna);
    // If both invite each other, they are friends. Anna has the id 1, Bo 2.
    for (const auto& [player, other] : {std::pair{1, 2}, {2, 1}})
        backend->GetFriendships().Invite(player, other);
    for (MenuOfTest* device : {&anna, &bo})
        devices.ActOn(*device, [&] { OpenFriends(*device); }, PollTime);
    constexpr double Delay = 3; // seconds until the backend's answer arrives
    for (MenuOfTest* device : {&anna, &bo})
        devices.CallOn(*device, [&] { Methods::QueueExecutor()->Executor = std::make_shared<NetworkOfTest>(Delay); });
    const auto challenge = [&] { devices.ActOn(anna, [&] { TapRow(anna, "Bo", "play"); }); };
    const auto cancel = [&] { devices.ActOn(anna, [&] { anna.Tap("friend_challenge_popup/cancel", 0); }); };
    const auto accept = [&] {
        ASSERT_TRUE(devices.RunUntil([&] { return devices.ViewOf(bo) == "friend_challenge_popup"; }));
        devices.ActOn(bo, [&] { bo.Tap("friend_challenge_popup/answer/accept", 0); });
    };

    challenge();
    accept();
    ASSERT_TRUE(devices.RunUntil([&] {
        return devices.CallOn(bo, [] {
            const auto& match = OstrelRTP::RtpHost::Instance()->GetActiveLifeCycleHandler();
            return match && match->GetProcessState() == OstrelRTP::ProcessState::Matched;
        });
    }));
    cancel(); // the opponent has been found, and is still being shown
    ASSERT_TRUE(devices.RunUntil([&] { return devices.AreAt("Main", "Board"); }, 20))
        << "the player who has cancelled isn't in the menus, or the friend not in the match";
    devices.Run(12); // until the result is shown
    devices.CaptureScreens();
    devices.ActOn(bo, [] { Touch::Tap(0, 300); }); // closes the result
    ASSERT_TRUE(devices.RunUntil([&] { return devices.AreAt("Main", "Main"); }))
        << "the match doesn't end, though the opponent has cancelled it";
    devices.Run(6);
    devices.ActOn(bo, [] { Touch::PressBack(); }); // closes the popup of a new level
    devices.Run(PollTime);

    // A cancelled challenge doesn't prevent the next one.
    challenge();
    cancel();
    challenge();
    devices.Run(10);
    accept();
    devices.CaptureScreens();
    EXPECT_TRUE(devices.RunUntil([&] { return devices.AreAt("Board", "Board"); }));
    devices.SavePictures("friend_match_cancelled");
}
