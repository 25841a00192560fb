/*
 * Defines the calls with which a player asks for a copy of their data, asks to be forgotten or
 * withdraws that, checks on both, and accepts new terms. Each call is answered with the same
 * PrivacyResponse, so one receiver can handle them all. That reply holds up to two statuses, one
 * for the copy and one for the removal. Both inherit their state text from a common base, which
 * turns it into an enum on demand.
 */
#pragma once

#include "connector/Request.h"

namespace OstrelConnector {

enum class DataRequestState { None = 0, Pending = 1, Ready = 2, Expired = 3 };

struct PrivacyRequestStatus : Response {
    int64_t userId = 0;
    OptionalText state;

    // Compares the exact text, so "READY" gives Ready, but "ready", an unset state or a word not
    // listed here gives None. None therefore doesn't prove that there is no request.
    DataRequestState GetState() const
    {
        if (state == "PENDING") return DataRequestState::Pending;
        if (state == "READY") return DataRequestState::Ready;
        if (state == "EXPIRED") return DataRequestState::Expired;
        return DataRequestState::None;
    }
    VIRTUAL_FIELDS(PrivacyRequestStatus, Response, userId, state)
};

// The status of a player's request for a copy of their data.
struct DataDumpRequestStatus : PrivacyRequestStatus {
    // The folder, beside the player's files, into which the game's own backend writes its e-mails.
    static constexpr std::string_view Outbox = "outbox";

    OptionalText email;
    OptionalText password; // opens the copy; never logged

    // An unset password and an empty one both count as none.
    bool HasPassword() const { return password && !password->empty(); }
    VIRTUAL_FIELDS(DataDumpRequestStatus, PrivacyRequestStatus, email, password)
};

// The status of a player's request to be forgotten.
struct DataRemovalRequestStatus : PrivacyRequestStatus {
    VIRTUAL_FIELDS(DataRemovalRequestStatus, PrivacyRequestStatus)
};

struct PrivacyResponse : Response {
    std::shared_ptr<DataDumpRequestStatus> dataRequestStatus; // null without a request
    std::shared_ptr<DataRemovalRequestStatus> dataRemovalStatus;

    // Looks only at whether the status came with the reply, not at its state: a status whose
    // GetState is None still counts here.
    bool HasDataDumpStatus() const { return dataRequestStatus != nullptr; }
    bool HasDataRemovalStatus() const { return dataRemovalStatus != nullptr; }
    VIRTUAL_FIELDS(PrivacyResponse, Response, dataRequestStatus, dataRemovalStatus)
};

struct RequestDataDumpRequest : Request<PrivacyResponse> {
    static constexpr APIAttribute Api = {.uri = "privacy/requestDataDump", .description = "Request a data dump"};
    std::string email;
    REQUEST_FIELDS(RequestDataDumpRequest, Request, email)
};

struct RequestDataRemovalRequest : Request<PrivacyResponse> {
    static constexpr APIAttribute Api = {.uri = "privacy/requestDataRemoval", .description = "Request to be forgotten"};
    REQUEST_FIELDS(RequestDataRemovalRequest, Request)
};

// Adds no field of its own, so it can't say which removal request is meant.
struct CancelDataRemovalRequest : Request<PrivacyResponse> {
    static constexpr APIAttribute Api = {.uri = "privacy/cancelDataRemoval",
                                         .description = "Cancel a request to be forgotten"};
    REQUEST_FIELDS(CancelDataRemovalRequest, Request)
};

struct GetPrivacyRequestStatusRequest : Request<PrivacyResponse> {
    static constexpr APIAttribute Api = {.uri = "privacy/getPrivacyRequestStatus",
                                         .description = "Check the status of the request for data or to be forgotten"};
    REQUEST_FIELDS(GetPrivacyRequestStatusRequest, Request)
};

struct AcceptTermsRequest : Request<PrivacyResponse> {
    static constexpr APIAttribute Api = {.uri = "privacy/acceptTermsOfService",
                                         .description = "Accept a new terms of service and privacy policy"};
    REQUEST_FIELDS(AcceptTermsRequest, Request)
};

} // namespace OstrelConnector
