/*
 * Maintains the player's list of recent opponents, latest first.
 */
#include "services/FriendsMethods.h"

#include "services/UserMethods.h"

#include <algorithm>

namespace {

constexpr size_t MostRecentOpponents = 5;
constexpr int64_t Bot = -1;

} // namespace

void FriendsMethods::AddRecentOpponent(const TarnwickUser& user)
{
    auto& recent = UserMethods::PlayerState().RecentOpponents;
    // Bots share one id, so their names tell them apart.
    const std::string name = user.userId == Bot ? "Bot_" + user.username.value_or("") : std::to_string(user.userId);
    // Removed before the insertion, so a repeated opponent moves to the front: A, B, C becomes C,
    // A, B.
    std::erase(recent, name);
    recent.insert(recent.begin(), name);
    if (recent.size() > MostRecentOpponents) recent.resize(MostRecentOpponents);
}
