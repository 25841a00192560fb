#include "peers/backend/UserEndpoints.h"

#include "connector/PrivacyRequests.h"
#include "connector/UserRequests.h"
#include "peers/backend/Backend.h"
#include "peers/backend/Configuration.h"
#include "peers/backend/MatchRewards.h"
#include "peers/backend/Packs.h"
#include "platform/text/Text.h"
#include "services/player/TarnwickUserRequests.h"

using namespace OstrelConnector;

namespace {

constexpr std::string_view PrivateDocument = "private_client_read_write_type";

// Whether clients may write documents of this type. Only the backend writes `PublicReadDocument`, with the experience.
bool IsClientDocument(const std::string& type)
{
    return type == PrivateDocument || type == Players::PublicReadWriteDocument;
}

// Throws if the client hasn't sent a device.
std::string DeviceOf(const std::shared_ptr<SessionUser>& user)
{
    const std::string device = user ? user->deviceId.value_or("") : "";
    if (device.empty()) throw BackendError(ServerError::USER_NOT_FOUND, "the request names no device");
    return device;
}

// Creates an account. If the client repeats the request because the answer was lost, it gets the same account again.
std::shared_ptr<TarnwickUser> Register(Backend& backend, const RequestAutoRegister& request, BackendCall& call)
{
    constexpr const char* RegisteredBy = "registered_by"; // type of the document with the request's id

    const std::string device = DeviceOf(request.user);
    int64_t id = call.players.FindByDevice(device);
    if (id == 0 || request.GetRequestId().empty() ||
        call.players.ReadDocument(id, RegisteredBy) != request.GetRequestId()) {
        call.players.GetDatabase().RunInTransaction([&] {
            id = call.players.Create(device);
            call.players.WriteDocument(id, RegisteredBy, request.GetRequestId());
            backend.GetReferrals().OnNewPlayer(id, std::string(call.address), call.now);
        });
    }
    return call.players.LogIn(id);
}

// Logs in by name and password, or by the id that the device has stored. For an id, an earlier session or the device
// itself will do instead of the password.
std::shared_ptr<TarnwickUser> LogIn(const RequestLogin& request, BackendCall& call)
{
    const SessionUser user = request.user ? *request.user : SessionUser();
    const bool byName = user.userId == 0;
    const int64_t id = byName ? call.players.FindByName(user.username.value_or("")) : user.userId;
    const std::string device = user.deviceId.value_or("");
    if (!call.players.ReadPublic(id))
        throw BackendError(byName ? ServerError::UNKOWN_USERNAME : ServerError::USER_NOT_FOUND);
    const bool isKnown = call.players.HasPassword(id, user.password.value_or("")) ||
                         (!byName && (call.players.FindBySession(user.session.value_or("")) == id ||
                                      call.players.FindByDevice(device) == id));
    if (!isKnown) throw BackendError(ServerError::WRONG_PASSWORD);
    if (request.updateDevice) call.players.LinkDevice(id, device);
    Packs(call.players.GetBooks()).StartRefundPeriod(id, call.now); // for card packs that the player has left open
    return call.players.LogIn(id);
}

// Copies only what players may change themselves: not what they own, or have achieved.
std::shared_ptr<TarnwickUser> UpdateUser(const RequestUpdateUser& request, BackendCall& call)
{
    if (!request.user) throw BackendError(ServerError::INTERNAL_ERROR, "the request has no user");
    const auto user = call.players.ReadFull(call.userId);
    user->password = request.user->password;
    user->email = request.user->email;
    user->locale = request.user->locale;
    user->avatarId = request.user->avatarId;
    user->avatarId2 = request.user->avatarId2;
    user->useFacebookImage = request.user->useFacebookImage;
    call.players.Update(call.userId, *user);
    return call.players.ReadFull(call.userId);
}

// Returns the four digits that will stand behind the player's name. No other player of that name has them.
std::string FindFreeNumber(const std::string& name, BackendCall& call)
{
    constexpr int64_t Numbers = 10'000; // from 0000 to 9999

    for (int64_t attempt = 0; attempt < Numbers; ++attempt) {
        // Adding 10,000 and leaving out its 1 keeps the leading zeros.
        const std::string digits = std::to_string(Numbers + (call.userId + attempt) % Numbers).substr(1);
        const int64_t owner = call.players.FindByName(name + "#" + digits);
        if (owner == 0 || owner == call.userId) return digits;
    }
    throw BackendError(ServerError::USER_ALREADY_EXIST);
}

std::shared_ptr<TarnwickUser> UpdateUsername(const RequestUpdateUsername& request, BackendCall& call)
{
    const SessionUser wanted = request.user ? *request.user : SessionUser();
    const std::string name = wanted.userNameForTag ? *wanted.userNameForTag : wanted.username.value_or("");
    if (name.empty()) throw BackendError(ServerError::INTERNAL_ERROR, "the request has no name");
    // New players are named "auto" and their id, and "#" separates a name from the number behind it.
    if (ToUpperCase(name).starts_with("AUTO") || name.find('#') != name.npos)
        throw BackendError(ServerError::USER_ALREADY_EXIST);
    const auto user = call.players.ReadFull(call.userId);
    user->username = user->userNameForTag = name;
    user->userNameDigitTag = FindFreeNumber(name, call);
    call.players.Update(call.userId, *user);
    return call.players.ReadFull(call.userId);
}

ResponseTarnwickUsers ReadUsers(const RequestTarnwickReadUsers& request, BackendCall& call)
{
    ResponseTarnwickUsers users;
    for (const std::string& id : request.userIds)
        if (const auto user = call.players.ReadPublic(ReadJson<int64_t>(id).value_or(0))) users.user.push_back(user);
    return users;
}

} // namespace

void AddUserEndpoints(Backend& backend)
{
    backend.Answer<RequestDeviceLogin>([](const RequestDeviceLogin& request, BackendCall& call) {
        const auto user = call.players.LogIn(call.players.FindByDevice(DeviceOf(request.user)));
        if (!user) throw BackendError(ServerError::USER_NOT_FOUND, "no player on this device");
        return user;
    });
    backend.Answer<RequestAutoRegister>(
        [&backend](const RequestAutoRegister& request, BackendCall& call) { return Register(backend, request, call); });
    backend.Answer<RequestLogin>(LogIn);
    backend.Answer<RequestGenerateAccountToken>([](const RequestGenerateAccountToken&, BackendCall& call) {
        const Players::AccountToken issued = call.players.MakeAccountToken(call.userId, call.now);
        AccountTokenResponse response;
        response.token = issued.token;
        response.expiration = issued.expiration;
        return response;
    });
    backend.Answer<RequestReadUserWithAccountToken>(
        [](const RequestReadUserWithAccountToken& request, BackendCall& call) {
            const auto user = call.players.LogIn(
                call.players.RedeemAccountToken(request.token.value_or(""), request.GetRequestId(), call.now));
            if (!user) throw BackendError(ServerError::INVALID_ACCOUNT_TOKEN);
            return user;
        });

    backend.Answer<RequestUpdateUser>(UpdateUser);
    backend.Answer<RequestUpdateUsername>(UpdateUsername);
    backend.Answer<RequestTarnwickReadUsers>(ReadUsers);
    backend.Answer<RequestReadUser>([](const RequestReadUser& request, BackendCall& call) {
        const std::string id = request.userIds.size() == 1 ? request.userIds[0] : "";
        const auto user = call.players.ReadPublic(ReadJson<int64_t>(id).value_or(0));
        if (!user) throw BackendError(ServerError::USER_NOT_FOUND);
        return user;
    });
    // This backend knows no accounts of social networks.
    backend.Answer<RequestFacebookUsersById>([](const RequestFacebookUsersById&, BackendCall&) { return UserList(); });
    // This backend sends no push messages.
    backend.Answer<RequestRegisterPushId>(
        [](const RequestRegisterPushId&, BackendCall& call) { return call.players.ReadFull(call.userId); });
    backend.Answer<AcceptTermsRequest>([&backend](const AcceptTermsRequest&, BackendCall& call) {
        call.players.WriteDocument(call.userId, AcceptedTermsDocument,
                                   std::to_string(backend.GetConfiguration()->terms));
        return PrivacyResponse();
    });

    backend.Answer<RequestReadUserState2>([](const RequestReadUserState2& request, BackendCall& call) {
        UserStateResponse response;
        response.userStateData = call.players.ReadDocument(call.userId, request.userStateType);
        return response;
    });
    backend.Answer<RequestWriteUserState2>([&backend](const RequestWriteUserState2& request, BackendCall& call) {
        if (!IsClientDocument(request.userStateType))
            throw BackendError(ServerError::INTERNAL_ERROR,
                               "clients can't write documents of type " + request.userStateType);
        if (!JsonValue::Parse(request.userStateData.value_or("")))
            throw BackendError(ServerError::INTERNAL_ERROR, "the document isn't valid JSON");
        call.players.WriteDocument(call.userId, request.userStateType, *request.userStateData);
        // This document counts the introduction matches, which are played without the servers.
        if (request.userStateType == PrivateDocument) RewardIntroMatches(backend, call.userId, *request.userStateData);
        return UserStateResponse();
    });
    // There is nothing left to do: `Backend` stores the presence that comes with every request.
    backend.Answer<RequestUpdateOnlinePresence>(
        [](const RequestUpdateOnlinePresence&, BackendCall&) { return UserStateResponse(); });
}
