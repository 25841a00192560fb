/*
 * Plays the friends page, chats, challenges, invitations and the inbox through the menus, against
 * a backend that the test can reach directly. Traffic goes both ways: taps and typing on the
 * device are checked in the backend's friendships, chats, matches and books, while what other
 * players do is written to the backend and checked on the screen. The device notices such changes
 * only when the world's time runs, so a test has to run it, often for PollTime, between a change
 * and its check. Where a test needs slow or failing requests, it replaces the executor of the
 * request queue after the setup that depends on a working network. Saved screens are pictures only
 * and carry no expectation.
 */
#include "connector/Times.h"
#include "peers/ServerScope.h"
#include "peers/backend/Catalogue.h"
#include "peers/backend/FreeProducts.h"
#include "peers/realtime/RealtimeServers.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "platform/objects/Time.h"
#include "platform/sound/Audio.h"
#include "platform/text/Dates.h"
#include "services/Methods.h"
#include "services/friends/KinlinkMethods.h"
#include "services/settings/InboxConfigMethods.h"
#include "social/chat/ChatMessageCell.h"
#include "social/inbox/InboxNotificationBadge.h"
#include "social/invitations/InviteFriendsPopup.h"
#include "tests/social/FriendsPage.h"
#include "tests/social/OtherPlayers.h"
#include "tests/support/NetworkOfTest.h"
#include "ui/alerts/Alert.h"
#include "ui/shades/TutorialTiler.h"
#include "ui/texts/LanguageSelection.h"

using namespace OstrelConnector;

namespace {

// A backend with a public address, as links and pictures need it.
std::shared_ptr<Backend> PublicBackend()
{
    // Lives until the function returns, so it spans the reading of the settings. As the backend is
    // an argument of MenuOfTest, this world is gone before the one of the menu is created.
    const World world;
    return std::make_shared<Backend>(Backend::Options{.settings = ConnectorSettings::Current(),
                                                      .clock = &ServerScope::UtcNow,
                                                      .publicAddress = "http://tarnwick.test"});
}

} // namespace

// Walks through one long session, in which later steps build on earlier ones: the chat with
// Linnea, removing Tobias, nudging Bram and Elsa, and at last a challenge in German. Inserting a
// step that changes friends or chats also changes the counts expected further down.
TEST(Friends, ThePageListsFriendsAndItsButtonsWork)
{
    MenuOfTest menu("phone", PublicBackend());
    OtherPlayers others{*BackendOf(menu), OpenMenusAs(menu, "Rowan")};
    // The names and numbers are fixed and the portraits differ, so that the saved screens can be
    // compared from run to run.
    const int64_t linnea = others.Add("Linnea", "4821", "otter", 1500); // number, portrait and trophies
    others.Befriend(linnea);
    others.Befriend(others.Add("Tobias", "0377", "ferryman", 800), /*secondsAway=*/0,
                    OnlineApplicationActivity::PlayingTurn5);
    const int64_t bram = others.Add("Bram", "2207", "badger", 800);
    // Bram has been away for 10900 seconds, a little over three hours, and Elsa for 26 hours, more
    // than a day. Both are offline, which the nudges below depend on.
    others.Befriend(bram, /*secondsAway=*/3 * 3600 + 100);
    const int64_t elsa = others.Add("Elsa", "6145", "moose", 50);
    others.Befriend(elsa, /*secondsAway=*/26 * 3600);
    others.backend.GetFriendships().Invite(others.Add("Hedda"), others.player);
    const int64_t rowan = others.player;
    // The numbers behind the messages say how many hours ago they were written.
    others.Write(linnea,
                 {{OtherPlayers::Game, "chat_started"}, {linnea, "Good evening! ❤️ Is the ferry still running?"}}, 30);
    others.Write(linnea, {{rowan, "Until the last lantern is out."}, {rowan, "One match before that?"}}, 30);
    // The player 1 is Rowan, who has won by 186 to 171.
    others.Write(linnea, {{OtherPlayers::Game, "score_board,1,186,171"}, {linnea, "LANTERN on the red square…"}}, 29);
    others.Write(linnea, {{linnea, "Morning! I have a new card and I am not afraid to use it 😎🔥👍🏽"}});
    for (const char* bot : {"Arvid", "Celeste", "Hugo", "Wilma"})
        UserMethods::PlayerState().RecentOpponents.push_back(std::string("Bot_") + bot);
    menu.world.Run(PollTime);
    OpenFriends(menu);
    Screen::Save("friends");
    // Seven messages were written above, but only the three from Linnea count. The two from the
    // game and the two that Rowan wrote himself don't. Hedda's invitation makes it four.
    EXPECT_EQ(MenuOfTest::Text("menu/tabs/friends/new/badge/count"), "4")
        << "the badge doesn't count one invitation and three messages";

    TapRow(menu, "Linnea", "chat");
    EXPECT_EQ(menu.View(), "chat_view");
    menu.Type("chat_view/foot/field",
              "Then bring it to the lake, and we will see what the ferryman says about it. Agreed?");
    menu.world.Run(1);
    Screen::Save("friends_chat_writing");
    menu.Tap("chat_view/foot/send");
    Screen::Save("friends_chat");
    // The first message was sent with the button, this one goes out with the keyboard's Done key,
    // so both ways of sending are covered.
    menu.Type("chat_view/foot/field", "Best of three?");
    Keyboard::Press(EditKey::Done);
    menu.world.Run(1);
    // Reads the chat from Linnea's side in the backend, which shows that the messages have left
    // the device and aren't only drawn there. It reads anew at each call. The last entry is the
    // one sent with Done, the entry before it the one sent with the button.
    const auto readChat = [&] { return others.backend.GetChats().Read(OtherPlayers::FirstChat, linnea).MessagesList; };
    EXPECT_EQ(readChat().back().Message, "Best of three?");
    EXPECT_EQ(readChat()[readChat().size() - 2].SenderUserId, rowan);
    // Runs for only 0.1 seconds, so the next tap on a tab comes while the chat is still closing.
    // The view already has to be the friends page by then.
    menu.Tap("chat_view/head/back", 0.1);
    EXPECT_EQ(menu.View(), "friends");
    menu.Tap("menu/tabs/home", 1);
    EXPECT_EQ(menu.View(), "home") << "the closing chat still covers the tab bar";
    OpenFriends(menu);
    TapRow(menu, "Tobias", "chat");
    menu.Tap("chat_view/head/remove", 1);
    AnswerYes(menu);
    EXPECT_EQ(menu.View(), "friends");
    // Linnea, Tobias, Bram and Elsa were friends, so three are left. Hedda has only sent an
    // invitation and isn't counted.
    EXPECT_EQ(others.backend.GetFriendships().ListFriends(rowan).size(), 3u) << "Tobias wasn't removed, or others were";

    TapRow(menu, "Bram", "nudge");
    EXPECT_EQ(menu.View(), "alert");
    Screen::Save("friends_nudge");
    AnswerYes(menu);
    // Nobody has written to Bram before, so his only chat is the one that the nudge has started.
    EXPECT_EQ(others.backend.GetChats().List(bram).size(), 1u) << "the nudge isn't in the chat with Bram";
    // A refused nudge shows itself by what doesn't happen: no alert opens, and the friends page
    // stays the current view.
    TapRow(menu, "Bram", "nudge");
    EXPECT_EQ(menu.View(), "friends") << "a friend can be nudged twice";
    // The alert for Elsa stays open while she comes online and the device polls. The nudge is then
    // confirmed for a friend who no longer needs it, and her row must not end up with both the
    // bell and the play button.
    TapRow(menu, "Elsa", "nudge");
    others.SetOnline(elsa); // before the player confirms the nudge
    menu.world.Run(PollTime);
    AnswerYes(menu);
    // Looks at all rows, not just Elsa's. Bram's row may show its bell, as long as it doesn't
    // offer to play at the same time.
    for (const FriendsBaseCell* cell :
         MenuOfTest::Find("menu/pages/friends/list/content").GetComponentsInChildren<FriendsBaseCell>())
        if (const SceneObject* bell = cell->GetObject().Find("nudged"))
            EXPECT_FALSE(bell->IsActive() && cell->GetObject().Find("play")->IsActive())
                << "a friend who is online is shown as nudged";

    // The language changes while the menus are open. The saved screens that follow show whether
    // the longer German texts fit, first at the usual size and then at a width of 600.
    LanguageSelection::SetAppLanguage(Language::de);
    LanguageSelection::SetLocaliseFileFromLanguage();
    // Much time has passed in this world since Linnea was added, so she is set online again before
    // the tap on "play". The poll after it brings this to the device.
    others.SetOnline(linnea);
    menu.world.Run(PollTime);
    TapRow(menu, "Linnea", "play");
    Screen::Save("friends_challenge_german");
    menu.Tap("friend_challenge_popup/cancel", 1);
    EXPECT_EQ(menu.View(), "friends");
    Screen::SetSize({600, 1334});
    menu.world.Run(1);
    Screen::Save("friends_narrow_german");
}

// Covers two things that need no other player: inviting and removing a bot, and the messages under
// the search field. The backend has its default settings here, as no link or picture is needed.
TEST(Friends, BotsCanBeInvitedAndAFailedSearchSaysWhy)
{
    MenuOfTest menu;
    OpenMenusAs(menu, "Rowan");
    // Opponents that are bots are stored with the prefix "Bot_", but the row is found by the bare
    // name "Arvid". The list has to be set before the page is opened.
    UserMethods::PlayerState().RecentOpponents = {"Bot_Arvid"};
    OpenFriends(menu);
    TapRow(menu, "Arvid", "invite");
    Screen::Save("friends_alone");
    // 20 seconds are longer than PollTime, so at least one answer of the backend replaces the list
    // while the bot is invited. The "remove" button can be tapped only if the invitation has
    // survived that.
    menu.world.Run(20); // the backend's list has come again, which doesn't contain invited bots
    TapRow(menu, "Arvid", "remove");
    AnswerYes(menu);
    EXPECT_TRUE(FriendsMethods::GetCachedBotInvitations()->user.empty());
    Screen::Save("friends_none");

    // Empties the field first, since Type would otherwise meet the name of the previous search. It
    // returns the text of the error after one second, so each expectation below sees the outcome
    // of its own search.
    const auto search = [&](const char* name) {
        const std::string field = "menu/pages/friends/list/content/search";
        MenuOfTest::Find(field).GetComponent<TextInputTW>()->SetText("");
        menu.Type(field, name);
        Keyboard::Press(EditKey::Done);
        menu.world.Run(1);
        return MenuOfTest::Text("menu/pages/friends/list/content/error");
    };
    // The cases go from the form of the name to the network: no number, a number that nobody has,
    // the player's own name, and a device that is offline. The second and the last search for the
    // same name, so only the network makes the difference.
    EXPECT_EQ(search("Marit"), "Add the number after the name: Name#1234");
    EXPECT_EQ(search("Marit#1234"), "We can't find anybody by that name. Is the number right?");
    Screen::Save("friends_search_error");
    EXPECT_EQ(search("Ro wan#0001"), "That's you. Who else?"); // the field leaves out blanks
    RecordingDevice::Current().networkReachable = false;
    EXPECT_EQ(search("Marit#1234"), "That didn't work. Please try again in a moment.");
    RecordingDevice::Current().networkReachable = true;
}

// Follows challenges from Linnea through all the states in which the menus can be: a running
// tutorial, an ordinary view, popups that must not be replaced, and an alert that opens another
// one. Each challenge is withdrawn or declined before the next, so that a popup seen later belongs
// to a new challenge.
TEST(Friends, ChallengesReplacePopupsExceptImportantOnes)
{
    MenuOfTest menu("phone", PublicBackend());
    OtherPlayers others{*BackendOf(menu), OpenMenusAs(menu, "Rowan")};
    const int64_t linnea = others.Add("Linnea");
    MatchServer& matches = others.backend.GetRealtimeServers().matches;
    // Linnea is set online each time, because the rounds below take longer than her last sign of
    // life may last.
    const auto challenge = [&] {
        others.SetOnline(linnea);
        others.Challenge(linnea, "de");
    };
    // Compares the controllers themselves, not names, so it also works for a page inside the menu
    // such as "menu/pages/home".
    const auto isOnTop = [&](const char* name) {
        return NavigationManager::Instance()->CurrentView() == MenuOfTest::Find(name).GetComponent<ViewController>();
    };
    for (int poll = 0; poll < 2; ++poll) { // the first one brings the friends, the second who is online
        others.Befriend(linnea);
        menu.world.Run(PollTime);
    }
    TutorialTiler& guide = *TutorialTiler::Instance();
    // The challenge arrives during the tutorial and has to be kept, not dropped: nothing may show
    // for 5 seconds, yet the popup must be there one second after the tutorial ends, without a new
    // challenge.
    guide.SetRunningTutorial(true);
    challenge();
    menu.world.Run(5);
    EXPECT_FALSE(isOnTop("friend_challenge_popup")) << "a challenge has interrupted the tutorial";
    guide.SetRunningTutorial(false);
    guide.OnTutorialFinished();
    menu.world.Run(1);
    ASSERT_TRUE(isOnTop("friend_challenge_popup"));
    EXPECT_EQ(MenuOfTest::Text("friend_challenge_popup/text"), "LINNEA challenges you to a match. Language: Deutsch.");
    // The player hasn't answered yet, so the popup has to give way to an alert which says that the
    // match won't take place.
    matches.Withdraw(linnea, others.player);
    menu.world.Run(5);
    EXPECT_EQ(MenuOfTest::Text("alert/title"), "NOT THIS TIME");
    AnswerYes(menu); // closes the alert

    menu.Tap("menu/pages/home/upper/settings");
    ASSERT_TRUE(isOnTop("settings_view"));
    challenge();
    menu.world.Run(6);
    ASSERT_TRUE(isOnTop("friend_challenge_popup")) << "the challenge doesn't replace the settings";
    menu.Tap("friend_challenge_popup/answer/decline", 5);
    // That the home page is on top proves two things: there is no alert, and the settings were
    // closed by the challenge instead of waiting beneath it.
    EXPECT_TRUE(isOnTop("menu/pages/home")) << "declining a challenge opens an alert";

    // Each of these stays on top for the 6 seconds in which the challenge arrives. Once it is
    // popped, the challenge must follow within 2 seconds. Declining it leaves the menus ready for
    // the next name in the list.
    for (const char* important : {"out_of_energy_popup", "username_popup", "login_popup", "rate_us_popup", "alert"}) {
        NavigationManager::Instance()->Push(*MenuOfTest::Find(important).GetComponent<ViewController>());
        challenge();
        menu.world.Run(6);
        EXPECT_TRUE(isOnTop(important));
        NavigationManager::Instance()->Pop();
        menu.world.Run(2);
        ASSERT_TRUE(isOnTop("friend_challenge_popup")) << "the challenge isn't shown after " << important;
        menu.Tap("friend_challenge_popup/answer/decline", 5);
    }

    // The answer to this alert opens a second alert from its callback. For a moment no alert seems
    // to be open, and a waiting challenge could slip in between. The first AnswerYes answers the
    // question, the second closes the error, and only then may the challenge appear.
    Alert::Instance()->ShowYesNoAlert(/*title=*/"", /*content=*/"", /*shadeDismissal=*/true,
                                      [](auto) { Alert::Instance()->ShowSimpleError("", ""); });
    menu.world.Run(1);
    challenge();
    menu.world.Run(6);
    AnswerYes(menu);
    EXPECT_TRUE(isOnTop("alert") && !MenuOfTest::Find("friend_challenge_popup").IsActive())
        << "the challenge was shown before the alert that the answer has opened";
    AnswerYes(menu);
    EXPECT_TRUE(isOnTop("friend_challenge_popup"));
}

// A message may count as read only if the player can see it: the chat is open, the window has
// focus and nothing covers the chat. Each condition is broken in turn and, except for the closed
// chat, restored.
TEST(Friends, AMessageCountsAsReadAsSoonAsItIsSeen)
{
    MenuOfTest menu("phone", PublicBackend());
    OtherPlayers others{*BackendOf(menu), OpenMenusAs(menu, "Rowan")};
    const int64_t linnea = others.Add("Linnea");
    others.Befriend(linnea);
    others.Write(linnea, {{linnea, "Good evening!"}});
    menu.world.Run(PollTime);
    OpenFriends(menu);
    TapRow(menu, "Linnea", "chat");
    // Runs the time first and then asks the backend, as Rowan, about the last message only. A new
    // message must therefore be written before each call that expects false, or the answer would
    // be about an older one that has been read.
    const auto isReadAfter = [&](double seconds) {
        menu.world.Run(seconds);
        return others.backend.GetChats()
            .Read(OtherPlayers::FirstChat, others.player)
            .MessagesList.back()
            .SeenByRequestingUser;
    };
    const auto write = [&] { others.Write(linnea, {{linnea, "A match before supper?"}}); };
    // The earlier message was there when the chat was opened. This one comes while it is open, so
    // the device learns of it by polling.
    write();
    EXPECT_TRUE(isReadAfter(PollTime)) << "a visible message isn't marked as read while the chat is open";

    Scenes::SetFocus(false);
    write();
    EXPECT_FALSE(isReadAfter(PollTime)) << "a message counts as read though the game's window has no focus";
    Scenes::SetFocus(true);
    // One second is enough here, much less than PollTime. The message has already arrived, and the
    // return of the focus alone must report it as read. The same holds below, once the alert is
    // closed.
    EXPECT_TRUE(isReadAfter(1));

    Alert::Instance()->ShowSimpleError("", "");
    menu.world.Run(1);
    write();
    EXPECT_FALSE(isReadAfter(PollTime)) << "a message counts as read though a popup covers the chat";
    AnswerYes(menu);
    EXPECT_TRUE(isReadAfter(1));

    // Written before the tap, but the device has no time to fetch it while the chat is open, so it
    // arrives after the chat was closed.
    write();
    menu.Tap("chat_view/head/back");
    EXPECT_FALSE(isReadAfter(PollTime)) << "a message counts as read that came after the chat was closed";
}

// Accepts two challenges that can't lead to a match, for different reasons. One was withdrawn,
// which is a normal outcome with a friendly title; the other meets a broken network, which is a
// real error.
TEST(Friends, AcceptingAWithdrawnChallengeIsNotReportedAsAnError)
{
    MenuOfTest menu("phone", PublicBackend());
    OtherPlayers others{*BackendOf(menu), OpenMenusAs(menu, "Rowan")};
    const int64_t linnea = others.Add("Linnea");
    MatchServer& matches = others.backend.GetRealtimeServers().matches;
    const auto network = std::make_shared<NetworkOfTest>();
    // Takes the place of the usual executor for both rounds. It starts out working, so that
    // friends and challenges still reach the device.
    Methods::QueueExecutor()->Executor = network;
    for (const bool isWithdrawn : {true, false}) {
        others.Befriend(linnea); // the second time, this only keeps her online
        menu.world.Run(PollTime);
        others.Challenge(linnea);
        ASSERT_TRUE(menu.world.RunUntil([] { return MenuOfTest::View() == "friend_challenge_popup"; }, 10));
        menu.world.Run(0.5);
        // No time passes between the withdrawal and the tap. The device can't have heard of it by
        // polling and learns it only from the answer to its own request.
        if (isWithdrawn) matches.Withdraw(linnea, others.player);
        // Broken only now, when the popup is open, because the challenge itself has to come
        // through the network. In the first round this leaves the network working.
        network->isBroken = !isWithdrawn;
        menu.Tap("friend_challenge_popup/answer/accept", 1);
        // Waits up to 60 seconds, which leaves room for a request that is tried for a while before
        // it is given up.
        ASSERT_TRUE(menu.world.RunUntil([] { return MenuOfTest::View() == "alert"; }, 60));
        EXPECT_EQ(MenuOfTest::Text("alert/title"), isWithdrawn ? "NOT THIS TIME" : "SOMETHING WENT WRONG");
        menu.world.Run(1);
        AnswerYes(menu);
    }
}

// While the backend checks a code of another device, the game doesn't look for challenges. Here the answer takes 3
// seconds: in the first case it comes after the settings are closed, in the second while they are closing.
TEST(Friends, ChallengesAreFoundAgainAfterTheSettingsAreClosed)
{
    // Counted from the tap on "confirm", the answer comes after 3 seconds. With 0.3 it arrives 2.7
    // seconds after the tap on "close", with 2.9 only 0.1 seconds after it, during the closing.
    for (const double seconds : {0.3, 2.9}) {
        MenuOfTest tablet("tablet");
        OtherPlayers others{*BackendOf(tablet), OpenMenusAs(tablet, "Rowan")};
        const int64_t linnea = others.Add("Linnea");
        others.Befriend(linnea);
        tablet.world.Run(PollTime);
        NavigationManager::Instance()->Push(*MenuOfTest::Find("settings_view").GetComponent<ViewController>());
        tablet.world.Run(1);
        tablet.Tap("settings_view/content/rows/link");
        tablet.Tap("settings_view/link/main/new");
        // A real code for Linnea's account, made by the backend at its own time, so the check has
        // a valid code to answer.
        tablet.Type("settings_view/link/enter/code",
                    others.backend.GetPlayers().MakeAccountToken(linnea, others.backend.Now()).token);
        const auto network = std::make_shared<NetworkOfTest>(/*delay=*/3);
        // Installed after the setup, so that only the requests from here on are delayed.
        Methods::QueueExecutor()->Executor = network;
        tablet.Tap("settings_view/link/enter/confirm", seconds);
        tablet.Tap("settings_view/close", 5);
        // Forgets the requests made so far. Otherwise an earlier search for challenges could
        // satisfy the expectation below, though the game had stopped looking.
        network->lastUrl.clear();
        EXPECT_TRUE(tablet.world.RunUntil([&] { return network->lastUrl.ends_with("listChallenges"); }, 30))
            << "the game no longer looks for challenges if the settings are closed after " << seconds << " s";
    }
}

// The same popup serves for challenges that come in and for the wait after challenging a friend.
// Hedda's challenge comes and goes during Rowan's wait for Linnea, and neither may change the
// popup or withdraw his own challenge.
TEST(Friends, AnotherChallengeDoesntInterruptTheWaitForAnAnswer)
{
    MenuOfTest menu("phone", PublicBackend());
    OtherPlayers others{*BackendOf(menu), OpenMenusAs(menu, "Rowan")};
    const int64_t linnea = others.Add("Linnea");
    const int64_t hedda = others.Add("Hedda");
    for (int poll = 0; poll < 2; ++poll) { // the first one brings the friends, the second who is online
        others.Befriend(linnea);
        others.Befriend(hedda);
        menu.world.Run(PollTime);
    }
    OpenFriends(menu);
    others.SetOnline(linnea);
    TapRow(menu, "Linnea", "play");
    // The "cancel" button is the sign of the waiting state, while a challenge from somebody else
    // offers "accept" and "decline".
    ASSERT_TRUE(MenuOfTest::Find("friend_challenge_popup/cancel").IsActive());
    MatchServer& matches = others.backend.GetRealtimeServers().matches;
    others.Challenge(hedda);
    menu.world.Run(5);
    // The withdrawal is tested separately from the arrival, with 5 seconds for each: the end of
    // Hedda's challenge must not be taken for the end of Rowan's.
    matches.Withdraw(hedda, others.player);
    menu.world.Run(5);
    EXPECT_TRUE(MenuOfTest::Find("friend_challenge_popup/cancel").IsActive())
        << "the popup no longer waits for the challenged friend";
    // Asks the backend as well, since the popup could still wait for a challenge that no longer
    // exists there.
    EXPECT_EQ(matches.ListChallenges(linnea).size(), 1u) << "the player's own challenge has been withdrawn";
}

// What has been announced must be remembered beyond the life of the menus, while the badge has to
// be built up again from the same unread items.
TEST(Friends, AMessageIsAnnouncedOnceThoughTheMenusAreLoadedAgain)
{
    MenuOfTest menu("phone", PublicBackend());
    OtherPlayers others{*BackendOf(menu), OpenMenusAs(menu, "Rowan")};
    const int64_t tobias = others.Add("Tobias");
    others.Befriend(tobias);
    others.backend.GetFriendships().Invite(others.Add("Hedda"), others.player);
    others.Write(tobias, {{tobias, "Never again!"}});
    // Two polls, so that a sound repeated at the second one would raise the count above 2.
    menu.world.Run(2 * PollTime);
    EXPECT_EQ(Audio::CountPosted("MESSAGE_NOTIFICATION"), 2)
        << "there isn't one sound for the invitation and one for the message";

    menu.OpenMenusWithoutPopups(); // as after a match
    menu.world.Run(2 * PollTime);
    // The badge still counts the invitation and the message, as neither has been opened, but no
    // sound may be added for them.
    EXPECT_EQ(MenuOfTest::Text("menu/tabs/friends/new/badge/count"), "2");
    EXPECT_EQ(Audio::CountPosted("MESSAGE_NOTIFICATION"), 2);
    // Shows that the silence after loading the menus applies to old messages only: a new one
    // brings the count from 2 to 3.
    others.Write(tobias, {{tobias, "Or tomorrow?"}});
    menu.world.Run(2 * PollTime);
    EXPECT_EQ(Audio::CountPosted("MESSAGE_NOTIFICATION"), 3);
}

// The message of Tobias stays unread throughout. Only the friendship ends, and with it the row
// through which the chat could be opened, so the badge would otherwise never go away.
TEST(Friends, UnreadMessagesCountOnlyWhileTheChatCanBeOpened)
{
    MenuOfTest menu("phone", PublicBackend());
    OtherPlayers others{*BackendOf(menu), OpenMenusAs(menu, "Rowan")};
    const int64_t tobias = others.Add("Tobias");
    others.Befriend(tobias);
    others.Write(tobias, {{tobias, "Never again!"}});
    menu.world.Run(2 * PollTime);
    const SceneObject& badge = MenuOfTest::Find("menu/tabs/friends/new/badge");
    EXPECT_TRUE(badge.IsActive());
    others.backend.GetFriendships().End(tobias, others.player);
    menu.world.Run(2 * PollTime);
    EXPECT_FALSE(badge.IsActive()) << "the badge counts a message of somebody who is no longer a friend";
}

// The messages have to appear on the device at once, without waiting for the backend to confirm
// them.
TEST(Friends, MessagesAreShownWhileTheNetworkIsBroken)
{
    MenuOfTest menu("phone", PublicBackend());
    OtherPlayers others{*BackendOf(menu), OpenMenusAs(menu, "Rowan")};
    others.Befriend(others.Add("Linnea"));
    menu.world.Run(PollTime);
    OpenFriends(menu);
    TapRow(menu, "Linnea", "chat");
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    // Broken only after the chat has been opened, as the friend and the chat have to be fetched
    // first.
    network->isBroken = true;
    for (const char* line : {"Hello!", "Are you there?"}) {
        menu.Type("chat_view/foot/field", line);
        menu.Tap("chat_view/foot/send");
    }
    const auto countCells = [] {
        return MenuOfTest::Find("chat_view/list/content").GetComponentsInChildren<ChatMessageCell>().size();
    };
    // Two cells are for the messages and one is for the time above them. No time is run after the
    // taps beyond what they take themselves.
    EXPECT_EQ(countCells(), 3u) << "the chat doesn't show the time and both messages";
}

// The long text makes the field higher, which lifts the chat; sending empties the field and lets
// it sink again. The positions at rest and when lifted are measured first, and the later steps are
// compared with them.
TEST(Friends, TheChatMovesSmoothlyWithTheHeightOfTheTextField)
{
    MenuOfTest menu("phone", PublicBackend());
    OtherPlayers others{*BackendOf(menu), OpenMenusAs(menu, "Rowan")};
    const int64_t linnea = others.Add("Linnea");
    others.Befriend(linnea);
    for (int line = 0; line < 20; ++line)
        others.Write(linnea, {{linnea, "And then it rained."}});
    menu.world.Run(PollTime);
    OpenFriends(menu);
    TapRow(menu, "Linnea", "chat");
    const auto getY = [] { return MenuOfTest::Find("chat_view/list").GetTransform().GetPosition().y; };
    const std::string_view text = "Then bring it to the lake, and we will see what the ferryman says about it. Agreed?";
    const float rest = getY();
    menu.Type("chat_view/foot/field", text);
    menu.world.Run(1);
    const float lifted = getY();
    ASSERT_GT(lifted, rest);

    // After 0.1 seconds the chat has to be strictly between both positions. Equal to either one,
    // it would have jumped or not yet started.
    menu.Tap("chat_view/foot/send", 0.1);
    EXPECT_TRUE(getY() > rest && getY() < lifted) << "the chat jumps instead of moving";
    menu.Type("chat_view/foot/field", text); // while the chat is still moving
    menu.world.Run(1);
    // Compares exactly, without a tolerance. A movement that is reversed halfway must still end on
    // its target, not just near it, or small errors would add up with each message.
    EXPECT_EQ(getY(), lifted);
    menu.Tap("chat_view/foot/send", 1);
    EXPECT_EQ(getY(), rest);
}

// Follows an invitation from the link that is shared to the rewards for those who came. With two
// friends joined and nothing claimed yet, the first two of the rewards are due.
TEST(Friends, InvitedFriendsBringRewards)
{
    MenuOfTest menu("phone", PublicBackend());
    OtherPlayers others{*BackendOf(menu), OpenMenusAs(menu, "Rowan")};
    constexpr int64_t AnyTime = 1;
    // Two invited friends, with the ids 7 and 8, have joined the game. The backend stores a claim for each.
    for (const char* invited : {"7", "8"})
        others.backend.GetPlayers().GetBooks().Claim(others.player, InvitedFriendsRule, invited, AnyTime);
    OpenFriends(menu);
    menu.Tap("menu/pages/friends/list/content/invite_friends_cell/invite", 2);
    RecordingDevice& device = RecordingDevice::Current();
    // Uses at(), so the test stops with an exception if nothing was shared. The text is kept to
    // compare it with the copied one.
    const std::string invitation = device.shared.at(0).second;
    EXPECT_NE(invitation.find("http://tarnwick.test/invite/"), std::string::npos);
    // Without an app to share with, the same tap has to copy the same invitation and tell the
    // player so in an alert.
    device.hasAppsToShare = false;
    menu.Tap("menu/pages/friends/list/content/invite_friends_cell/invite", 1);
    EXPECT_EQ(device.copiedText, invitation);
    EXPECT_EQ(menu.View(), "alert");
    Screen::Save("friends_invitation_copied");
    AnswerYes(menu);

    KinlinkMethods::InitOnLogin(); // asks how many invited friends have joined
    menu.world.Run(1);
    auto& popup = *MenuOfTest::Find("invite_friends_popup").GetComponent<InviteFriendsPopup>();
    ASSERT_TRUE(popup.IsInviteFriendsValid());
    NavigationManager::Instance()->Push(*popup.GetComponent<ViewController>());
    menu.world.Run(1);
    Screen::Save("friends_invited");
    const std::string rewards = "invite_friends_popup/content/invite_friends_cell/rewards/";
    // Gathers the icon of each reward and whether it shines into one string, so a single
    // comparison covers the order, the icons and which rewards can be claimed.
    std::string looks;
    for (const char* reward : {"1", "2", "3", "4", "5"}) {
        looks += MenuOfTest::Find(rewards + reward + "/reward").GetComponent<Sprite>()->GetSprite();
        looks += MenuOfTest::Find(rewards + reward + "/flare").IsActive() ? " shines, " : ", ";
    }
    EXPECT_EQ(looks, "coin_icon_topbar shines, gem_icon_topbar shines, coin_pack_1, gem_pack_1, coin_pack_2, ");
    // One tap claims both rewards, one after the other. After 0.4 seconds just the first has been
    // counted, which is the moment to close the popup.
    menu.Tap("invite_friends_popup/content/invite_friends_cell/claim", 0.4);
    EXPECT_EQ(UserMethods::PlayerState().totalFriendRewardsClaimed, 1) << "rewards aren't counted one by one";
    // Hiding the popup must not stop the claim that is under way: the second reward still has to
    // be counted and booked, or the player would lose it.
    popup.GetObject().SetActive(false); // closed before the second reward
    menu.world.Run(2);
    EXPECT_EQ(UserMethods::PlayerState().totalFriendRewardsClaimed, 2);
    // The balances are those of the backend, so they show that the rewards were granted there and
    // not only counted on the device.
    EXPECT_EQ(others.backend.GetPlayers().GetBooks().GetBalance(others.player, Coins), 50);
    EXPECT_EQ(others.backend.GetPlayers().GetBooks().GetBalance(others.player, Gems), 5);
    EXPECT_FALSE(popup.IsInviteFriendsValid());
}

// The device has to wait for the backend's answer before it counts the sixth reward. The first
// round has the request refused, the second lets it through, and the player must be able to try
// again in between.
TEST(Friends, TheLastRewardCountsOnlyOnceTheBackendHasGrantedIt)
{
    MenuOfTest menu("phone", PublicBackend());
    OtherPlayers others{*BackendOf(menu), OpenMenusAs(menu, "Rowan")};
    Books& books = others.backend.GetPlayers().GetBooks();
    for (const char* invited : {"7", "8", "9", "10", "11", "12"}) // six invited friends have joined
        books.Claim(others.player, InvitedFriendsRule, invited, /*now=*/1);
    // A reference, so it shows the current count at each check below.
    const int32_t& claimed = UserMethods::PlayerState().totalFriendRewardsClaimed;
    UserMethods::PlayerState().totalFriendRewardsClaimed = 5; // all but the last
    KinlinkMethods::InitOnLogin();
    menu.world.Run(1);
    auto& popup = *MenuOfTest::Find("invite_friends_popup").GetComponent<InviteFriendsPopup>();
    Methods::QueueExecutor()->Executor = std::make_shared<NetworkOfTest>(/*delay=*/0.1);
    // Also a reference: assigning to it redirects the requests of the queue. The right address is
    // copied first, so that the second round can restore it.
    std::string& address = Methods::QueueExecutor()->ApiUrl;
    const std::string right = address;
    for (const bool isRefused : {true, false}) {
        address = isRefused ? right + "nowhere/" : right; // the backend refuses requests to a wrong address
        NavigationManager::Instance()->Push(*popup.GetComponent<ViewController>());
        menu.world.Run(1);
        // The taps come 0.35 seconds apart, and 4 seconds pass in all. The impatient second tap
        // must not claim the reward twice.
        for (const double seconds : {0.35, 3.65}) // the second tap comes before the answer
            menu.Tap("invite_friends_popup/content/invite_friends_cell/claim", seconds);
        // After the refusal the count has to stay at 5, which keeps the reward open for the second
        // round. There it becomes 6, not 7, in spite of the two taps.
        EXPECT_EQ(claimed, isRefused ? 5 : 6) << "a refused reward counts as claimed, or a granted one doesn't";
        Screen::Save(isRefused ? "friends_sixth_refused" : "friends_sixth");
        if (!isRefused) EXPECT_EQ(menu.Text("daily_reward_popup/around/title"), "YOUR REWARD");
        Touch::Tap(0, -500); // closes the reward or the alert
        menu.world.Run(4);
    }
    // Checked once after both rounds, so a booking by the refused round or by a second tap would
    // show up in these sums as well.
    EXPECT_EQ(books.GetBalance(others.player, Coins), 300);
    EXPECT_EQ(books.GetBalance(others.player, Gems), 15);
}

// Replaces the inbox's part of the stored settings with two messages of its own, one of them with
// a Swedish translation, and leaves the other settings as they are.
TEST(Inbox, ListsMessagesAndCountsTheNewOnes)
{
    MenuOfTest menu;
    auto settings = std::make_shared<Settings>(*Methods::Persistence()->Get<Settings>("client_settings"));
    for (auto& document : *settings->properties)
        if (document.key == "InboxConfig")
            document.value = R"({"messages":[{"title":"Midsummer","date":"2020-06-20","message":"The ferry carries )"
                             R"(lanterns tonight. Come down to the lake.","useImage":true},)"
                             R"({"title":"Old news","date":"2019-01-03","message":"The lake has frozen over.",)"
                             R"("translations":{"language":"sv","title":"Gammalt","message":"Sjön har frusit."}}]})";
    Methods::Persistence()->Put("client_settings", settings);
    // Has to come after the settings are stored, because it is what makes the inbox take up the
    // new messages.
    InboxConfigMethods::Init();
    // Belongs to the menus as they are now. It is used only before they are opened again below.
    InboxNotificationBadge& badge =
        *MenuOfTest::Find("menu/pages/home/upper/inbox/new").GetComponent<InboxNotificationBadge>();
    // Of the messages from 2020-06-20 and 2019-01-03, only the first is newer than June 2019. A
    // message from the very date that is given doesn't count as new, so the next line expects 0.
    EXPECT_EQ(badge.AmountUnReadMessages(*ReadDate("2019-06-01")), 1); // newer than this date
    EXPECT_EQ(badge.AmountUnReadMessages(*ReadDate("2020-06-20")), 0);
    UserMethods::PlayerState().TutorialPlayed = true;
    menu.OpenMenusWithoutPopups();
    menu.Tap("menu/pages/home/upper/inbox", 1);
    EXPECT_EQ(menu.View(), "inbox_view");
    Screen::Save("inbox");
}
