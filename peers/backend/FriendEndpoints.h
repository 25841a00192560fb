#pragma once

#include "connector/FriendRequests.h"

#include <cstdint>

class Backend;
struct BackendCall;

void AddFriendEndpoints(Backend& backend);

OstrelConnector::OnlineStatus GetOnlineStatus(Backend& backend, BackendCall& call, int64_t userId);
