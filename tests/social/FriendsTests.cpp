#include "connector/Times.h"
#include "menus/TabBar.h"
#include "peers/realtime/RealtimeServers.h"
#include "platform/drawing/Screen.h"
#include "services/friends/FriendsMethods.h"
#include "services/friends/ObserverHandler.h"
#include "social/friends/FriendsBaseCell.h"
#include "tests/support/MenuOfTest.h"

using namespace OstrelConnector;

namespace {

constexpr int FriendsTab = 3;

std::shared_ptr<Backend> BackendOf(MenuOfTest& menu)
{
    const World::Scope scope(menu.world);
    return LocalPeers::Current().GetBackend();
}

int64_t NameOwnPlayer(MenuOfTest& menu, const std::string& name)
{
    const auto player = UserMethods::Player();
    player->userNameForTag = player->username = name;
    UserMethods::UpdateUsername(player, nullptr);
    UserMethods::PlayerState().TutorialPlayed = true;
    UserMethods::UpdatePlayerState();
    menu.world.Run(1);
    Scenes::Load("Main");
    menu.world.Run(3);
    return player->userId;
}

// Others of the same backend, who have no device.
struct Village {
    Backend& backend;
    int64_t player;

    int64_t Add(const std::string& name, const std::string& number, const std::string& face, int32_t trophies)
    {
        Players& players = backend.GetPlayers();
        const int64_t id = players.Create(name);
        TarnwickUser user = *players.Read(id);
        user.username = user.userNameForTag = name;
        user.userNameDigitTag = number;
        user.avatarId2 = 1;
        user.applicationAvatarUrl = "/pictures/portrait_" + face;
        players.Update(id, user);
        players.WriteDocument(id, "public_client_read_write_type",
                              WriteJson(TWPublicReadWriteUserState{.trophies = trophies}));
        return id;
    }
    void Befriend(int64_t id, int64_t secondsAway, OnlineApplicationActivity activity = {})
    {
        backend.GetFriendships().Invite(id, player);
        backend.GetFriendships().Invite(player, id);
        backend.GetPlayers().Seen(id, backend.Now() - secondsAway * 1000, static_cast<int64_t>(activity));
    }
    int64_t Write(int64_t id, std::initializer_list<std::pair<int64_t, const char*>> lines, int64_t hoursAgo = 0)
    {
        const int64_t chat = backend.GetChats().FindOrStart({player, id});
        for (const auto& [author, line] : lines)
            backend.GetChats().Write(chat, author == 0 ? id : author, line, author == 0,
                                     backend.Now() - hoursAgo * Times::MillisecondsPerHour);
        return chat;
    }
};

void OpenFriends(MenuOfTest& menu)
{
    TabBar::Instance()->ChangeTab(FriendsTab, true);
    menu.world.Run(2);
}

// A button in the row of that player.
void TapRow(MenuOfTest& menu, const std::string& name, const std::string& button, double seconds = 1)
{
    for (const FriendsBaseCell* cell :
         MenuOfTest::Find("menu/pages/friends/list/content").GetComponentsInChildren<FriendsBaseCell>()) {
        if (!cell->GetUser() || cell->GetUser()->username != name) continue;
        const Vector3 middle = cell->GetObject().Find(button)->GetTransform().GetPosition();
        Touch::Tap(middle.x, middle.y);
        return menu.world.Run(seconds);
    }
    FAIL() << "there is no " << name;
}

void AnswerYes(MenuOfTest& menu)
{
    const Vector3 yes = MenuOfTest::Find("alert/buttons").GetChild(0).GetTransform().GetPosition();
    Touch::Tap(yes.x, yes.y);
    menu.world.Run(1);
}

} // namespace

TEST(Friends, ThePageShowsWhoIsThere)
{
    MenuOfTest menu;
    Village village{*BackendOf(menu), NameOwnPlayer(menu, "Rowan")};
    const int64_t linnea = village.Add("Linnea", "4821", "otter", 1500);
    village.Befriend(linnea, 0);
    village.Befriend(village.Add("Tobias", "0377", "ferryman", 800), 0, OnlineApplicationActivity::PlayingTurn5);
    const int64_t bram = village.Add("Bram", "2207", "badger", 800);
    village.Befriend(bram, 3 * 3600 + 100);
    village.Befriend(village.Add("Elsa", "6145", "moose", 50), 26 * 3600);
    village.backend.GetFriendships().Invite(village.Add("Hedda", "1180", "hare", 300), village.player);
    const int64_t rowan = village.player;
    village.Write(linnea, {{0, "chat_started"}, {linnea, "Good evening! Is the ferry still running?"}}, 30);
    village.Write(linnea, {{rowan, "Until the last lantern is out."}, {rowan, "One match before that?"}}, 30);
    village.Write(linnea, {{0, "score_board,1,186,171"}, {linnea, "LANTERN on the red square…"}}, 29);
    village.Write(linnea, {{linnea, "Morning! I have a new card and I am not afraid to use it."}});
    for (const char* bot : {"Arvid", "Celeste", "Hugo", "Wilma"})
        UserMethods::PlayerState().RecentOpponents.push_back(std::string("Bot_") + bot);
    menu.world.Run(16);
    OpenFriends(menu);
    Screen::Save("friends");
    EXPECT_EQ(MenuOfTest::Text("menu/tabs/friends/new/badge/count"), "4")
        << "an invitation and what Linnea has written";

    TapRow(menu, "Linnea", "chat");
    EXPECT_EQ(menu.View(), "chat_view");
    menu.Type("chat_view/foot/field",
              "Then bring it to the lake, and we will see what the ferryman says about it. Agreed?");
    menu.world.Run(1);
    Screen::Save("friends_chat_writing");
    menu.Tap("chat_view/foot/send");
    Screen::Save("friends_chat");
    menu.Type("chat_view/foot/field", "Best of three?");
    Keyboard::Press(EditKey::Done);
    menu.world.Run(1);
    const auto read = [&] { return village.backend.GetChats().Read(1, linnea).MessagesList; };
    EXPECT_EQ(read().back().Message, "Best of three?");
    EXPECT_EQ(read()[read().size() - 2].SenderUserId, rowan);
    menu.Tap("chat_view/head/back", 1);
    EXPECT_EQ(menu.View(), "friends");

    TapRow(menu, "Bram", "nudge");
    EXPECT_EQ(menu.View(), "alert");
    Screen::Save("friends_nudge");
    AnswerYes(menu);
    EXPECT_EQ(village.backend.GetChats().List(bram).size(), 1u);
    TapRow(menu, "Bram", "nudge");
    EXPECT_EQ(menu.View(), "friends") << "once is enough";
}
