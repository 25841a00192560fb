/*
 * Declares the requests about the player's account, documents, picture and events, and about other
 * players, with the replies that they need. A request names its reply type as the argument of
 * Request, its endpoint and flags in the static Api, and its own members in REQUEST_FIELDS. Calls
 * that must work before there is a session set requiresLogin to false. Documents travel as JSON
 * text within a string member: RequestWriteUserState2 turns an object into text, and
 * UserStateResponse::GetUserState turns text back into an object.
 */
#pragma once

#include "connector/Users.h"

namespace OstrelConnector {

// Request and reply both hold a SessionUser, so the new account comes back in the form in which
// later requests send it.
struct RequestAutoRegister : Request<SessionUser> {
    static constexpr APIAttribute Api = {
        .uri = "user/autoRegister", .description = "Auto registers a new user.", .requiresLogin = false};
    std::shared_ptr<SessionUser> user;
    bool applicationSpecific = false; // the game leaves these three flags unset
    bool userTransfer = false;
    bool acceptedTerms = false;
    REQUEST_FIELDS(RequestAutoRegister, Request, user, applicationSpecific, userTransfer, acceptedTerms)
};

// `user` starts as null, as in the other requests here that carry a SessionUser, so the caller has
// to supply it. RequestSettings differs: it makes an empty User by itself.
struct RequestDeviceLogin : Request<SessionUser> {
    static constexpr APIAttribute Api = {.uri = "user/device",
                                         .description = "Checks if the user have registered a device that we can use.",
                                         .requiresLogin = false};
    std::shared_ptr<SessionUser> user;
    OptionalText advertisingId;
    REQUEST_FIELDS(RequestDeviceLogin, Request, user, advertisingId)
};

// The password within `user` is the hash, so hash what the player types before filling it in.
struct RequestLogin : Request<SessionUser> {
    static constexpr APIAttribute Api = {
        .uri = "user/login", .description = "Logins the user.", .requiresLogin = false};
    std::shared_ptr<SessionUser> user;
    OptionalText advertisingId;
    bool updateDevice = false; // also links this device to the account
    REQUEST_FIELDS(RequestLogin, Request, user, advertisingId, updateDevice)
};

// Has no updateDevice, unlike RequestLogin, so this request has no flag of its own for linking the
// device.
struct RequestFacebookLogin : Request<SessionUser> {
    static constexpr APIAttribute Api = {
        .uri = "user/loginFacebookUser", .description = "Logins a facebook user.", .requiresLogin = false};
    std::shared_ptr<SessionUser> user;
    OptionalText advertisingId;
    REQUEST_FIELDS(RequestFacebookLogin, Request, user, advertisingId)
};

// The description speaks of another request by mistake, and stays as it is.
struct RequestRegister : Request<SessionUser> {
    static constexpr APIAttribute Api = {
        .uri = "user/register", .description = "Logins a facebook user.", .requiresLogin = false};
    std::shared_ptr<SessionUser> user;
    OptionalText advertisingId;
    // Starts as false, so the player's consent is reported only if the caller sets it.
    bool acceptedTerms = false;
    REQUEST_FIELDS(RequestRegister, Request, user, advertisingId, acceptedTerms)
};

// Works without a login, because a player who has lost the password can't log in.
struct RequestResetPassword : Request<SessionUser> {
    static constexpr APIAttribute Api = {
        .uri = "user/resetPassword", .description = "Resets a users password.", .requiresLogin = false};
    std::shared_ptr<SessionUser> user;
    REQUEST_FIELDS(RequestResetPassword, Request, user)
};

// Marked as persisted, as are the new username and the two event requests. RequestWriteUserState2
// is not, although it writes too.
struct RequestUpdateUser : Request<SessionUser> {
    static constexpr APIAttribute Api = {
        .uri = "user/updateUser", .description = "Updates the user", .persisted = true};
    std::shared_ptr<SessionUser> user;
    REQUEST_FIELDS(RequestUpdateUser, Request, user)
};

struct RequestUpdateUsername : Request<SessionUser> {
    static constexpr APIAttribute Api = {
        .uri = "user/updateUsername", .description = "Updates the username for a user", .persisted = true};
    std::shared_ptr<SessionUser> user;
    REQUEST_FIELDS(RequestUpdateUsername, Request, user)
};

// There is no separate member for the push id; SessionUser has deviceToken and firebaseToken for
// such values.
struct RequestRegisterPushId : Request<SessionUser> {
    static constexpr APIAttribute Api = {.uri = "user/registerPushId",
                                         .description = "registers a deviceToken (push id)"};
    std::shared_ptr<SessionUser> user;
    REQUEST_FIELDS(RequestRegisterPushId, Request, user)
};

// The code that moves an account to another device.
struct AccountTokenResponse : Response {
    OptionalText token;
    // In the same unit as Utils::GetEpochTimestamp, so the two can be compared directly. Dates in
    // ticks need Times::UnixFromTicks first.
    int64_t expiration = 0; // milliseconds since 1970
    VIRTUAL_FIELDS(AccountTokenResponse, Response, token, expiration)
};

// Has no fields of its own: which account the token is for must follow from what the base Request
// carries.
struct RequestGenerateAccountToken : Request<AccountTokenResponse> {
    static constexpr APIAttribute Api = {.uri = "user/generateAccountToken",
                                         .description = "Generates a token used to migrate to a new device"};
    REQUEST_FIELDS(RequestGenerateAccountToken, Request)
};

// The other half of the move: the new device sends the token and gets the account's SessionUser.
// It needs no login, since the new device has no account to log in with yet.
struct RequestReadUserWithAccountToken : Request<SessionUser> {
    static constexpr APIAttribute Api = {.uri = "user/readUserWithAccountToken",
                                         .description = "Reads a user with a previouslygenerated account token",
                                         .requiresLogin = false};
    OptionalText token;
    REQUEST_FIELDS(RequestReadUserWithAccountToken, Request, token)
};

// Where to post a new picture of the player, and what to post with it.
struct UserImageUpload : Response {
    OptionalText uploadId;
    OptionalText url;
    // A list rather than a map, so it keeps the order of the parameters and can hold a key twice.
    std::vector<KeyValue> postParameters;
    VIRTUAL_FIELDS(UserImageUpload, Response, uploadId, url, postParameters)
};

// First of three steps: this request fetches the address and parameters, the client posts the
// picture there, and RequestUserImageUploadComplete then reports that it is done.
struct RequestUserImageUpload : Request<UserImageUpload> {
    static constexpr APIAttribute Api = {.uri = "user/imageUpload",
                                         .description = "request upload parameters for a new user image"};
    REQUEST_FIELDS(RequestUserImageUpload, Request)
};

// Doesn't repeat the uploadId from UserImageUpload. The reply is a bare Response, with nothing but
// the status.
struct RequestUserImageUploadComplete : Request<Response> {
    static constexpr APIAttribute Api = {.uri = "user/imageUploadComplete",
                                         .description = "called when the user image upload is done"};
    REQUEST_FIELDS(RequestUserImageUploadComplete, Request)
};

// Shared by the requests that read a document, write one, or update the presence.
struct UserStateResponse : Response {
    OptionalText userStateData; // the document, as JSON text

    // Returns null if there is no document. Throws if it can't be read, so that nobody takes it for an empty one.
    template <class T>
    std::shared_ptr<T> GetUserState() const
    {
        // Treats missing and empty text alike, which also makes sure that the text is set when it
        // is dereferenced below.
        if (userStateData.value_or("").empty()) return nullptr;
        std::string error;
        // There are two layers: the outer result is empty if the text can't be read, and the
        // pointer inside it is the document.
        auto document = ReadJson<std::shared_ptr<T>>(*userStateData, &error);
        if (!document) throw JsonError(JsonValue(), error); // `error` tells where the fault is
        return *document;
    }
    VIRTUAL_FIELDS(UserStateResponse, Response, userStateData)
};

struct RequestReadUserState2 : Request<UserStateResponse> {
    static constexpr APIAttribute Api = {.uri = "userstate/readUserState2",
                                         .description =
                                             "Reads the user state data from the server, user state type required"};
    OptionalText userStateData; // the game never sets it
    std::string userStateType;  // the name of the document
    REQUEST_FIELDS(RequestReadUserState2, Request, userStateData, userStateType)

    RequestReadUserState2() = default;
    // Explicit, so that a plain string doesn't turn into a request unnoticed.
    explicit RequestReadUserState2(std::string type) : userStateType(std::move(type)) {}
};

struct RequestWriteUserState2 : Request<UserStateResponse> {
    static constexpr APIAttribute Api = {.uri = "userstate/writeUserState2",
                                         .description =
                                             "Writes the user state data from the server, user state type required"};
    OptionalText userStateData; // the document, as JSON text
    std::string userStateType;  // the name of the document
    REQUEST_FIELDS(RequestWriteUserState2, Request, userStateData, userStateType)

    RequestWriteUserState2() = default;
    // The state is written to text right here, so the request holds a snapshot: later changes to
    // `state` are not sent and need a new request.
    template <class T>
    RequestWriteUserState2(std::string type, const T& state)
        : userStateData(WriteJson(state)), userStateType(std::move(type))
    {
    }
};

// The presence itself is in a member of all requests, `applicationActivityStatus`.
struct RequestUpdateOnlinePresence : Request<UserStateResponse> {
    static constexpr APIAttribute Api = {.uri = "user/updateOnlinePresence",
                                         .description = "Updates the online presence of the user"};
    REQUEST_FIELDS(RequestUpdateOnlinePresence, Request)
};

// The event's values are the request's tracks.
struct RequestRegisterCustomEvent : Request<Response> {
    static constexpr APIAttribute Api = {
        .uri = "game/common/registerCustomEvent",
        .description = "Registers an custom event with the specified eventName, should be used with tracks.",
        .persisted = true,
        .tracksEvent = true};
    OptionalText eventName;
    REQUEST_FIELDS(RequestRegisterCustomEvent, Request, eventName)
};

// Reports what players do on the game's screens: a line for each event, with the values that the header names.
struct RequestRegisterEvents : Request<Response> {
    static constexpr APIAttribute Api = {
        .uri = "game/common/events",
        .description = "Register gui events. [GuiStartup, GuiShown, GuiInteraction, GuiLeft, GuiError]",
        .persisted = true};
    // Holds for all lines of the request, so lines with other values, or in another order, need a
    // request of their own.
    std::string header;
    std::vector<std::string> events;
    REQUEST_FIELDS(RequestRegisterEvents, Request, header, events)
};

// Nothing here ties the order or the length of the list to the ids that were asked for. Match the
// entries by userId or facebookId, not by position.
struct UserList : Response {
    std::vector<std::shared_ptr<User>> user;
    VIRTUAL_FIELDS(UserList, Response, user)
};

struct RequestReadUsers : Request<UserList> {
    static constexpr APIAttribute Api = {.uri = "user/readUsers",
                                         .description = "Reads Multiple Users from the server."};
    // Ids are texts here but numbers in User: the player with userId 42 is asked for as "42",
    // which is also what User::CacheIdentifier returns.
    std::vector<std::string> userIds;
    REQUEST_FIELDS(RequestReadUsers, Request, userIds)
};

struct RequestFacebookUsersById : Request<UserList> {
    static constexpr APIAttribute Api = {.uri = "user/readUsersByFacebookIds",
                                         .description = "return all users that match the given facebook ids"};
    std::vector<std::string> facebookIds;
    REQUEST_FIELDS(RequestFacebookUsersById, Request, facebookIds)
};

// `userIds` holds a single id.
struct RequestReadUser : Request<User> {
    // The reply is the User itself, which is a CachedResponse, whereas UserList is a plain
    // Response.
    static constexpr APIAttribute Api = {.uri = "user/readOtherUser", .description = "Reads one user from the server."};
    std::vector<std::string> userIds;
    REQUEST_FIELDS(RequestReadUser, Request, userIds)
};

} // namespace OstrelConnector
