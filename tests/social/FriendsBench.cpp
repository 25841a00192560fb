/*
 * Measures how long the menus take to scroll the friends page, to refresh it after an update, and
 * to scroll a chat. Each benchmark first fills the backend and opens its page outside the timed
 * loop, so this setup isn't part of the result. The two scrolling benchmarks share one loop, which
 * moves a finger and steps the menu's world by a sixtieth of a second for each iteration.
 */
#include "platform/drawing/Camera.h"
#include "platform/drawing/DrawList.h"
#include "social/chat/ChatMessageCell.h"
#include "tests/social/FriendsPage.h"
#include "tests/social/OtherPlayers.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace {

// Measures the time of a frame while a finger scrolls up and down.
void Scroll(benchmark::State& state, MenuOfTest& menu)
{
    const Camera& camera = *Camera::Main();
    DrawList list;
    Touch::Press(0, 100);
    float phase = 0;
    const auto frame = [&] {
        // The sine advances by 3 / 60 = 0.05 radians a frame, so the finger needs about 126 frames
        // for a full cycle between y = -250 and y = 450.
        phase += 3;
        Touch::Move(0, 100 + 350 * std::sin(phase / 60));
        menu.world.Step(1.0 / 60);
        list.Collect(camera);
    };
    // These frames aren't timed. They cover 200 * 0.05 = 10 radians, more than one and a half
    // cycles, so the list has been scrolled through its whole range before the measurement.
    for (int i = 0; i < 200; ++i)
        frame();
    for (auto _ : state)
        frame();
    Touch::Release();
    state.counters["draw calls"] = static_cast<double>(list.Calls().size());
}

// The friends page of a player with many friends, a third of whom are online.
struct Friends {
    explicit Friends(int64_t count) // the benchmarks' argument
    {
        for (int64_t i = 0; i < count; ++i) {
            const int64_t id = others.Add("Friend" + std::to_string(i));
            // The friends 0, 3, 6 and so on are online. Friend 1 was last here an hour ago, friend
            // 2 two hours ago, friend 4 four.
            others.Befriend(id, /*secondsAway=*/i % 3 == 0 ? 0 : 3600 * i);
            last = id;
        }
        menu.world.Run(PollTime);
        OpenFriends(menu);
    }
    // Must stay above the other members: they are initialised in this order, and the initialiser
    // of the next one uses the menu.
    MenuOfTest menu;
    OtherPlayers others{*BackendOf(menu), OpenMenusAs(menu, "Rowan")};
    int64_t last = 0; // the id of the friend who was added last
};

} // namespace

static void ScrollFriendsPage(benchmark::State& state)
{
    Friends friends(state.range(0));
    Scroll(state, friends.menu);
}
BENCHMARK(ScrollFriendsPage)->Arg(50)->Arg(1000)->Unit(benchmark::kMicrosecond);

static void UpdateFriendsPage(benchmark::State& state)
{
    Friends friends(state.range(0));
    // Only the handlers of the update run here. No frame is stepped and nothing is fetched in
    // between.
    for (auto _ : state)
        FriendsMethods::OnFriendsListUpdate()();
}
BENCHMARK(UpdateFriendsPage)->Arg(50)->Arg(1000)->Unit(benchmark::kMillisecond);

static void ScrollChat(benchmark::State& state)
{
    // The single friend has the index 0, so she is online, is called "Friend0" and has the id in
    // last.
    Friends friends(1);
    for (int64_t i = 0; i < state.range(0); ++i)
        friends.others.Write(friends.last, {{i % 3 == 0 ? friends.others.player : friends.last,
                                             "LANTERN on the red square, and all is well."}});
    friends.menu.world.Run(PollTime);
    TapRow(friends.menu, "Friend0", "chat");
    Scroll(state, friends.menu);
    // Counts inactive cells too, so the number can be compared with the 2000 or 5000 messages.
    state.counters["cells"] = static_cast<double>(
        MenuOfTest::Find("chat_view/list/content").GetComponentsInChildren<ChatMessageCell>(IncludeInactive).size());
}
BENCHMARK(ScrollChat)->Arg(2000)->Arg(5000)->Unit(benchmark::kMicrosecond);
