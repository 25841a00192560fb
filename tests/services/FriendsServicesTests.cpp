/*
 * Checks the friend list, the last opponents, chats and challenges between friends, with a backend
 * that runs inside the test. The services change their cached lists as soon as something is
 * requested, and `FinishRequests` then lets the backend confirm or correct them, so the place of
 * an expectation before or after that call matters. Where a test writes to the backend directly,
 * it acts for the other player, and the device learns of it only by asking.
 */
#include "connector/Times.h"
#include "peers/realtime/RealtimeServers.h"
#include "services/bots/AIBehaviour.h"
#include "services/friends/ChatHelper.h"
#include "services/friends/ChatMethods.h"
#include "services/friends/FriendsHelper.h"
#include "services/friends/FriendsMethods.h"
#include "services/friends/ObserverHandler.h"
#include "tests/support/PlayerOfTest.h"

#include <gtest/gtest.h>

using namespace OstrelConnector;

namespace {

// All bots share one user id, so only the name tells them apart.
std::shared_ptr<TarnwickUser> MakeBot(const std::string& name)
{
    auto bot = std::make_shared<TarnwickUser>();
    bot->userId = AIBehaviour::UserId;
    bot->username = name;
    return bot;
}

// Creates a friend of the player in the backend. They are offline.
int64_t CreateFriend(PlayerOfTest& player, const std::string& device)
{
    const int64_t id = player.backend->GetPlayers().Create(device);
    // Two invitations in opposite directions make a friendship, without a separate acceptance.
    player.backend->GetFriendships().Invite(id, player.id);
    player.backend->GetFriendships().Invite(player.id, id);
    return id;
}

// Gives the names in the order of the list, as the tests check that order, too. A user without a
// name becomes "?".
std::string JoinNames(const std::vector<std::shared_ptr<TarnwickUser>>& users)
{
    std::string names;
    for (const auto& user : users)
        names += (names.empty() ? "" : " ") + user->username.value_or("?");
    return names;
}

} // namespace

TEST(FriendsServices, TheFriendListShowsChangesAtOnceAndTheBackendCorrectsIt)
{
    PlayerOfTest player;
    // This player has an account in the backend. The next one has an id that the backend doesn't
    // know.
    const auto other = std::make_shared<TarnwickUser>(
        *player.backend->GetPlayers().ReadPublic(player.backend->GetPlayers().Create("tablet")));
    const auto unknown = std::make_shared<TarnwickUser>();
    unknown->userId = 99;
    unknown->username = "nobody";
    // Loads the list first, so that the invitations change a list that is already cached.
    FriendsMethods::RequestListFriends();
    player.FinishRequests();
    for (const auto& user : {other, unknown, MakeBot("Alva"), MakeBot("Alva")})
        FriendsMethods::InviteFriendToFriendship(user);
    // The backend has named the second player "auto2". "Alva" was invited twice, but is listed once.
    EXPECT_EQ(JoinNames(FriendsMethods::GetCachedFriendList()->pendingFriendshipRequestsSent), "auto2 nobody Alva");
    FriendsMethods::RequestListFriends();
    player.FinishRequests();
    // The new list replaces the cached one, except for the bot, whose invitation the device adds
    // again.
    EXPECT_EQ(JoinNames(FriendsMethods::GetCachedFriendList()->pendingFriendshipRequestsSent), "auto2 Alva")
        << "the backend refuses to invite \"nobody\", and only the device knows of the invited bot";

    // The other player accepts in the backend, so the device still shows an invitation until it
    // asks again.
    player.backend->GetFriendships().Accept(other->userId, /*inviter=*/player.id);
    FriendsMethods::RequestListFriends();
    player.FinishRequests();
    EXPECT_TRUE(FriendsMethods::GetUserFromFriendList(other->userId));
    // Both bots have the same id, so finding "Alva" but not "Noel" shows that names are compared.
    EXPECT_TRUE(FriendsHelper::IsUserInFriendLists(FriendsMethods::GetCachedFriendList().get(), *MakeBot("Alva")));
    EXPECT_FALSE(FriendsHelper::IsUserInFriendLists(FriendsMethods::GetCachedFriendList().get(), *MakeBot("Noel")));
    FriendsMethods::RequestTerminateFriendship(*FriendsMethods::GetUserFromFriendList(other->userId));
    FriendsMethods::RequestTerminateFriendship(*MakeBot("Alva")); // withdraws the invitation
    // The friend is gone from the cached list before the backend has answered.
    EXPECT_FALSE(FriendsMethods::GetUserFromFriendList(other->userId));
    player.FinishRequests();
    // Starts the game again, since the device itself stores invitations of bots and must have
    // stored the withdrawal, too.
    player.StartGame();
    EXPECT_EQ(JoinNames(FriendsMethods::GetCachedFriendList()->pendingFriendshipRequestsSent), "")
        << "the bot's invitation is back at the next start";
}

TEST(FriendsServices, TheLastOpponentsAreStored)
{
    PlayerOfTest player;
    for (const char* name : {"alva", "Noel", "Teo", "Noel", "Ylva", "Saga", "Hugo"})
        FriendsMethods::AddRecentOpponent(*MakeBot(name));
    // The newest comes first and at most five are listed. "Noel" played twice but is listed once,
    // at the place of the later match, ahead of "Teo". "alva" has dropped out.
    EXPECT_EQ(JoinNames(FriendsMethods::GetCachedRecentOpponent()->user), "Hugo Saga Ylva Noel Teo");
    EXPECT_EQ(UserMethods::PlayerState().RecentOpponents.size(), 6u); // one more than the cached list

    const int64_t person = player.backend->GetPlayers().Create("tablet");
    // Requests these four opponents anew, and returns the names of those that were found.
    const auto load = [&] {
        std::string loaded;
        // Bots are requested by "Bot_" and their name, people by their id as text. The result
        // keeps the order of the request.
        FriendsMethods::RequestRecentOpponent(
            {"Bot_Saga", std::to_string(person), "Bot_nobody", "Bot_alva"},
            [&](const auto& recent, const auto&) { loaded = JoinNames(recent->user); });
        // The receiver fills `loaded` during this call, so the string must not be returned
        // earlier.
        player.FinishRequests();
        return loaded;
    };
    EXPECT_EQ(load(), "Saga auto2 alva"); // "auto2" is the person's name; there is no bot "nobody"
    // Finds the bot by its name, so "alva" stays although the id is the same.
    FriendsMethods::RemoveUserFromRecentOpponent(*MakeBot("Saga"));
    EXPECT_EQ(JoinNames(FriendsMethods::GetCachedRecentOpponent()->user), "auto2 alva");
    player.backend->GetPlayers().GetDatabase().Run("DELETE FROM players WHERE id = ?", {person});
    // "Saga" is back because `load` requests her again; the removal above changed only the lists.
    EXPECT_EQ(load(), "Saga alva") << "an opponent whose account was deleted is still listed";
}

TEST(FriendsServices, ChatsCountUnreadMessages)
{
    PlayerOfTest player;
    const int64_t other = CreateFriend(player, "tablet");
    ChatMethods::RequestSendNudge(other); // begins the chat
    player.FinishRequests();
    const auto found = ChatHelper::GetStrippedChatThreadWithMember(other);
    ASSERT_TRUE(found);
    // The friend's three lines are written straight into the backend, so the device knows nothing
    // of them before it requests the chat.
    Chats& chats = player.backend->GetChats();
    for (const char* line : {"One", "Two", "Three"})
        chats.Write(found->ChatThreadId, other, line, Chats::WrittenBy::Player, player.now);
    int calls = 0;
    ChatMethods::RequestGetChatThread(found->ChatThreadId, [&](const auto&, const auto&) { ++calls; });
    player.FinishRequests();
    const auto unread = [&] {
        return ChatHelper::GetUnreadMessages(ChatMethods::GetCachedChatThread(found->ChatThreadId).get());
    };
    // The player's own nudge isn't counted, only the three lines of the friend.
    EXPECT_EQ(unread(), 3);
    // Nothing was written since the last request, so `calls` has to stay at 1.
    ChatMethods::RequestGetChatThread(found->ChatThreadId, [&](const auto&, const auto&) { ++calls; });
    player.FinishRequests();
    EXPECT_EQ(calls, 1) << "the receiver was called, though nothing is new";
    ChatMethods::RequestMarkChatAsRead(found->ChatThreadId);
    // The messages count as read before the backend has been told.
    EXPECT_EQ(unread(), 0);

    const auto shown = ChatMethods::RequestSendMessageToThread(found->ChatThreadId, "Four", player.id);
    EXPECT_EQ(shown->MessagesList.back().Message, "Four") << "a message isn't shown before the backend has answered";
    player.FinishRequests();
    // Reads the chat as the friend sees it, to show that the message has arrived.
    EXPECT_EQ(chats.Read(found->ChatThreadId, other).MessagesList.back().Message, "Four");
}

TEST(FriendsServices, ResultsAreWrittenAsTheChatReadsThem)
{
    using enum PlayerEndGameStatusProto;
    // The ids of both players, their results and their scores.
    const std::pair<FriendGameStats, const char*> cases[] = {
        {{4, 7, Left, Won, 12, 30}, "score_board,left,4"},
        {{4, 7, Resigned, Won, 12, 30}, "score_board,resigned,4"},
        {{4, 7, Won, Left, 12, 30}, "score_board,left,7"},
        {{4, 7, Won, Resigned, 12, 30}, "score_board,resigned,7"},
        {{4, 7, Won, Lost, 210, 150}, "score_board,4,210,150"},
        {{4, 7, Lost, Won, 150, 210}, "score_board,7,210,150"},
        {{4, 7, Draw, Draw, 250, 250}, "score_board,draw,250,250"},
    };
    // If a player left or resigned, the message names that player and leaves out the scores.
    // Otherwise the winner's id and score come first, whichever side won: 7 beating 4 by 210 to
    // 150 gives "7,210,150". A draw has no id.
    for (const auto& [stats, message] : cases)
        EXPECT_EQ(stats.ToMessage(), message);
}

TEST(FriendsServices, TextsSayWhatFriendsAreDoing)
{
    PlayerOfTest player;
    const std::pair<int64_t, const char*> absences[] = {
        {500, "Online just now"},
        {Times::MillisecondsPerHour, "Online an hour ago"},
        {Times::MillisecondsPerDay, "Online yesterday"},
        {7 * Times::MillisecondsPerDay, "Online 7 days ago"},
        {8 * Times::MillisecondsPerDay, "Online more than 7 days ago"},
    };
    // Seven days are the last absence that is given as a number; eight are already "more than 7
    // days".
    for (const auto& [milliseconds, text] : absences)
        EXPECT_EQ(FriendsHelper::GetOfflineGameText(milliseconds), text);
    // The turns 1 and 2 belong to round 1.
    EXPECT_EQ(FriendsHelper::GetOnlineGameText(OnlineApplicationActivity::PlayingTurn2), "Playing, round 1 of 5")
        << "two turns, one of each player, must count as a round";
    // An unknown activity gives an empty text and no error.
    const auto ofLaterVersion = static_cast<OnlineApplicationActivity>(24); // unknown to this one
    EXPECT_EQ(FriendsHelper::GetOnlineGameText(ofLaterVersion), "");
}

TEST(FriendsServices, ChallengesOfFriendsWhoAreOnlineAreReported)
{
    PlayerOfTest player;
    ObserverHandler& observer = SceneObject::Create("observer").AddComponent<ObserverHandler>();
    int challenged = 0, withdrawn = 0;
    // The two counters tell a withdrawn challenge from one that was merely never reported.
    observer.OnChallenged.Add(&observer, [&](const auto&) { ++challenged; });
    observer.OnChallengeWithdrawn.Add(&observer, [&] { ++withdrawn; });
    const int64_t other = CreateFriend(player, "tablet");
    MatchServer& matches = player.backend->GetRealtimeServers().matches;
    matches.Challenge({other, {}}, {other, player.id, "game", "en"}); // the friend challenges the player
    player.PassSeconds(16); // more than the interval at which friends are requested
    player.FinishRequests();
    EXPECT_EQ(challenged, 0) << "a challenge was reported, though the friend is offline";

    constexpr auto Online = static_cast<int64_t>(OnlineApplicationActivity::Online);
    // The challenge has been waiting in the backend all along. Only the friend's presence changes
    // here, and that alone must bring the report.
    player.backend->GetPlayers().SetPresence(other, player.now, Online);
    // Asks at once, without waiting for the next interval.
    observer.CheckOnlineStatuses();
    player.FinishRequests();
    EXPECT_EQ(challenged, 1);
    EXPECT_TRUE(observer.GetActiveChallenge());

    RecordingDevice::Current().networkReachable = false;
    for (int second = 0; second < 600; ++second) // in short frames, so that many requests become due
        player.PassSeconds(1);
    // One request may wait for each of the statuses, challenges, chats and friends.
    EXPECT_LE(Methods::QueueExecutor()->GetRequestsOut(), 4u) << "requests pile up while there is no network";
    // Requests that get no answer say nothing about the challenge, so the observer has to keep it.
    EXPECT_EQ(withdrawn, 0) << "the challenge counts as withdrawn, though the backend hasn't answered";
    RecordingDevice::Current().networkReachable = true;
    matches.Withdraw(other, player.id);
    // The friend's presence was noted 600 seconds ago, so it is renewed. The withdrawal is then
    // the only thing that has changed.
    player.backend->GetPlayers().SetPresence(other, player.now, Online);
    // Lets the requests that waited for the network finish first, so that the next check begins
    // with none outstanding.
    player.FinishRequests();
    observer.CheckOnlineStatuses();
    player.FinishRequests();
    EXPECT_EQ(withdrawn, 1);
}
