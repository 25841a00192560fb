#include "services/friends/FriendsMethods.h"

#include "services/bots/AIBehaviour.h"
#include "services/player/UserMethods.h"

#include <algorithm>

namespace {

constexpr size_t MostRecentOpponents = 5;

} // namespace

void FriendsMethods::AddRecentOpponent(const TarnwickUser& user)
{
    auto& recent = UserMethods::PlayerState().RecentOpponents;
    const std::string name = user.userId == AIBehaviour::UserId ? "Bot_" + user.username.value_or("") : std::to_string(user.userId);
    std::erase(recent, name);
    recent.insert(recent.begin(), name);
    if (recent.size() > MostRecentOpponents) recent.resize(MostRecentOpponents);
}
