/*
 * These tests send friend, challenge, chat and referral requests to a real backend and check the
 * answers, where an empty answer means that the backend has refused. Each test gets its own
 * fixture with a new backend and three registered players, so nothing carries over between tests,
 * while the steps within one test build on each other. Time is the shared number `now`, which the
 * backend reads through its clock. Where a request can't produce a situation easily, a test works
 * directly on the backend's chats, referrals or realtime servers.
 */
#include "connector/ChatRequests.h"
#include "connector/FriendRequests.h"
#include "connector/ReferralRequests.h"
#include "peers/backend/MatchRewards.h"
#include "realtime/states/RtpRequests.h"
#include "services/friends/FriendsRequests.h"
#include "tests/support/Player.h"

using namespace OstrelConnector;

// Three players of one backend, whose clock only moves when a test moves it.
class FriendsTest : public testing::Test {
protected:
    // The clock captures the fixture and reads `now` at each call, so a test that adds to `now`
    // moves the time of a backend that already exists. The world lives only until the return,
    // while the settings are read and the backend is constructed.
    std::shared_ptr<Backend> MakeBackend()
    {
        const World world;
        return std::make_shared<Backend>(
            Backend::Options{.settings = ConnectorSettings::Current(), .clock = [this] { return now; }});
    }
    // The player's friends and invitations, by id: "friends 2 received 3 sent" if 2 is a friend, and 3 has sent an
    // invitation.
    std::string ListsOf(Player& player)
    {
        // The three words are written even if their lists are empty, so a player without friends
        // and invitations gives "friends received sent".
        const auto list = Ask(player, FriendRequests::RequestListFriends());
        std::string text = "friends";
        for (const auto& user : list->users)
            text += " " + std::to_string(user->userId);
        text += " received";
        for (const auto& user : list->pendingFriendshipRequestsReceived)
            text += " " + std::to_string(user->userId);
        text += " sent";
        for (const auto& user : list->pendingFriendshipRequestsSent)
            text += " " + std::to_string(user->userId);
        return text;
    }
    // The acceptance names the player who sent the invitation, so the two requests carry each
    // other's ids. A failed assertion leaves only this function, and the test goes on after the
    // call.
    void Befriend(Player& one, Player& other)
    {
        Ask(one, FriendRequests::RequestInviteToFriendship(other.id));
        ASSERT_TRUE(Ask(other, FriendRequests::RequestAcceptFriendshipInvite(one.id)));
    }
    // What the backend tells `asking` of the online status of `asked`.
    std::optional<OnlineStatus> StatusOf(Player& asked, Player& asking)
    {
        // Only one id is asked for, so the first status is the one of `asked`. A player whose
        // status may not be seen is left out of the answer, which gives nullopt here and not an
        // offline status. The request is sent by `asking`, so it doesn't count as activity of
        // `asked`.
        FriendRequests::RequestCheckOnlineStatusForUsers request;
        request.FriendsToCheck = {asked.id};
        const auto answer = Ask(asking, request);
        return answer->onlineStatuses.empty() ? std::nullopt : std::optional(answer->onlineStatuses[0]);
    }

    // In milliseconds. It has to stand before the backend and the players, since members are
    // initialised in the order of their declaration and the backend's clock reads it.
    int64_t now = 1'767'225'600'000; // the first day of 2026
    std::shared_ptr<Backend> backend = MakeBackend();
    // The ids follow the order in which the players register, which is the order of these
    // declarations. Expected texts such as "friends 2 received sent" depend on it.
    Player ann{backend, "ann"}; // gets the id 1
    Player bob{backend, "bob"}; // 2
    Player eve{backend, "eve"}; // 3
};

// The steps share one backend. Each of them ends its invitation or friendship again, so that the
// next one starts with two strangers.
TEST_F(FriendsTest, AFriendshipNeedsBothPlayers)
{
    EXPECT_FALSE(Ask(bob, FriendRequests::RequestAcceptFriendshipInvite(ann.id)))
        << "an invitation was accepted that nobody had sent";
    EXPECT_FALSE(Ask(ann, FriendRequests::RequestInviteToFriendship(ann.id))) << "a player has invited herself";
    EXPECT_FALSE(Ask(ann, FriendRequests::RequestInviteToFriendship(99))) << "a player was invited who doesn't exist";

    Ask(ann, FriendRequests::RequestInviteToFriendship(bob.id));
    EXPECT_EQ(ListsOf(ann), "friends received sent 2");
    EXPECT_EQ(ListsOf(bob), "friends received 1 sent");
    // The same request withdraws an invitation that is still open and, further below, ends a
    // friendship.
    Ask(ann, FriendRequests::RequestTerminateFriendship(bob.id));
    EXPECT_EQ(ListsOf(bob), "friends received sent") << "a withdrawn invitation is still there";

    Ask(ann, FriendRequests::RequestInviteToFriendship(bob.id));
    Ask(bob, FriendRequests::RequestDeclineFriendshipInvite(ann.id));
    EXPECT_EQ(ListsOf(ann), "friends received sent");

    Ask(ann, FriendRequests::RequestInviteToFriendship(bob.id));
    // An invitation in the opposite direction works as an acceptance: no accept request is sent
    // here, and both lists must still show the friend.
    Ask(bob, FriendRequests::RequestInviteToFriendship(ann.id));
    EXPECT_EQ(ListsOf(ann), "friends 2 received sent") << "two players have invited each other, but aren't friends";
    EXPECT_EQ(ListsOf(bob), "friends 1 received sent");
    Ask(bob, FriendRequests::RequestTerminateFriendship(ann.id));
    EXPECT_EQ(ListsOf(ann), "friends received sent");
}

TEST_F(FriendsTest, TheListIsSentOnlyIfItHasChanged)
{
    Befriend(ann, bob);
    RequestTarnwickListFriends request;
    const auto list = Ask(ann, request);
    EXPECT_EQ(list->users[0]->applications, (std::vector<int32_t>{15, 17}))
        << "the friends page leaves out players without these ids";
    EXPECT_FALSE(list->users[0]->session) << "a friend gets the key to the player's account";
    request.CopyCacheKeys(list.get()); // tells the backend which list the client has
    EXPECT_TRUE(Ask(ann, request)->IsCacheOk()) << "an unchanged list was sent again";
    // Ann's friends stay the same, and only her received invitations change. The cache key
    // therefore has to cover all three lists, not just the friends.
    Ask(eve, FriendRequests::RequestInviteToFriendship(ann.id));
    EXPECT_FALSE(Ask(ann, request)->IsCacheOk()) << "a new invitation isn't sent";
}

TEST_F(FriendsTest, OnlyFriendsSeeWhoIsOnline)
{
    EXPECT_FALSE(StatusOf(bob, ann)) << "a stranger sees whether the player is online";
    Befriend(ann, bob);
    // Bob's last request was the acceptance in Befriend. Exactly 40 seconds later he is still
    // online, so the limit itself is included; 5 seconds more make it 45'000 ms, and he is
    // offline. Ann's questions in between don't renew his time.
    now += 40'000; // a player counts as online for 40 seconds after a request
    EXPECT_TRUE(StatusOf(bob, ann)->online);
    now += 5'000;
    EXPECT_FALSE(StatusOf(bob, ann)->online);
    EXPECT_EQ(StatusOf(bob, ann)->timeSinceLastSeen, 45'000);

    // The clock isn't moved here, so Bob's last request is still 45 seconds old. Only the open
    // room can make him count as online.
    RealtimeServers& servers = backend->GetRealtimeServers();
    constexpr int64_t ServerTime = 1;
    const auto room = servers.rooms.Open({MatchPlayer{bob.id, {}}, MatchPlayer{}}, ServerTime); // against a bot
    EXPECT_TRUE(StatusOf(bob, ann)->online) << "a player in a match counts as offline";
    EXPECT_EQ(StatusOf(bob, ann)->applicationActivityId, static_cast<int32_t>(OnlineApplicationActivity::PlayingTurn1));
}

TEST_F(FriendsTest, OnlyFriendsWhoAreOnlineCanBeChallenged)
{
    OstrelRTP::RequestChallengeFriend request;
    request.friendUserId = bob.id;
    EXPECT_FALSE(Ask(ann, request)) << "a stranger was challenged";
    Befriend(ann, bob);
    const auto countChallenges = [&] { return backend->GetRealtimeServers().matches.ListChallenges(bob.id).size(); };
    EXPECT_TRUE(Ask(ann, request));
    EXPECT_EQ(countChallenges(), 1u);
    // 60 seconds are beyond the 40 for which a request keeps a player online. The request is still
    // answered, unlike the one to a stranger, but the count falls from 1 to 0: neither the earlier
    // challenge nor the new one waits for Bob.
    now += 60'000; // Bob has gone offline
    EXPECT_TRUE(Ask(ann, request)) << "the challenger doesn't learn that the friend can't play";
    EXPECT_EQ(countChallenges(), 0u);
}

TEST_F(FriendsTest, TwoChallengesOfEachOtherBecomeOneMatch)
{
    Befriend(ann, bob);
    const MatchServer& matches = backend->GetRealtimeServers().matches;
    OstrelRTP::RequestChallengeFriend request;
    request.friendUserId = bob.id;
    EXPECT_TRUE(Ask(ann, request));
    request.friendUserId = ann.id;
    EXPECT_TRUE(Ask(bob, request));
    // ListChallenges gives the challenges addressed to a player. Bob's list is empty if his
    // challenge has used up Ann's, and Ann's list is empty if his own wasn't stored as well.
    EXPECT_TRUE(matches.ListChallenges(bob.id).empty()) << "the second challenge hasn't accepted the first";
    EXPECT_TRUE(matches.ListChallenges(ann.id).empty()) << "the second challenge still waits for an answer";
}

TEST_F(FriendsTest, FriendsChatAndNobodyElseReadsIt)
{
    ChatRequests::RequestStartNewChatThread start;
    start.Message = "Good evening!";
    start.RecipientList = {bob.id};
    EXPECT_FALSE(Ask(ann, start)) << "a chat was started with a stranger";
    Befriend(ann, bob);
    const auto begun = Ask(ann, start);
    ASSERT_TRUE(begun);
    // The first request named only Bob, this one names both players and comes from Bob. The sender
    // is a member in either case, so both mean the members 1 and 2 and must lead to the same
    // thread.
    start.RecipientList = {ann.id, bob.id};
    start.Message = "chat_started";
    start.SendAsSystemMessage = true;
    EXPECT_EQ(Ask(bob, start)->ChatThreadId, begun->ChatThreadId) << "two threads have the same members";

    ChatRequests::RequestGetChatThread read;
    read.ChatThreadId = begun->ChatThreadId;
    const auto thread = Ask(ann, read);
    ASSERT_EQ(thread->MessagesList.size(), 2u);
    EXPECT_EQ(thread->MessagesList[0].Message, "Good evening!");
    EXPECT_TRUE(thread->MessagesList[0].SeenByRequestingUser) << "a message is new to its author";
    EXPECT_EQ(thread->MessagesList[1].SenderUserId, ChatThreadMessage::System);
    EXPECT_FALSE(thread->MessagesList[1].SeenByRequestingUser);

    read.CopyCacheKeys(thread.get());
    EXPECT_TRUE(Ask(ann, read)->IsCacheOk());
    ChatRequests::RequestMarkThreadAsRead mark;
    mark.ChatThreadId = begun->ChatThreadId;
    // Written directly into the chat after Ann's last read, so her client knows two messages when
    // it sends the mark. The mark must cover those two and leave the third one new.
    backend->GetChats().Write(begun->ChatThreadId, bob.id, "One more thing.", Chats::WrittenBy::Player, now);
    Ask(ann, mark);
    const auto marked = Ask(ann, read);
    EXPECT_TRUE(marked->MessagesList[1].SeenByRequestingUser);
    EXPECT_FALSE(marked->MessagesList[2].SeenByRequestingUser)
        << "a message counts as read that was written after the chat was shown";

    read.cacheKey.reset(); // asks for the whole thread, as if nothing was read before
    EXPECT_FALSE(Ask(eve, read)) << "a stranger has read the chat";
    EXPECT_FALSE(Ask(eve, mark));
    EXPECT_TRUE(Ask(eve, ChatRequests::RequestAllMyChatThreads())->ChatThreads.empty());
    EXPECT_EQ(Ask(bob, ChatRequests::RequestAllMyChatThreads())->ChatThreads[0].LastUpdated, now);

    ChatRequests::RequestSendMessageToThread send, sendAnother;
    send.ChatThreadId = sendAnother.ChatThreadId = begun->ChatThreadId;
    send.Message = "Still there?";
    // The id has to exist before the first sending, so that the repetitions carry the same one.
    // The thread has three messages by now: the first sending makes it four, the repetition leaves
    // it at four, `sendAnother` makes it five, and a further repetition leaves it at five. So the
    // backend must recognise an id even if it isn't that of the latest message.
    send.EnsureRequestId(); // the same for each repetition
    Ask(ann, send);
    EXPECT_EQ(Ask(ann, send)->MessagesList.size(), 4u) << "a repeated request has written its message twice";
    Ask(ann, sendAnother);
    EXPECT_EQ(Ask(ann, send)->MessagesList.size(), 5u)
        << "a repeated request has written its message again, after another message";
    Ask(bob, FriendRequests::RequestTerminateFriendship(ann.id));
    EXPECT_FALSE(Ask(ann, send));
    EXPECT_TRUE(Ask(ann, read)) << "the chat can't be read after the friendship has ended";
}

// After a match, one of the two devices writes the result into the chat, in the name of its player. That doesn't mean
// that the player has read the chat.
TEST_F(FriendsTest, AMatchResultMarksNoMessageAsRead)
{
    Chats& chats = backend->GetChats();
    // Works on the chats themselves, without requests, so the two players needn't be friends.
    const int64_t thread = chats.FindOrStart({ann.id, bob.id});
    const auto writeMessage = [&](const Player& author) {
        chats.Write(thread, author.id, "Well?", Chats::WrittenBy::Player, now);
    };
    // Differs from writeMessage in WrittenBy::Game. A player's own message shows that the player
    // has read the chat so far, a result doesn't: it is new to its own author if an unread message
    // of the other player stands before it.
    const auto writeResult = [&](const Player& author) {
        chats.Write(thread, author.id, "score_board", Chats::WrittenBy::Game, now);
    };
    // One character for each message: "+" if Ann has seen it, "-" if it is new.
    const auto seenByAnn = [&] {
        // Reading has an effect: it sets how far the next MarkAsRead reaches. Each check with this
        // function therefore also counts as Ann's device loading the chat.
        std::string seen;
        for (const auto& line : chats.Read(thread, ann.id).MessagesList)
            seen += line.SeenByRequestingUser ? '+' : '-';
        return seen;
    };
    writeResult(ann);
    EXPECT_EQ(seenByAnn(), "+") << "the result that Ann's device has written is new to her";
    writeResult(bob);
    writeResult(ann);
    EXPECT_EQ(seenByAnn(), "+-+") << "another player's result makes the next one new";
    writeMessage(bob);
    writeResult(ann);
    EXPECT_EQ(seenByAnn(), "+-+--");
    writeMessage(ann);
    writeResult(ann);
    EXPECT_EQ(seenByAnn(), "+-+--++") << "Ann has answered, but her messages are still new to her";
    writeMessage(bob);
    writeResult(ann);
    // The last read was the check above, with seven messages. Two were written since, so the mark
    // covers seven and leaves two new. The check below reads all nine, and the second mark then
    // covers them too.
    chats.MarkAsRead(thread, ann.id);
    EXPECT_EQ(seenByAnn(), "+++++++--") << "messages count as read that Ann's device didn't have yet";
    chats.MarkAsRead(thread, ann.id);
    EXPECT_EQ(seenByAnn(), "+++++++++");
}

TEST_F(FriendsTest, AnInvitedPlayerCountsAfterTheFirstFinishedMatch)
{
    EXPECT_FALSE(Ask(ann, CreateShareLinkRequest())) << "players were invited to a backend that they can't reach";
    Referrals& referrals = backend->GetReferrals();
    const std::string code = referrals.GetCode(ann.id);
    EXPECT_EQ(referrals.GetCode(ann.id), code);
    EXPECT_FALSE(referrals.OnLinkOpened("guessed", "10.0.0.7", now));
    ASSERT_TRUE(referrals.OnLinkOpened(code, "", now)); // all clients in this process have an empty address
    // Registers a new player on the device. The link was opened once, so only the first one counts as invited.
    const auto joinOn = [&](const char* device) {
        RequestAutoRegister registration;
        registration.user = std::make_shared<SessionUser>();
        registration.user->deviceId = device;
        return Ask(eve, registration)->userId; // any client can send it
    };
    // The order matters: the first registration uses up the one opening of the link, and the
    // second player stays a stranger to Ann.
    const int64_t friendOfAnn = joinOn("new phone"), stranger = joinOn("newer phone");
    // Called directly with a made-up result, in place of a match that is played to its end.
    const RewardFunction reward = MakeRewardFunction(*backend);
    const auto countAfter = [&](int64_t player, PlayerEndGameStatusProto end) {
        EndStateForPlayerProtoT result;
        result.Status = end;
        reward({player, /*matchingParameters=*/{}}, result);
        return Ask(ann, InstallCountRequest())->installCount;
    };
    EXPECT_EQ(countAfter(friendOfAnn, PlayerEndGameStatusProto::Resigned), 0)
        << "a match that was given up at once counts";
    EXPECT_EQ(countAfter(stranger, PlayerEndGameStatusProto::Won), 0);
    // A defeat is enough, since the match was finished. The victory after it leaves the count at
    // 1, because players are counted and not their matches.
    EXPECT_EQ(countAfter(friendOfAnn, PlayerEndGameStatusProto::Lost), 1);
    EXPECT_EQ(countAfter(friendOfAnn, PlayerEndGameStatusProto::Won), 1);
}
