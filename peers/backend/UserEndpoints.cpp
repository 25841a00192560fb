#include "peers/backend/UserEndpoints.h"

#include "connector/UserRequests.h"
#include "peers/backend/Backend.h"

using namespace OstrelConnector;

namespace {

// Clients write these two; the third, with the experience, is the backend's.
bool IsClientDocument(const std::string& type)
{
    return type == "private_client_read_write_type" || type == "public_client_read_write_type";
}

std::string DeviceOf(const std::shared_ptr<SessionUser>& user)
{
    const std::string device = user ? user->deviceId.value_or("") : "";
    if (device.empty()) throw BackendError(ServerError::USER_NOT_FOUND, "no device");
    return device;
}

// By name and password, or as the stored player of a device: known by the password, an earlier session or the device.
std::shared_ptr<TarnwickUser> LogIn(const RequestLogin& request, BackendCall& call)
{
    const SessionUser user = request.user ? *request.user : SessionUser();
    const bool byName = user.userId == 0;
    const int64_t id = byName ? call.players.FindByName(user.username.value_or("")) : user.userId;
    const std::string device = user.deviceId.value_or("");
    if (!call.players.Read(id)) throw BackendError(byName ? ServerError::UNKOWN_USERNAME : ServerError::USER_NOT_FOUND);
    const bool isKnown = call.players.HasPassword(id, user.password.value_or("")) ||
                         (!byName && (call.players.FindSession(user.session.value_or("")) == id ||
                                      call.players.FindByDevice(device) == id));
    if (!isKnown) throw BackendError(ServerError::WRONG_PASSWORD);
    if (request.updateDevice) call.players.LinkDevice(id, device);
    return call.players.LogIn(id);
}

} // namespace

void AddUserEndpoints(Backend& backend)
{
    backend.Answer<RequestDeviceLogin>([](const RequestDeviceLogin& request, BackendCall& call) {
        const auto user = call.players.LogIn(call.players.FindByDevice(DeviceOf(request.user)));
        if (!user) throw BackendError(ServerError::USER_NOT_FOUND, "no player on this device");
        return user;
    });
    backend.Answer<RequestAutoRegister>([](const RequestAutoRegister& request, BackendCall& call) {
        return call.players.LogIn(call.players.Create(DeviceOf(request.user)));
    });
    backend.Answer<RequestLogin>(LogIn);

    backend.Answer<RequestReadUserState2>([](const RequestReadUserState2& request, BackendCall& call) {
        UserStateResponse response;
        response.userStateData = call.players.ReadDocument(call.userId, request.userStateType);
        return response;
    });
    backend.Answer<RequestWriteUserState2>([](const RequestWriteUserState2& request, BackendCall& call) {
        if (!IsClientDocument(request.userStateType) || !JsonValue::Parse(request.userStateData.value_or("")))
            throw BackendError(ServerError::INTERNAL_ERROR, "no such document");
        call.players.WriteDocument(call.userId, request.userStateType, *request.userStateData);
        return UserStateResponse();
    });
    // Every request carries the presence; this one has nothing else to say.
    backend.Answer<RequestUpdateOnlinePresence>(
        [](const RequestUpdateOnlinePresence&, BackendCall&) { return UserStateResponse(); });
}
