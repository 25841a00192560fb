/*
 * Plays the friends page, chats and challenges over a delayed connection, and checks that nothing
 * gets lost, doubled or credited to the wrong person meanwhile. `others` and `friendships` change
 * the backend at once, while `menu` acts as the player on the device, whose requests pass through
 * `network`. A typical test prepares both sides, lets the device catch up with `WaitForPoll`,
 * raises the delay and then acts before the answers are in. The outcome is read from the page,
 * from the device's cached lists and from the backend, which have to agree once the requests are
 * answered.
 */
#include "services/Methods.h"
#include "services/friends/ChatMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "social/chat/ChatMessageCell.h"
#include "tests/collection/CollectorOfTest.h"
#include "tests/social/FriendsPage.h"
#include "tests/social/OtherPlayers.h"
#include "tests/support/NetworkOfTest.h"

#include <algorithm>
#include <set>

using OstrelConnector::CacheableChatThread;

namespace {

constexpr const char* SearchField = "menu/pages/friends/list/content/search";

// A player whose connection to the backend is slow: a test sets `network->delay`.
struct SlowNetwork : testing::Test {
    SlowNetwork() { Methods::QueueExecutor()->Executor = network; }

    int64_t Add(const std::string& name) { return ids[name] = others.Add(name); }
    int64_t AddFriend(const std::string& name)
    {
        others.Befriend(Add(name));
        return ids[name];
    }
    // Somebody invites the player to be friends. Creates them if need be.
    void Invite(const std::string& name)
    {
        // Somebody whose name is known keeps their id, so inviting again doesn't create a second
        // person with the same name.
        friendships.Invite(ids.contains(name) ? ids[name] : Add(name), others.player);
    }
    // Presence lapses after a while, so it is renewed before time passes. This sets everybody in
    // `ids` online, so a test that needs somebody offline must keep them out of `ids` or avoid
    // this call.
    void KeepAllOnline()
    {
        for (const auto& [name, id] : ids)
            others.SetOnline(id);
    }
    // Waits until the device has received what the other players have done.
    void WaitForPoll()
    {
        KeepAllOnline();
        menu.world.Run(PollTime + network->delay);
    }
    void Search(const std::string& name)
    {
        menu.Type(SearchField, name);
        Keyboard::Press(EditKey::Done);
        menu.world.Step();
    }
    // Searches the list anew on each call, as it may have changed since the last one. Cells
    // without a user are skipped. Null means that no row shows the name, and the tests use that as
    // a condition.
    static FriendsBaseCell* RowOf(const std::string& name)
    {
        for (FriendsBaseCell* cell :
             MenuOfTest::Find("menu/pages/friends/list/content").GetComponentsInChildren<FriendsBaseCell>())
            if (cell->GetUser() && cell->GetUser()->username == name) return cell;
        return nullptr;
    }
    static Vector3 PositionOf(const std::string& name, const std::string& button)
    {
        return RowOf(name)->GetObject().Find(button)->GetTransform().GetPosition();
    }
    std::vector<std::string> ListFriendNames()
    {
        std::vector<std::string> names;
        // The backend decides who is a friend, whatever the page shows. Names come in the order of
        // the map's keys, which is why Bea is expected before Mara although Mara was accepted
        // first.
        for (const auto& [name, id] : ids)
            if (friendships.AreFriends(id, others.player)) names.push_back(name);
        return names;
    }
    // Returns the player's own messages that the chat shows, from top to bottom.
    static std::vector<std::string> ListOwnMessages()
    {
        std::vector<std::pair<float, std::string>> lines;
        for (const ChatMessageCell* cell :
             MenuOfTest::Find("chat_view/list/content").GetComponentsInChildren<ChatMessageCell>())
            if (cell->GetTwChatMessage().m_cellType == ChatMessageCellType::PlayerCell)
                lines.emplace_back(-cell->GetTransform().GetLocalPosition().y,
                                   cell->GetTwChatMessage().m_chatMessage.Message);
        std::ranges::sort(lines);
        std::vector<std::string> texts;
        for (const auto& [y, text] : lines)
            texts.push_back(text);
        return texts;
    }

    MenuOfTest menu;
    // Uses `menu`, so it has to be declared after it, just as `friendships` has to come after
    // `others`. The braces are evaluated from left to right: the backend is fetched first, then
    // the menus are opened as Rowan.
    OtherPlayers others{*BackendOf(menu), OpenMenusAs(menu, "Rowan")};
    Friendships& friendships = others.backend.GetFriendships();
    std::map<std::string, int64_t> ids;
    const std::shared_ptr<NetworkOfTest> network = std::make_shared<NetworkOfTest>();
};

using Strings = std::vector<std::string>;

// Returns a set, so that two lists with the same people are equal in whatever order they come.
std::set<int64_t> Ids(const std::vector<std::shared_ptr<TarnwickUser>>& users)
{
    std::set<int64_t> ids;
    for (const auto& user : users)
        ids.insert(user->userId);
    return ids;
}
std::set<int64_t> Ids(const std::vector<int64_t>& ids) { return {ids.begin(), ids.end()}; }

// Keeps the thread's order, so that a comparison also fails when messages have changed places.
Strings Texts(const CacheableChatThread& thread)
{
    Strings texts;
    for (const auto& message : thread.MessagesList)
        texts.push_back(message.Message);
    return texts;
}

struct DoubleTaps : SlowNetwork, testing::WithParamInterface<double> {
    // Taps the same position twice, whatever the first tap has opened there, and then goes back.
    void TapTwice(Vector3 position)
    {
        KeepAllOnline();
        for (int tap = 0; tap < 2; ++tap) {
            Touch::Tap(position.x, position.y);
            menu.world.Run(0.2);
        }
        GoBack();
    }
    void GoBack()
    {
        menu.world.Run(0.6);
        Touch::PressBack();
        menu.world.Run(1);
        // Whatever the taps have opened, one press on back has to lead to the friends page, since
        // the next step of the test starts there.
        EXPECT_EQ(menu.View(), "friends");
    }
};

} // namespace

TEST_F(SlowNetwork, APressCountsOnlyForTheRowWhereItBegan)
{
    Invite("Mara");
    WaitForPoll();
    OpenFriends(menu);
    // Presses the button, and lifts the finger once the page shows what has happened `meanwhile`.
    const auto hold = [&](const char* name, const char* button, const std::function<void()>& meanwhile) {
        const Vector3 position = PositionOf(name, button);
        Touch::Press(position.x, position.y);
        menu.world.Run(0.1);
        meanwhile();
        // The finger stays down while the page receives the change, so the rows move between the
        // press and the release.
        WaitForPoll();
        Touch::Release();
        menu.world.Run(1);
    };
    // Mara is accepted, as the press began on her row, although the release comes after the list
    // has changed. Anna's invitation stays open and is used for the next case.
    hold("Mara", "answer/accept", [&] { Invite("Anna"); });
    EXPECT_EQ(ListFriendNames(), Strings{"Mara"})
        << "the press on Mara's row counts for Anna, whose row has moved there";
    Invite("Bea");
    WaitForPoll();
    // Ending it withdraws Anna's invitation while the finger is on her row. The press then has
    // nobody to count for, so the friends stay as they were.
    hold("Anna", "answer/accept", [&] { friendships.End(ids["Anna"], others.player); });
    EXPECT_EQ(ListFriendNames(), Strings{"Mara"})
        << "the press on Anna's row counts for Bea, whose row has moved there";
    EXPECT_TRUE(RowOf("Bea"));

    Invite("Cleo");
    WaitForPoll();
    // Taken once for both taps. The first accepts Bea, whose row makes room for Cleo's, and the
    // second lands on the same point only 0.2 seconds later.
    const Vector3 first = PositionOf("Bea", "answer/accept");
    for (int tap = 0; tap < 2; ++tap) {
        Touch::Tap(first.x, first.y);
        menu.world.Run(0.2);
    }
    menu.world.Run(1);
    EXPECT_EQ(ListFriendNames(), (Strings{"Bea", "Mara"}))
        << "the second tap counts for Cleo, whose row has moved there";
}

TEST_F(SlowNetwork, MessagesAreShownUntilTheyAreRefused)
{
    AddFriend("Linnea");
    WaitForPoll();
    OpenFriends(menu);
    network->delay = 2;
    Strings written;
    const auto write = [&](const char* line) {
        written.emplace_back(line);
        menu.Type("chat_view/foot/field", line);
        Keyboard::Press(EditKey::Done);
        for (int frame = 0; frame < 60; ++frame) {
            menu.world.Step();
            // A failed ASSERT leaves only this lambda, not the test, which goes on with its next
            // step.
            if (frame > 0) ASSERT_EQ(ListOwnMessages(), written); // the message is shown from the second frame on
        }
    };
    TapRow(menu, "Linnea", "chat");
    write("Good evening!");
    write("Is the ferry still running?");
    menu.Tap("chat_view/head/back", 1);
    TapRow(menu, "Linnea", "chat");
    ASSERT_EQ(ListOwnMessages(), written) << "messages are missing that the backend hasn't confirmed yet";
    write("I could row, too.");
    for (const char* line : {"It isn't far.", "Only dark."})
        write(line);
    // That is 20 seconds for five messages with a delay of 2. The check runs in each frame,
    // because a message could be missing or shown twice just for the moment in which its
    // confirmation arrives.
    for (int frame = 0; frame < 1200; ++frame) { // until the backend has confirmed all of them
        menu.world.Step();
        ASSERT_EQ(ListOwnMessages(), written);
    }
    EXPECT_EQ(Texts(others.backend.GetChats().Read(OtherPlayers::FirstChat, others.player)), written);

    friendships.End(ids["Linnea"], others.player);
    write("Hello?");
    written.pop_back(); // refused, as they are no longer friends
    WaitForPoll();
    EXPECT_EQ(ListOwnMessages(), written) << "a message is still shown that the backend has refused";
}

TEST_F(SlowNetwork, AChatDoesntScrollWhileThePlayerReads)
{
    const int64_t linnea = AddFriend("Linnea");
    // The texts are the numbers from 0 to 59 in the order of writing, so a text tells where in the
    // chat it stands, and "59" is the newest.
    for (int line = 0; line < 60; ++line)
        others.Write(linnea, {{linnea, std::to_string(line).c_str()}});
    WaitForPoll();
    OpenFriends(menu);
    TapRow(menu, "Linnea", "chat");
    Touch::Press(0, 300);
    for (float distance = 0; distance < 1000; distance += 25) { // the finger rests at 500, so that the list stops
        Touch::Move(0, 300 - std::min(distance, 500.0f));
        menu.world.Step();
    }
    Touch::Release();
    menu.world.Run(0.1);
    const auto findLowestVisible = [] {
        std::map<float, std::string> lines;
        for (const ChatMessageCell* cell :
             MenuOfTest::Find("chat_view/list/content").GetComponentsInChildren<ChatMessageCell>())
            lines[cell->GetTransform().GetPosition().y] = cell->GetTwChatMessage().m_chatMessage.Message;
        constexpr float LowestY = -500; // just above the text field
        // The keys are heights in ascending order, so this is the lowest message above the limit.
        // Messages at -530, -470 and -410 give the one at -470. The result is used unchecked, so
        // one message has to be above it.
        return lines.upper_bound(LowestY)->second;
    };
    const std::string before = findLowestVisible();
    ASSERT_NE(before, "59") << "the chat hasn't been scrolled";
    menu.world.Run(10); // the thread is received again, now marked as read
    EXPECT_EQ(findLowestVisible(), before);
}

TEST_F(SlowNetwork, AnOpenChatShowsMessagesThatTheBadgeHasRequested)
{
    // She is offline, so that the open chat itself doesn't ask for messages.
    others.Befriend(Add("Linnea"), /*secondsAway=*/3600);
    others.Write(ids["Linnea"], {{ids["Linnea"], "Good night!"}});
    // Not `WaitForPoll`, which would set her online, as `Add` has put her into `ids`.
    menu.world.Run(PollTime);
    OpenFriends(menu);
    TapRow(menu, "Linnea", "chat");
    others.Write(ids["Linnea"], {{ids["Linnea"], "Here I am."}});
    menu.world.Run(PollTime);
    EXPECT_EQ(MenuOfTest::Find("chat_view/list/content").GetComponentsInChildren<ChatMessageCell>().size(), 3u)
        << "the chat doesn't show the time and both messages";
}

TEST_F(SlowNetwork, ADeclinedChallengeIsntShownAgain)
{
    const int64_t linnea = AddFriend("Linnea");
    WaitForPoll(); // brings the friends
    WaitForPoll(); // brings who of them is online
    network->delay = 1;
    others.Challenge(linnea);
    ASSERT_TRUE(menu.world.RunUntil([&] { return menu.View() == "friend_challenge_popup"; }, 10));
    menu.world.Run(1);
    // The player declines while the game is asking for challenges again.
    network->lastUrl.clear();
    ASSERT_TRUE(menu.world.RunUntil([&] { return network->lastUrl.ends_with("rtp/listChallenges"); }, 10));
    menu.Tap("friend_challenge_popup/answer/decline", 2);
    // Declining has closed the popup, and the answer that was under way still contains the
    // challenge. Staying on the home page shows that the device remembers what was declined.
    EXPECT_EQ(menu.View(), "home") << "a list that was requested before has opened the challenge again";
}

TEST_F(SlowNetwork, ASearchIgnoresTheAnswerToAnEarlierOne)
{
    Add("Anna");
    Add("Mara");
    OpenFriends(menu);
    network->delay = 3;
    Search("Anna#1180");
    TabBar::Instance()->ChangeTab(HomeTab); // gives up the search
    menu.world.Run(0.5);
    TabBar::Instance()->ChangeTab(FriendsTab);
    menu.world.Run(0.5);
    Search("Mara#1180");
    for (int frame = 0; frame < 1200 && !RowOf("Mara"); ++frame) { // 20 seconds at most
        menu.world.Step();
        // Anna's answer is due about a second before Mara's, so her row might be there for a short
        // time only. A look at the end of the wait would miss it.
        ASSERT_FALSE(RowOf("Anna"));
    }
    EXPECT_TRUE(RowOf("Mara"));
}

TEST_F(SlowNetwork, AFoundUserDoesntClearTheNextName)
{
    Add("Anna");
    Add("Mara");
    OpenFriends(menu);
    network->delay = 3;
    Search("Anna#1180");
    menu.Tap(SearchField, 0.1);
    for (size_t i = 0; i < std::string_view("Anna#1180").size(); ++i)
        Keyboard::Press(EditKey::Backspace);
    Keyboard::Type("Mar");
    ASSERT_TRUE(menu.world.RunUntil([] { return RowOf("Anna"); }, 60));
    menu.world.Run(0.5);
    Screen::Save("friends_next_name");
    // The field holds "Mar" and becomes "Mara#1180". Had it been cleared when Anna was found, only
    // "a#1180" would be left, which finds nobody here.
    Keyboard::Type("a#1180");
    Keyboard::Press(EditKey::Done);
    EXPECT_TRUE(menu.world.RunUntil([] { return RowOf("Mara"); }, 60));
}

TEST_P(DoubleTaps, LeaveTheSameFriendsAndChatsOnDeviceAndBackend)
{
    const int64_t linnea = AddFriend("Linnea");
    for (const char* name : {"Anna", "Bea", "Cleo", "Dora"})
        Invite(name);
    Add("Mara");
    Add("Nils");
    // Added through `others` and not through the fixture's `Add`, so that `KeepAllOnline` doesn't
    // reach her. `ListFriendNames` leaves her out as well, while the comparison of ids below
    // includes her.
    const int64_t elsa = others.Add("Elsa");
    others.Befriend(elsa, /*secondsAway=*/3 * 3600); // offline, so that she can be nudged
    WaitForPoll();                                   // brings the friends
    WaitForPoll();                                   // brings who of them is online
    OpenFriends(menu);
    network->delay = GetParam();

    // The position is looked up anew for each name, since the rows move up once an invitation is
    // answered. The second tap of a pair can therefore hit the next person's row, and Dora, the
    // last one, shows whether it has counted.
    for (const char* name : {"Anna", "Bea"})
        TapTwice(PositionOf(name, "answer/accept"));
    TapTwice(PositionOf("Cleo", "answer/decline"));
    EXPECT_TRUE(RowOf("Dora")) << "an invitation has disappeared that nobody has answered";
    for (const char* name : {"Mara", "Nils"}) {
        Search(std::string(name) + "#1180");
        Search("#1180"); // ignored while the first search is running
        ASSERT_TRUE(menu.world.RunUntil([&] { return RowOf(name); }, 60));
        menu.world.Run(0.5);
        TapTwice(PositionOf(name, "add"));
    }
    // Send is tapped twice for each message, but the thread may hold each text only once at the
    // end, in the order of writing.
    for (const char* line : {"One", "Two", "Three"}) {
        TapRow(menu, "Linnea", "chat");
        menu.Type("chat_view/foot/field", line);
        TapTwice(MenuOfTest::Find("chat_view/foot/send").GetTransform().GetPosition());
    }
    // Each round challenges Linnea and goes back, which has to withdraw the challenge again. With
    // a long delay the player is back before the backend has answered.
    for (int time = 0; time < 2; ++time)
        TapTwice(PositionOf("Linnea", "play"));
    for (int time = 0; time < 2; ++time) {
        TapRow(menu, "Elsa", "nudge");
        TapTwice(MenuOfTest::Find("alert/buttons").GetChild(0).GetTransform().GetPosition());
    }

    WaitForPoll();
    WaitForPoll();
    // From here on the device's own lists are compared with the backend's. The two polls before
    // let late answers arrive, so that a difference isn't merely a request under way.
    const auto lists = FriendsMethods::GetCachedFriendList();
    EXPECT_EQ(ListFriendNames(), (Strings{"Anna", "Bea", "Linnea"}));
    EXPECT_EQ(Ids(lists->users), Ids(friendships.ListFriends(others.player)));
    EXPECT_EQ(Ids(lists->pendingFriendshipRequestsReceived), std::set{ids["Dora"]});
    EXPECT_EQ(Ids(lists->pendingFriendshipRequestsSent), Ids(friendships.ListSent(others.player)));
    // Neither of them has invited the player in return, so both invitations are still open and
    // count as sent.
    EXPECT_EQ(friendships.ListSent(others.player).size(), 2u) << "Mara and Nils aren't invited, or others are";
    Chats& chats = others.backend.GetChats();
    for (const auto& thread : chats.List(others.player))
        EXPECT_EQ(Texts(*ChatMethods::GetCachedChatThread(thread.ChatThreadId)),
                  Texts(chats.Read(thread.ChatThreadId, others.player)));
    EXPECT_EQ(Texts(*ChatMethods::GetThreadToShow(linnea)), (Strings{"One", "Two", "Three"}));
    EXPECT_EQ(Texts(*ChatMethods::GetThreadToShow(elsa)).size(), 1u) << "a double tap has nudged a friend twice";
    EXPECT_TRUE(others.backend.GetRealtimeServers().matches.ListChallenges(linnea).empty())
        << "a challenge is still open, though the player has gone back";
}

// Both delays are longer than the 0.2 seconds between two taps, so the second tap comes before the
// first one can have been answered. The values become doubles, the parameter's type.
INSTANTIATE_TEST_SUITE_P(, DoubleTaps, testing::Values(0.3, 3)); // the network's delay in seconds

// A friend's challenge arrives just after the player has started a search, while the button is still animated.
TEST(Challenges, ArentCoveredByASearchThatWasStartedBefore)
{
    // Takes the menu as a parameter, as the two cases below need different kinds. Each call sets
    // up its own friend and its own network for that menu.
    const auto challengeDuring = [](MenuOfTest& menu, const char* button) {
        OtherPlayers others{*BackendOf(menu), UserMethods::Player()->userId};
        const int64_t linnea = others.Add("Linnea");
        const auto network = std::make_shared<NetworkOfTest>();
        Methods::QueueExecutor()->Executor = network;
        for (int poll = 0; poll < 2; ++poll) { // the first one brings the friend, the second that she is online
            others.Befriend(linnea);
            menu.world.Run(PollTime);
        }
        network->lastUrl.clear();
        ASSERT_TRUE(menu.world.RunUntil([&] { return network->lastUrl.ends_with("rtp/listChallenges"); }, 10));
        others.Challenge(linnea);
        // Until half a second before the device asks for challenges again.
        menu.world.Run(GameConfigMethods::GetGameConfig().timeForCheckingChallenge - 0.5);
        menu.Tap(button, 4);
        EXPECT_EQ(menu.View(), "friend_challenge_popup");
        menu.Tap("friend_challenge_popup/answer/decline", 3);
        EXPECT_EQ(menu.View(), "home");
        // Declining must also end the search that was under way, or the button would stay blocked.
        menu.Tap(button, 4);
        EXPECT_EQ(menu.View(), "pregame_view") << "the button doesn't start a search any more";
    };
    {
        // Lives only in this block, so it is destroyed before the collector's menu is created.
        MenuOfTest menu;
        OpenMenusAs(menu, "Rowan");
        challengeDuring(menu, "menu/pages/home/play/button");
    }
    CollectorOfTest menu; // owns cards, so that the search begins only after they are chosen
    menu.Tap("menu/pages/home/play/button", 4);
    challengeDuring(menu, "menu/selection/lower/go");
}
