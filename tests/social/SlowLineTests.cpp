/*
 * Checks what the player sees and can do on the friends page and in chats while requests are still
 * on their way. Each test works on two sides: through `menu` it taps and types on the device, and
 * through `village` and `friendships` it changes the backend directly, as other people would.
 * Between the two lies `network`, whose `delay` decides how long the device goes on with old
 * knowledge. Time is simulated and passes while `menu.world` runs or steps, so a test has to let
 * it pass, for instance with `Hear`, before it looks for a backend's change on the page.
 */
#include "peers/realtime/RealtimeServers.h"
#include "services/Methods.h"
#include "services/friends/ChatMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "social/chat/ChatMessageCell.h"
#include "tests/collection/CollectorOfTest.h"
#include "tests/social/FriendsPage.h"
#include "tests/social/Village.h"
#include "tests/support/NetworkOfTest.h"

#include <algorithm>
#include <set>

using OstrelConnector::CacheableChatThread;

namespace {

constexpr const char* SearchField = "menu/pages/friends/list/content/search";

// Somebody with neighbours, whose line is as slow as a test wants it.
struct SlowLine : testing::Test {
    // The members are built before this body runs, so `network` exists here although it is
    // declared last. From now on the device's queued requests go through it.
    SlowLine() { Methods::QueueExecutor()->Executor = network; }

    // Enters the id under the name, and only those in `people` count for `KeepAllOnline` and
    // `Friends`. Somebody added through `village.Add` directly is left out of both.
    int64_t Add(const std::string& name) { return people[name] = village.Add(name, "1180", "hare", 300); }
    int64_t AddFriend(const std::string& name)
    {
        village.Befriend(Add(name), 0);
        return people[name];
    }
    void Invite(const std::string& name)
    {
        friendships.Invite(people.contains(name) ? people[name] : Add(name), village.player);
    }
    void KeepAllOnline()
    {
        for (const auto& [name, id] : people)
            village.backend.GetPlayers().SetPresence(id, village.backend.Now(), 0);
    }
    // Until the device has heard of what the others have done.
    void Hear()
    {
        KeepAllOnline();
        // The delay comes on top of the 16 seconds, since an answer takes that much longer to
        // arrive. With a delay of 2 this runs for 18 seconds.
        menu.world.Run(16 + network->delay);
    }
    void Search(const std::string& name)
    {
        menu.Type(SearchField, name);
        Keyboard::Press(EditKey::Done);
        menu.world.Step();
    }
    static FriendsBaseCell* RowOf(const std::string& name)
    {
        for (FriendsBaseCell* cell :
             MenuOfTest::Find("menu/pages/friends/list/content").GetComponentsInChildren<FriendsBaseCell>())
            if (cell->GetUser() && cell->GetUser()->username == name) return cell;
        return nullptr;
    }
    // The row has to be there, as the result of `RowOf` is used unchecked. What comes back is a
    // fixed point on the screen: it doesn't follow the row when the list moves.
    static Vector3 PlaceOf(const std::string& name, const std::string& button)
    {
        return RowOf(name)->GetObject().Find(button)->GetTransform().GetPosition();
    }
    std::vector<std::string> Friends()
    {
        std::vector<std::string> names;
        // Asks the backend, not the page. The map goes through the names in alphabetical order, so
        // it doesn't matter who became a friend first: Mara and then Bea still give Bea, Mara.
        for (const auto& [name, id] : people)
            if (friendships.AreFriends(id, village.player)) names.push_back(name);
        return names;
    }
    // What the chat shows of what was written, from its upper end down.
    static std::vector<std::string> Lines()
    {
        // Heights are negated because y grows upwards while the sort puts the smallest first:
        // cells at -40 and -120 become 40 and 120, so the upper one leads.
        std::vector<std::pair<float, std::string>> lines;
        for (const ChatMessageCell* cell :
             MenuOfTest::Find("chat_view/list/content").GetComponentsInChildren<ChatMessageCell>())
            if (cell->GetTwChatMessage().m_cellType == ChatMessageCellType::PlayerCell)
                lines.emplace_back(-cell->GetTransform().GetLocalPosition().y,
                                   cell->GetTwChatMessage().m_chatMessage.Message);
        std::ranges::sort(lines);
        std::vector<std::string> texts;
        for (const auto& [place, text] : lines)
            texts.push_back(text);
        return texts;
    }

    MenuOfTest menu;
    Village village{*BackendOf(menu), NameOwnPlayer(menu, "Rowan")};
    Friendships& friendships = village.backend.GetFriendships();
    std::map<std::string, int64_t> people;
    const std::shared_ptr<NetworkOfTest> network = std::make_shared<NetworkOfTest>();
};

using Names = std::vector<std::string>;

std::set<int64_t> Ids(const std::vector<std::shared_ptr<TarnwickUser>>& users)
{
    std::set<int64_t> ids;
    for (const auto& user : users)
        ids.insert(user->userId);
    return ids;
}
std::set<int64_t> Ids(const std::vector<int64_t>& ids) { return {ids.begin(), ids.end()}; }

Names Texts(const CacheableChatThread& thread)
{
    Names texts;
    for (const auto& message : thread.MessagesList)
        texts.push_back(message.Message);
    return texts;
}

// The parameter is the network's delay. `PressTwice` lets about 2 seconds pass: twice 0.2 for the
// taps, then 0.6 and 1 for going back. With a delay of 3 the player has therefore left before the
// first answer comes.
struct ImpatientPlayer : SlowLine, testing::WithParamInterface<double> {
    // At the same place, whatever has come there meanwhile.
    void PressTwice(Vector3 place)
    {
        KeepAllOnline();
        for (int tap = 0; tap < 2; ++tap) {
            Touch::Tap(place.x, place.y);
            menu.world.Run(0.2);
        }
        GoBack();
    }
    void GoBack()
    {
        menu.world.Run(0.6);
        Touch::PressBack();
        menu.world.Run(1);
        EXPECT_EQ(menu.View(), "friends");
    }
};

} // namespace

// Rows move under the finger in three ways: an invitation arrives, one is withdrawn, and an
// accepted one makes room for the next. In none of these cases may the press count for the person
// who has come to that spot.
TEST_F(SlowLine, AFingerReachesOnlyWhomItWasPutOn)
{
    Invite("Mara");
    Hear();
    OpenFriends(menu);
    const auto hold = [&](const char* name, const char* button, const std::function<void()>& meanwhile) {
        const Vector3 place = PlaceOf(name, button);
        Touch::Press(place.x, place.y);
        menu.world.Run(0.1);
        meanwhile();
        Hear();
        Touch::Release();
        menu.world.Run(1);
    };
    hold("Mara", "answer/accept", [&] { Invite("Anna"); });
    EXPECT_EQ(Friends(), Names{"Mara"}) << "Anna has taken her place";
    Invite("Bea");
    Hear();
    hold("Anna", "answer/accept", [&] { friendships.End(people["Anna"], village.player); });
    EXPECT_EQ(Friends(), Names{"Mara"}) << "Anna has thought better of it, and Bea moved up";
    EXPECT_TRUE(RowOf("Bea"));

    Invite("Cleo");
    Hear();
    const Vector3 first = PlaceOf("Bea", "answer/accept");
    for (int tap = 0; tap < 2; ++tap) {
        Touch::Tap(first.x, first.y);
        menu.world.Run(0.2);
    }
    menu.world.Run(1);
    EXPECT_EQ(Friends(), (Names{"Bea", "Mara"})) << "Cleo came under the second tap";
}

TEST_F(SlowLine, WrittenLinesStayInSightUntilTheyAreRefused)
{
    AddFriend("Linnea");
    Hear();
    OpenFriends(menu);
    // Raised only now, so that the steps before needn't wait for it. It is longer than the 60
    // frames, or one second, for which `write` watches the chat, so each new line is checked while
    // still unconfirmed.
    network->delay = 2;
    Names written;
    const auto write = [&](const char* line) {
        written.emplace_back(line);
        menu.Type("chat_view/foot/field", line);
        Keyboard::Press(EditKey::Done);
        for (int frame = 0; frame < 60; ++frame) {
            menu.world.Step();
            if (frame > 0) ASSERT_EQ(Lines(), written);
        }
    };
    TapRow(menu, "Linnea", "chat");
    write("Good evening!");
    write("Is the ferry still running?");
    menu.Tap("chat_view/head/back", 1);
    TapRow(menu, "Linnea", "chat");
    ASSERT_EQ(Lines(), written) << "the first answer hasn't come yet";
    write("I could row, too.");
    for (const char* line : {"It isn't far.", "Only dark."})
        write(line);
    for (int frame = 0; frame < 1200; ++frame) {
        menu.world.Step();
        ASSERT_EQ(Lines(), written);
    }
    EXPECT_EQ(Texts(village.backend.GetChats().Read(1, village.player)), written);

    friendships.End(people["Linnea"], village.player);
    // The friendship is over on the backend, yet `write` expects the line to show for its one
    // second, as the refusal is still on its way. After `Hear` it has to be gone, and the five
    // earlier lines have to remain.
    write("Hello?");
    written.pop_back();
    Hear();
    EXPECT_EQ(Lines(), written) << "she will never read it";
}

TEST_F(SlowLine, AChatStaysWhereItIsRead)
{
    const int64_t linnea = AddFriend("Linnea");
    for (int line = 0; line < 60; ++line)
        village.Write(linnea, {{linnea, std::to_string(line).c_str()}});
    Hear();
    OpenFriends(menu);
    TapRow(menu, "Linnea", "chat");
    Touch::Press(0, 300);
    // The finger moves down by 25 a frame and gets from 300 to -200 in 20 steps. The remaining
    // frames hold it there, or the list could glide on after the release and change the lowest
    // line by itself.
    for (float way = 0; way < 1000; way += 25) { // and rests there
        Touch::Move(0, 300 - std::min(way, 500.0f));
        menu.world.Step();
    }
    Touch::Release();
    menu.world.Run(0.1);
    const auto lowestInSight = [] {
        std::map<float, std::string> lines;
        for (const ChatMessageCell* cell :
             MenuOfTest::Find("chat_view/list/content").GetComponentsInChildren<ChatMessageCell>())
            lines[cell->GetTransform().GetPosition().y] = cell->GetTwChatMessage().m_chatMessage.Message;
        // The map is sorted by height, so this finds the first line above -500: of lines at -620,
        // -480 and -360 it is the one at -480. At least one line has to be above that limit.
        return lines.upper_bound(-500)->second;
    };
    const std::string read = lowestInSight();
    ASSERT_NE(read, "59");
    menu.world.Run(10); // the thread comes again, with the mark that it is read
    EXPECT_EQ(lowestInSight(), read);
}

TEST_F(SlowLine, AnOpenChatShowsWhatTheTabHasReadFirst)
{
    // An hour away keeps her offline. `Hear` would set her online again, because `Add` has entered
    // her in `people`, so the test lets the time pass by itself.
    village.Befriend(Add("Linnea"), 3600);
    village.Write(people["Linnea"], {{people["Linnea"], "Good night!"}});
    menu.world.Run(16);
    OpenFriends(menu);
    TapRow(menu, "Linnea", "chat");
    village.Write(people["Linnea"], {{people["Linnea"], "Here I am."}});
    menu.world.Run(16);
    EXPECT_EQ(MenuOfTest::Find("chat_view/list/content").GetComponentsInChildren<ChatMessageCell>().size(), 3u)
        << "the time, and both lines";
}

TEST_F(SlowLine, ADeclinedChallengeStaysAway)
{
    const int64_t linnea = AddFriend("Linnea");
    Hear();
    Hear();
    network->delay = 1;
    village.backend.GetRealtimeServers().matches.Challenge({linnea, {}}, {linnea, village.player, "tarnwick", "en"});
    ASSERT_TRUE(menu.world.RunUntil([&] { return menu.View() == "friend_challenge_popup"; }, 10));
    menu.world.Run(1);
    // Cleared so that an earlier request can't end the wait. The player then declines while the
    // answer, which takes a second, is under way and still lists the challenge.
    network->lastAsked.clear();
    ASSERT_TRUE(menu.world.RunUntil([&] { return network->lastAsked.ends_with("rtp/listChallenges"); }, 10));
    menu.Tap("friend_challenge_popup/answer/decline", 2);
    EXPECT_EQ(menu.View(), "home") << "the answer on its way still has it";
}

TEST_F(SlowLine, ASearchShowsItsOwnAnswer)
{
    Add("Anna");
    Add("Mara");
    OpenFriends(menu);
    network->delay = 3;
    // Anna's answer takes 3 seconds, and Mara is asked for after about one. So Anna's comes first,
    // to a page that is already waiting for Mara.
    Search("Anna#1180");
    TabBar::Instance()->ChangeTab(2);
    menu.world.Run(0.5);
    TabBar::Instance()->ChangeTab(FriendsTab);
    menu.world.Run(0.5);
    Search("Mara#1180");
    for (int frame = 0; frame < 1200 && !RowOf("Mara"); ++frame) {
        menu.world.Step();
        ASSERT_FALSE(RowOf("Anna"));
    }
    EXPECT_TRUE(RowOf("Mara"));
}

TEST_F(SlowLine, ASearchLeavesTheNextNameAlone)
{
    Add("Anna");
    Add("Mara");
    OpenFriends(menu);
    network->delay = 3;
    Search("Anna#1180");
    menu.Tap(SearchField, 0.1);
    for (int letter = 0; letter < 9; ++letter)
        Keyboard::Press(EditKey::Backspace);
    Keyboard::Type("Mar");
    ASSERT_TRUE(menu.world.RunUntil([] { return RowOf("Anna"); }, 60));
    menu.world.Run(0.5);
    Screen::Save("friends_next_name");
    // Completes "Mar" to "Mara#1180". If Anna's arrival had emptied the field, the search would be
    // for "a#1180" and Mara's row wouldn't come.
    Keyboard::Type("a#1180");
    Keyboard::Press(EditKey::Done);
    EXPECT_TRUE(menu.world.RunUntil([] { return RowOf("Mara"); }, 60));
}

// Whatever is pressed, and however often, friends and chats are in the end what the backend has in its books.
TEST_P(ImpatientPlayer, FindsEverythingAsTheBackendHasIt)
{
    const int64_t linnea = AddFriend("Linnea");
    for (const char* name : {"Anna", "Bea", "Cleo", "Dora"})
        Invite(name);
    Add("Mara");
    Add("Nils");
    // Not entered in `people`, so `KeepAllOnline` leaves her offline. For the same reason
    // `Friends` doesn't name her at the end, although she is a friend.
    const int64_t elsa = village.Add("Elsa", "6145", "moose", 50);
    village.Befriend(elsa, 3 * 3600);
    Hear();
    Hear();
    OpenFriends(menu);
    network->delay = GetParam();

    for (const char* name : {"Anna", "Bea"})
        PressTwice(PlaceOf(name, "answer/accept"));
    PressTwice(PlaceOf("Cleo", "answer/decline"));
    EXPECT_TRUE(RowOf("Dora")) << "nobody has answered her";
    for (const char* name : {"Mara", "Nils"}) {
        Search(std::string(name) + "#1180");
        // Comes while the first search is still running and must not replace it, as the row of
        // `name` is expected next.
        Search("#1180");
        ASSERT_TRUE(menu.world.RunUntil([&] { return RowOf(name); }, 60));
        menu.world.Run(0.5);
        PressTwice(PlaceOf(name, "add"));
    }
    for (const char* line : {"One", "Two", "Three"}) {
        TapRow(menu, "Linnea", "chat");
        menu.Type("chat_view/foot/field", line);
        PressTwice(MenuOfTest::Find("chat_view/foot/send").GetTransform().GetPosition());
    }
    for (int time = 0; time < 2; ++time)
        PressTwice(PlaceOf("Linnea", "play"));
    // Two rounds with two taps each press the alert's button up to four times, but only one
    // message may come of it.
    for (int time = 0; time < 2; ++time) {
        TapRow(menu, "Elsa", "nudge");
        PressTwice(MenuOfTest::Find("alert/buttons").GetChild(0).GetTransform().GetPosition());
    }

    Hear();
    Hear();
    const auto lists = FriendsMethods::GetCachedFriendList();
    EXPECT_EQ(Friends(), (Names{"Anna", "Bea", "Linnea"}));
    EXPECT_EQ(Ids(lists->users), Ids(friendships.ListFriends(village.player)));
    EXPECT_EQ(Ids(lists->pendingFriendshipRequestsReceived), std::set{people["Dora"]});
    EXPECT_EQ(Ids(lists->pendingFriendshipRequestsSent), Ids(friendships.ListSent(village.player)));
    EXPECT_EQ(friendships.ListSent(village.player).size(), 2u);
    Chats& chats = village.backend.GetChats();
    for (const auto& thread : chats.List(village.player))
        EXPECT_EQ(Texts(*ChatMethods::GetCachedChatThread(thread.ChatThreadId)),
                  Texts(chats.Read(thread.ChatThreadId, village.player)));
    EXPECT_EQ(Texts(*ChatMethods::GetThreadToShow(linnea)), (Names{"One", "Two", "Three"}));
    EXPECT_EQ(Texts(*ChatMethods::GetThreadToShow(elsa)).size(), 1u) << "she is nudged once";
    EXPECT_TRUE(village.backend.GetRealtimeServers().matches.ListChallenges(linnea).empty());
}

INSTANTIATE_TEST_SUITE_P(, ImpatientPlayer, testing::Values(0.3, 3));

// A friend challenges while the doors of the play button close, or while the energy for the chosen cards is on its way.
TEST(Challenges, AreNotCoveredByASearchThatWasAskedForBefore)
{
    const auto challengeDuring = [](MenuOfTest& menu, const char* button) {
        Village village{*BackendOf(menu), UserMethods::Player()->userId};
        const int64_t linnea = village.Add("Linnea", "4821", "otter", 1500);
        const auto network = std::make_shared<NetworkOfTest>();
        Methods::QueueExecutor()->Executor = network;
        for (int poll = 0; poll < 2; ++poll) {
            village.Befriend(linnea, 0);
            menu.world.Run(16);
        }
        network->lastAsked.clear();
        ASSERT_TRUE(menu.world.RunUntil([&] { return network->lastAsked.ends_with("rtp/listChallenges"); }, 10));
        village.backend.GetRealtimeServers().matches.Challenge({linnea, {}},
                                                               {linnea, village.player, "tarnwick", "en"});
        // The device has just asked for challenges, so its next request is due after the whole
        // interval. Stopping half a second short lets the tap on the button come first and the
        // challenge right after it.
        menu.world.Run(GameConfigMethods::GetGameConfig().timeForCheckingChallenge - 0.5);
        menu.Tap(button, 4);
        EXPECT_EQ(menu.View(), "friend_challenge_popup");
        menu.Tap("friend_challenge_popup/answer/decline", 3);
        EXPECT_EQ(menu.View(), "home");
        menu.Tap(button, 4);
        EXPECT_EQ(menu.View(), "pregame_view") << "the button works as before";
    };
    {
        MenuOfTest menu;
        NameOwnPlayer(menu, "Rowan");
        challengeDuring(menu, "menu/pages/home/play/button");
    }
    CollectorOfTest menu;
    // With cards to choose from, this only opens the choice. The search starts with the button
    // that is passed on below.
    menu.Tap("menu/pages/home/play/button", 4);
    challengeDuring(menu, "menu/selection/lower/go");
}
