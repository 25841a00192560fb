#include "platform/drawing/Camera.h"
#include "platform/drawing/DrawList.h"
#include "social/chat/ChatMessageCell.h"
#include "tests/social/FriendsPage.h"
#include "tests/social/Village.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace {

// Scrolls up and down with a finger; the time is that of one frame.
void Scroll(benchmark::State& state, MenuOfTest& menu)
{
    const Camera& camera = *Camera::Main();
    DrawList list;
    Touch::Press(0, 100);
    float way = 0;
    const auto frame = [&] {
        way += 3;
        Touch::Move(0, 100 + 350 * std::sin(way / 60));
        menu.world.Step(1.0 / 60);
        list.Collect(camera);
    };
    for (int i = 0; i < 200; ++i)
        frame();
    for (auto _ : state)
        frame();
    Touch::Release();
    state.counters["draw calls"] = static_cast<double>(list.Calls().size());
}

struct Friends {
    explicit Friends(int64_t count)
    {
        for (int64_t i = 0; i < count; ++i) {
            const int64_t id = village.Add("Friend" + std::to_string(i), "1000", "hare", 100);
            village.Befriend(id, i % 3 == 0 ? 0 : 3600 * i);
            last = id;
        }
        menu.world.Run(16);
        OpenFriends(menu);
    }
    MenuOfTest menu;
    Village village{*BackendOf(menu), NameOwnPlayer(menu, "Rowan")};
    int64_t last = 0;
};

} // namespace

static void FriendsPageScrolls(benchmark::State& state)
{
    Friends friends(state.range(0));
    Scroll(state, friends.menu);
}
BENCHMARK(FriendsPageScrolls)->Arg(50)->Arg(1000)->Unit(benchmark::kMicrosecond);

static void FriendsPageChanges(benchmark::State& state)
{
    Friends friends(state.range(0));
    for (auto _ : state)
        FriendsMethods::OnFriendsListUpdate()();
}
BENCHMARK(FriendsPageChanges)->Arg(50)->Arg(1000)->Unit(benchmark::kMillisecond);

static void ChatScrolls(benchmark::State& state)
{
    Friends friends(1);
    for (int64_t i = 0; i < state.range(0); ++i)
        friends.village.Write(friends.last, {{i % 3 == 0 ? friends.village.player : friends.last,
                                              "LANTERN on the red square, and all is well."}});
    friends.menu.world.Run(16);
    TapRow(friends.menu, "Friend0", "chat");
    Scroll(state, friends.menu);
    state.counters["cells"] = static_cast<double>(
        MenuOfTest::Find("chat_view/list/content").GetComponentsInChildren<ChatMessageCell>(IncludeInactive).size());
}
BENCHMARK(ChatScrolls)->Arg(2000)->Arg(5000)->Unit(benchmark::kMicrosecond);
