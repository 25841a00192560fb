#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace OstrelConnector {

// Base of every reply of the backend.
struct Response : AnyRecord {
    OptionalText status;
    VIRTUAL_FIELDS(Response, AnyRecord, status)
};

// Why a request has no reply.
struct Error {
    explicit Error(std::string message) : Message(std::move(message)) {}
    virtual ~Error() = default;

    std::string Message;
};

// The backend answered that it can't do what was asked.
struct ServerError : Error {
    // Messages that callers compare with.
    static constexpr std::string_view WRONG_PASSWORD = "wrong password";
    static constexpr std::string_view UNKOWN_USERNAME = "unknown username";
    static constexpr std::string_view USER_ALREADY_EXIST = "user already exists";
    static constexpr std::string_view FORCE_UPGRADE = "force upgrade";
    static constexpr std::string_view INTERNAL_ERROR = "internal error";
    static constexpr std::string_view WRONG_USER = "wrong user";
    static constexpr std::string_view USER_NOT_FOUND = "user_not_found";
    static constexpr std::string_view ENTITY_NOT_FOUND = "entity not found";
    static constexpr std::string_view USER_HAS_NO_EMAIL = "user_has_no_email";
    static constexpr std::string_view SENDING_EMAIL_FAILED = "cannot_send_mail";
    static constexpr std::string_view INVALID_TEAMNAME = "invalid teamname";
    static constexpr std::string_view EXPLICIT_CONTENT = "explicit content";
    static constexpr std::string_view DEVICE_ALREADY_LINKED = "device already linked";
    static constexpr std::string_view EMAIL_ALREADY_REGISTERED = "email already registered";
    static constexpr std::string_view INVALID_EMAIL_FORMAT = "email has an invalid format";
    static constexpr std::string_view INVALID_ACCOUNT_TOKEN = "invalid account token";

    struct ServerErrorResponse {
        std::string message;
        std::string description;
        FIELDS(ServerErrorResponse, message, description)
    };

    explicit ServerError(ServerErrorResponse response)
        : Error("Server returned an error \"" + response.message + "\" with description \"" + response.description +
                "\""),
          ServerMessage(std::move(response.message)),
          ServerDescription(std::move(response.description))
    {
    }

    std::string ServerMessage;
    std::string ServerDescription;
};

enum class ConnectorErrorReason {
    ConnectionLost = 0, // no answer after all tries, or another player has logged in before the request was sent
    ConnectionNotFound = 1,
    SerializationError = 2,
    DeserializationError = 3,
    InvalidHTTPStatusCode = 4,
};

// The request got no answer, or none that can be used.
struct ConnectorError : Error {
    ConnectorError(std::string message, ConnectorErrorReason reason) : Error(std::move(message)), Reason(reason) {}

    ConnectorErrorReason Reason;
};

// Is called when a request has ended. Exactly one of `reply` and `error` is set, or neither if the server replied with
// null.
template <class TResponse>
using RequestReceiver = std::function<void(std::shared_ptr<TResponse> reply, std::shared_ptr<Error> error)>;

} // namespace OstrelConnector
