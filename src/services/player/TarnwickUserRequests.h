#pragma once

#include "connector/UserRequests.h"
#include "services/player/TarnwickUser.h"

#include <memory>
#include <string>
#include <vector>

// A list of users. Also used to store such lists on this device.
struct ResponseTarnwickUsers : OstrelConnector::Response {
    std::vector<std::shared_ptr<TarnwickUser>> user;
    VIRTUAL_FIELDS(ResponseTarnwickUsers, Response, user)
};

struct RequestTarnwickReadUsers : OstrelConnector::RequestReadUsers {
    using ResponseType = ResponseTarnwickUsers;
    REQUEST_FIELDS(RequestTarnwickReadUsers, RequestReadUsers)
};
