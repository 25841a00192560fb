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

// Two players with a device each, on one clock.
class Neighbours {
public:
    Neighbours()
    {
        for (MenuOfTest* device : {&anna, &bo}) {
            const World::Scope scope(device->world);
            NameOwnPlayer(*device, device == &anna ? "Anna" : "Bo");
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
    void On(MenuOfTest& device, const std::function<void()>& action, double seconds = 1)
    {
        {
            const World::Scope scope(device.world);
            action();
        }
        Run(seconds);
    }
    template <class Function>
    auto See(MenuOfTest& device, Function look)
    {
        const World::Scope scope(device.world);
        return look();
    }
    std::string ViewOf(MenuOfTest& device)
    {
        return See(device, [] { return std::string(MenuOfTest::View()); });
    }

    bool AreAt(std::string_view annasScene, std::string_view bosScene)
    {
        const auto scene = [] { return Scenes::GetCurrent(); };
        return See(anna, scene) == annasScene && See(bo, scene) == bosScene;
    }

    // Both screens, one above the other, as the next column of the strip.
    void Photograph()
    {
        for (MenuOfTest* device : {&anna, &bo})
            m_pictures.push_back(See(*device, [] { return Screen::Capture(); }));
    }
    void SaveStrip(const std::string& name)
    {
        constexpr int Scale = 2;
        const int width = m_pictures[0]->GetWidth() / Scale, height = m_pictures[0]->GetHeight() / Scale;
        Texture strip(width * static_cast<int>(m_pictures.size() / 2), 2 * height);
        for (size_t i = 0; i < m_pictures.size(); ++i)
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x)
                    strip.SetPixel(static_cast<int>(i / 2) * width + x, static_cast<int>(1 - i % 2) * height + y,
                                   m_pictures[i]->GetPixel(x * Scale, y * Scale));
        strip.WritePng(See(anna, [&] { return Screen::Save(name); }));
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

TEST(FriendMatch, FromTheSearchToTheResultInTheChat)
{
    Neighbours both;
    MenuOfTest &anna = both.anna, &bo = both.bo;
    for (MenuOfTest* device : {&anna, &bo})
        both.On(*device, [&] { OpenFriends(*device); });

    both.On(anna, [&] {
        anna.Type("menu/pages/friends/list/content/search", "Bo#0002");
        Keyboard::Press(EditKey::Done);
    });
    both.On(anna, [&] { TapRow(anna, "Bo", "add"); }, 16);
    both.Photograph();
    both.On(bo, [&] { TapRow(bo, "Anna", "answer/accept"); }, 17);
    both.Photograph();

    both.On(anna, [&] { TapRow(anna, "Bo", "chat"); });
    both.On(anna, [&] {
        anna.Type("chat_view/foot/field", "A match before supper?");
        anna.Tap("chat_view/foot/send", 0);
    });
    both.Run(16);
    both.On(bo, [&] { TapRow(bo, "Anna", "chat"); });
    both.Photograph();
    both.On(bo, [&] { bo.Tap("chat_view/head/back", 0); });
    both.On(anna, [&] { anna.Tap("chat_view/head/back", 0); }, 16);

    both.On(anna, [&] { TapRow(anna, "Bo", "play"); });
    ASSERT_TRUE(both.RunUntil([&] { return both.ViewOf(bo) == "friend_challenge_popup"; }));
    both.Run(1);
    both.Photograph();
    both.On(bo, [&] { bo.Tap("friend_challenge_popup/answer/accept", 0); });
    ASSERT_TRUE(both.RunUntil([&] { return both.AreAt("Board", "Board"); }));

    for (MenuOfTest* device : {&anna, &bo})
        both.See(*device, [] {
            GameFlow& flow = *GameFlow::Instance();
            flow.OnTurnBegin.Add(&flow, [&flow](const Turn& turn) {
                const int64_t player = turn.m_playerId;
                if (player == flow.GetLocalPlayer().GetUserId())
                    LayWord(flow, [&flow, player] { flow.SubmitLocalPlayer(player, false); });
            });
        });
    both.Run(45);
    both.Photograph();
    Chats& chats = BackendOf(anna)->GetChats();
    const auto last = [&] { return chats.Read(1, 1).MessagesList.back().Message; };
    ASSERT_TRUE(both.RunUntil([&] { return last().starts_with("score_board,"); }, 600));
    both.Run(8);
    both.Photograph();
    for (MenuOfTest* device : {&anna, &bo})
        both.On(*device, [] { Touch::Tap(0, 300); });
    ASSERT_TRUE(both.RunUntil([&] { return both.AreAt("Main", "Main"); }));
    both.Run(6);
    for (MenuOfTest* device : {&anna, &bo})
        both.On(*device, [] { Touch::PressBack(); }); // a new level has come
    for (MenuOfTest* device : {&anna, &bo})
        both.On(*device, [&] { OpenFriends(*device); }, 16);
    both.On(anna, [&] { TapRow(anna, "Bo", "chat"); });
    both.On(bo, [&] { TapRow(bo, "Anna", "chat"); });
    both.Photograph();
    both.SaveStrip("friend_match");
}

TEST(FriendMatch, WhoCancelsLeavesNobodyWaiting)
{
    Neighbours both;
    MenuOfTest &anna = both.anna, &bo = both.bo;
    const std::shared_ptr<Backend> backend = BackendOf(anna);
    for (const auto& [player, other] : {std::pair{1, 2}, {2, 1}})
        backend->GetFriendships().Invite(player, other);
    for (MenuOfTest* device : {&anna, &bo})
        both.On(*device, [&] { OpenFriends(*device); }, 16);
    for (MenuOfTest* device : {&anna, &bo})
        both.See(*device, [&] { Methods::QueueExecutor()->Executor = std::make_shared<NetworkOfTest>(3); });
    const auto challenge = [&] { both.On(anna, [&] { TapRow(anna, "Bo", "play"); }); };
    const auto cancel = [&] { both.On(anna, [&] { anna.Tap("friend_challenge_popup/cancel", 0); }); };
    const auto accept = [&] {
        ASSERT_TRUE(both.RunUntil([&] { return both.ViewOf(bo) == "friend_challenge_popup"; }));
        both.On(bo, [&] { bo.Tap("friend_challenge_popup/answer/accept", 0); });
    };

    challenge();
    accept();
    ASSERT_TRUE(both.RunUntil([&] {
        return both.See(bo, [] {
            const auto& match = OstrelRTP::RtpHost::Instance()->GetActiveLifeCycleHandler();
            return match && match->GetProcessState() == OstrelRTP::ProcessState::Matched;
        });
    }));
    cancel(); // the opponent has been found, and is still being shown
    ASSERT_TRUE(both.RunUntil([&] { return both.AreAt("Main", "Board"); }, 20))
        << "nobody says that something is wrong";
    both.Run(12);
    both.Photograph();
    both.On(bo, [] { Touch::Tap(0, 300); });
    ASSERT_TRUE(both.RunUntil([&] { return both.AreAt("Main", "Main"); })) << "Anna has given up, and Bo needn't wait";
    both.Run(6);
    both.On(bo, [] { Touch::PressBack(); }); // a new level has come
    both.Run(16);

    challenge();
    cancel();
    challenge();
    both.Run(10);
    accept();
    both.Photograph();
    EXPECT_TRUE(both.RunUntil([&] { return both.AreAt("Board", "Board"); }));
    both.SaveStrip("friend_match_cancelled");
}
