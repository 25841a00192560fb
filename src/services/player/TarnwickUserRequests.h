#pragma once

#include "connector/UserRequests.h"
#include "services/player/TarnwickUser.h"

#include <memory>
#include <string>
#include <vector>

// Users as the game knows them. Also the form in which lists of them are stored.
struct ResponseTarnwickUsers : OstrelConnector::Response {
    std::vector<std::shared_ptr<TarnwickUser>> user;
    VIRTUAL_FIELDS(ResponseTarnwickUsers, Response, user)
};

struct RequestTarnwickReadUsers : OstrelConnector::RequestReadUsers {
    using ResponseType = ResponseTarnwickUsers;
    REQUEST_FIELDS(RequestTarnwickReadUsers, RequestReadUsers)
};
