/*
 * Answers the screens' questions about a friend: which list holds a user, whether a nudge was
 * seen, and which text tells what the friend is doing or how long they have been away. Nothing is
 * kept between calls; the list checks work on the list passed in and return false for a null one.
 * The two text methods complement each other: one turns an activity code into text, the other a
 * length of time.
 */
#include "services/friends/FriendsHelper.h"

#include "connector/Times.h"
#include "services/KestrinHost.h"
#include "services/friends/FriendsMethods.h"
#include "services/player/CommonHelper.h"
#include "ui/texts/Text.h"

#include <algorithm>

namespace {

using Users = CacheableTWFriendshipList::Users;

// `turn` counts from 0, over both players.
std::string PlayingText(std::string_view key, int32_t turn)
{
    // Two turns make one round, so turn 0 and 1 are round 1, and turn 3 gives 3 / 2 + 1 = 2. The
    // tenth turn, 9, gives 5, the last round.
    constexpr int32_t TurnsInRound = 2;
    constexpr std::string_view Rounds = "5"; // in a match
    return Text(key, std::to_string(turn / TurnsInRound + 1), Rounds);
}

} // namespace

bool FriendsHelper::IsUserInFriendLists(const CacheableTWFriendshipList* list, std::string_view userId)
{
    // Compares decimal text, so an id with leading zeros matches nobody. Bots share one id and
    // can't be told apart here; the overload that takes a user does that.
    const auto isIn = [&](const Users& users) {
        return std::ranges::any_of(users, [&](const auto& user) { return std::to_string(user->userId) == userId; });
    };
    return list && (isIn(list->users) || isIn(list->pendingFriendshipRequestsReceived) ||
                    isIn(list->pendingFriendshipRequestsSent));
}

bool FriendsHelper::IsUserInFriendLists(const CacheableTWFriendshipList* list, const TarnwickUser& user)
{
    const auto isIn = [&](const Users& users) { return FriendsMethods::Contains(users, user); };
    return list && (isIn(list->users) || isIn(list->pendingFriendshipRequestsReceived) ||
                    isIn(list->pendingFriendshipRequestsSent));
}

bool FriendsHelper::IsUserCompleteFriends(const CacheableTWFriendshipList* list, int64_t userId)
{
    return list && std::ranges::any_of(list->users, [&](const auto& user) { return user->userId == userId; });
}

bool FriendsHelper::PlaysThisGame(const TarnwickUser& user)
{
    const auto& games = user.applications;
    return games && std::ranges::find(*games, KestrinHost::Instance()->GetApplicationId()) != games->end();
}

bool FriendsHelper::HasSeenNudge(int64_t nudgeTime, int64_t millisecondsSinceLastSeen)
{
    // The subtraction is in milliseconds, the nudge in ticks, so the result is converted before
    // the two are compared. A nudge at the very moment of the last visit counts as not seen.
    const int64_t lastSeen = CommonHelper::GetCurrentServerTime() - millisecondsSinceLastSeen;
    return nudgeTime < Times::TicksFromUnix(lastSeen);
}

std::string FriendsHelper::GetOnlineGameText(OnlineApplicationActivity activity)
{
    using enum OnlineApplicationActivity;
    // Counts from the first turn of the range, which needs the ten turns of each range to have
    // consecutive values.
    const auto turnsSince = [&](OnlineApplicationActivity first) {
        return static_cast<int32_t>(activity) - static_cast<int32_t>(first);
    };
    if (activity == Online) return Text("ui.friend_online");
    if (activity == LookingForOpponent) return Text("ui.friend_looking_for_opponent");
    if (activity >= PlayingTurn1 && activity <= PlayingTurn10)
        return PlayingText("ui.friend_playing", turnsSince(PlayingTurn1));
    if (activity >= PlayingTournamentTurn1 && activity <= PlayingTournamentTurn10)
        return PlayingText("ui.friend_playing_tournament", turnsSince(PlayingTournamentTurn1));
    if (activity == StartedPlayingTournament) return Text("ui.friend_started_playing_tournament");
    if (activity == PlayingTournament) return Text("ui.playing_tournament");
    return "";
}

std::string FriendsHelper::GetOfflineGameText(int64_t milliseconds)
{
    constexpr int64_t MostDays = 7;
    const auto text = [](const char* one, const char* many, int64_t count) {
        return Text(count == 1 ? one : many, std::to_string(count));
    };
    // Each unit is rounded down and the largest one that reaches 1 wins: 25 hours show as 1 day,
    // 90 minutes as 1 hour. Seven and a half days still count as 7 days; the text for many days
    // begins at 8 full days.
    const int64_t days = milliseconds / Times::MillisecondsPerDay;
    // "More than 7 days": the same text for any number of days.
    if (days > MostDays) return text("ui.friend_online_many_days", "ui.friend_online_many_days", MostDays);
    if (days >= 1) return text("ui.friend_online_day", "ui.friend_online_days", days);
    if (const int64_t hours = milliseconds / Times::MillisecondsPerHour; hours >= 1)
        return text("ui.friend_online_hour", "ui.friend_online_hours", hours);
    if (const int64_t minutes = milliseconds / Times::MillisecondsPerMinute; minutes >= 1)
        return text("ui.friend_online_minute", "ui.friend_online_minutes", minutes);
    // A negative time, as when the clocks disagree, shows as 0 seconds.
    return text("ui.friend_online_second", "ui.friend_online_seconds",
                std::max<int64_t>(milliseconds, 0) / Times::MillisecondsPerSecond);
}
