#pragma once

#include "connector/Request.h"

namespace OstrelConnector {

struct PrivacyResponse : Response {
    VIRTUAL_FIELDS(PrivacyResponse, Response)
};

struct AcceptTermsRequest : Request<PrivacyResponse> {
    static constexpr APIAttribute Api = {.uri = "privacy/acceptTermsOfService",
                                         .description = "Accept a new terms of service and privacy policy"};
    REQUEST_FIELDS(AcceptTermsRequest, Request)
};

} // namespace OstrelConnector
