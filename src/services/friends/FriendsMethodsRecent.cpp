/*
 * Keeps the last opponents in two places: their ids in the player's document, and the full users
 * in a list stored on the device. Adding or removing an opponent updates both. A request rebuilds
 * the stored list from ids: people are read from the backend, bots are made from their local
 * profiles, and both are then merged in the order of the ids.
 */
#include "connector/Utils.h"
#include "platform/objects/Random.h"
#include "services/Methods.h"
#include "services/bots/AIBehaviourManager.h"
#include "services/friends/FriendsMethods.h"
#include "services/player/UserMethods.h"

#include <algorithm>

namespace {

using Users = std::vector<std::shared_ptr<TarnwickUser>>;

constexpr const char* RecentOpponentKey = "recentOpponent"; // of the cached list
constexpr std::string_view BotPrefix = "Bot_";
constexpr size_t MostRecentOpponents = 5;

// Shortens the list before it adds the id: the player's document may thus hold one opponent more than the cached list.
void AddFirst(std::vector<std::string>& ids, const std::string& id)
{
    // Removing the id first moves a repeated opponent to the front instead of listing them twice.
    // With five other ids nothing is dropped and the result has six; with six others the last one
    // goes, which gives six again.
    std::erase(ids, id);
    if (ids.size() > MostRecentOpponents) ids.pop_back();
    ids.insert(ids.begin(), id);
}

std::shared_ptr<TarnwickUser> MakeBot(const BotProfile& profile)
{
    AIBehaviour behaviour;
    behaviour.SetBotProfile(profile);
    return behaviour.GetAITarnwickUser();
}

// Leaves out bots that this version of the game doesn't have.
Users GetListOfBots(const std::vector<std::string>& ids)
{
    Users bots;
    const AIBehaviourManager* manager = AIBehaviourManager::Instance();
    // The ids must begin with the prefix, which is cut off to find the profile: "Bot_Alva" looks
    // for "Alva". Without a manager there are no bots.
    for (const std::string& id : ids)
        if (const BotProfile* profile =
                manager ? manager->GetBotProfiles().GetProfileWithName(id.substr(BotPrefix.size())) : nullptr)
            bots.push_back(MakeBot(*profile));
    return bots;
}

// Returns the users in the order of the ids.
Users SortList(const Users& users, const std::vector<std::string>& ids)
{
    // An id without a matching user is skipped, so the result can be shorter than the ids.
    Users sorted;
    for (const std::string& id : ids) {
        const auto found =
            std::ranges::find(users, id, [](const auto& user) { return FriendsMethods::GetRecentOpponentId(*user); });
        if (found != users.end()) sorted.push_back(*found);
    }
    return sorted;
}

} // namespace

std::string FriendsMethods::GetRecentOpponentId(const TarnwickUser& user)
{
    return user.userId == AIBehaviour::UserId ? std::string(BotPrefix) + user.username.value_or("")
                                              : std::to_string(user.userId);
}

std::shared_ptr<ResponseTarnwickUsers> FriendsMethods::GetCachedRecentOpponent()
{
    return Methods::Persistence()->Get(RecentOpponentKey, std::make_shared<ResponseTarnwickUsers>());
}

void FriendsMethods::AddRecentOpponent(const TarnwickUser& user)
{
    const auto recent = GetCachedRecentOpponent();
    Remove(recent->user, user);
    recent->user.insert(recent->user.begin(), std::make_shared<TarnwickUser>(user));
    // Each call adds one user at most, so dropping one is enough to keep the limit of five.
    if (recent->user.size() > MostRecentOpponents) recent->user.pop_back();
    Methods::Persistence()->Put(RecentOpponentKey, recent);
    AddFirst(UserMethods::PlayerState().RecentOpponents, GetRecentOpponentId(user));
}

void FriendsMethods::RemoveUserFromRecentOpponent(const TarnwickUser& opponent)
{
    const TarnwickUser user = opponent; // copied, as `opponent` may belong to the list
    // The document is saved only if the id was in it; the stored list is written either way.
    if (std::erase(UserMethods::PlayerState().RecentOpponents, GetRecentOpponentId(user)) > 0)
        UserMethods::UpdatePlayerState();
    const auto recent = GetCachedRecentOpponent();
    Remove(recent->user, user);
    Methods::Persistence()->Put(RecentOpponentKey, recent);
}

void FriendsMethods::RequestRecentOpponent(const std::vector<std::string>& ids, UsersReceiver receiver)
{
    std::vector<std::string> botIds;
    RequestTarnwickReadUsers request;
    for (const std::string& id : ids)
        (id.starts_with(BotPrefix) ? botIds : request.userIds).push_back(id);

    // Holds its own copies of the ids and bots, since the reply may come after the caller's vector
    // is gone.
    const auto finish = [ids, bots = GetListOfBots(botIds), receiver = std::move(receiver)](Users people) {
        std::ranges::copy(bots, std::back_inserter(people));
        const auto recent = std::make_shared<ResponseTarnwickUsers>();
        recent->user = SortList(people, ids);
        Methods::Persistence()->Put(RecentOpponentKey, recent);
        if (receiver) receiver(recent, nullptr);
    };
    // With bots only, or no ids at all, there is nothing to ask the backend: the receiver runs
    // before this method returns.
    if (request.userIds.empty()) return finish({});
    Methods::QueueExecutor()->QueueRequest(std::move(request), [finish](const auto& reply, const auto&) {
        // On an error the stored list stays as it was.
        if (reply) finish(reply->user);
    });
}
