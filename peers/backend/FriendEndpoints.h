#pragma once

#include "connector/FriendRequests.h"

#include <cstdint>

class Backend;
struct BackendCall;

// Friendships, who is online, and invitations to the game.
void AddFriendEndpoints(Backend& backend);

// Players count as online during a match, and for a short time after each request.
OstrelConnector::OnlineStatus GetOnlineStatus(Backend& backend, BackendCall& call, int64_t userId);
