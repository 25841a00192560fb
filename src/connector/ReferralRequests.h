#pragma once

#include "connector/Request.h"

#include <cstdint>
#include <string>

namespace OstrelConnector {

struct KinlinkResponse : Response {
    std::string link; // the player's own, by which friends install the game
    VIRTUAL_FIELDS(KinlinkResponse, Response, link)
};

struct CreateShareLinkRequest : Request<KinlinkResponse> {
    static constexpr APIAttribute Api = {.uri = "kinlink/createLink"};
    REQUEST_FIELDS(CreateShareLinkRequest, Request)
};

struct InstallCountResponse : Response {
    int64_t installCount = 0; // of friends who followed the player's link
    VIRTUAL_FIELDS(InstallCountResponse, Response, installCount)
};

struct InstallCountRequest : Request<InstallCountResponse> {
    static constexpr APIAttribute Api = {.uri = "kinlink/installCount"};
    REQUEST_FIELDS(InstallCountRequest, Request)
};

} // namespace OstrelConnector
