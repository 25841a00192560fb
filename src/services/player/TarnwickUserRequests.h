#pragma once

#include "services/player/TarnwickUser.h"

#include <memory>
#include <string>
#include <vector>

// Users as the game knows them. Also the form in which lists of them are stored.
struct ResponseTarnwickUsers : OstrelConnector::Response {
    std::vector<std::shared_ptr<TarnwickUser>> user;
    VIRTUAL_FIELDS(ResponseTarnwickUsers, Response, user)
};

struct RequestTarnwickReadUsers : OstrelConnector::Request<ResponseTarnwickUsers> {
    static constexpr OstrelConnector::APIAttribute Api = {.uri = "user/readUsers",
                                                          .description = "Reads Multiple Users from the server."};
    std::vector<std::string> userIds;
    REQUEST_FIELDS(RequestTarnwickReadUsers, Request, userIds)
};
