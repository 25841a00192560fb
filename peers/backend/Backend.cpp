/*
 * Answers the game's HTTP requests from one database. `Serve` sorts them by method and path: API
 * calls go to `Handle`, uploads to `PostPicture`, invitation links to `FollowInvitation`, and
 * other pages to `Get`. `Handle` decrypts a call and passes it to `Run`, which checks the
 * signature, takes the lock, checks the login and calls the endpoint. The answer or error then
 * goes back through `Handle`, which compresses and encrypts it.
 */
#include "peers/backend/Backend.h"

#include "connector/Encryption.h"
#include "connector/Ostrel.h"
#include "connector/Times.h"
#include "peers/backend/ChatEndpoints.h"
#include "peers/backend/CommerceEndpoints.h"
#include "peers/backend/Configuration.h"
#include "peers/backend/EventEndpoints.h"
#include "peers/backend/FriendEndpoints.h"
#include "peers/backend/HelpDesk.h"
#include "peers/backend/MatchRewards.h"
#include "peers/backend/RealtimeEndpoints.h"
#include "peers/backend/SettingsEndpoints.h"
#include "peers/backend/UserEndpoints.h"
#include "peers/realtime/RealtimeServers.h"
#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"
#include "platform/log/Debug.h"
#include "platform/text/Dates.h"

#include <chrono>

using namespace OstrelConnector;

namespace {

int64_t MachineClock()
{
    // Since C++20, the standard fixes the epoch of `system_clock` at 1970, which callers of `Now`
    // rely on.
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
}

} // namespace

// The members are made in the order of their declaration in the header, which matters here. The
// options come first, since the others read them, and `m_players` opens the database that the
// other stores share. The match servers share `m_lock`, so they are made after it and destroyed
// before it.
Backend::Backend(Options options)
    : m_options(std::move(options)),
      m_key(Encryption::StringToByteArray(m_options.settings.sharedKey)),
      m_players(m_options.database, m_options.firstPlayerId),
      m_pictures(m_players.GetDatabase()),
      m_friendships(m_players.GetDatabase()),
      m_chats(m_players.GetDatabase()),
      m_referrals(m_players.GetDatabase()),
      m_privacy(m_players.GetDatabase(), m_options.privacy),
      m_realtimeServers(std::make_unique<RealtimeServers>(
          m_lock, RoomRules{.random = m_options.random},
          MatchRules{.botAfter = m_options.botAfter, .random = m_options.random}, MakeRewardFunction(*this)))
{
    AddUserEndpoints(*this);
    AddPictureEndpoints(*this);
    AddSettingsEndpoints(*this);
    AddCommerceEndpoints(*this);
    AddRealtimeEndpoints(*this);
    AddFriendEndpoints(*this);
    AddChatEndpoints(*this);
    AddEventEndpoints(*this);
    AddPrivacyEndpoints(*this);
}

// Defined here because the header only declares `RealtimeServers`, and the `unique_ptr` needs the
// complete type to delete it.
Backend::~Backend() = default;

int64_t Backend::Now() const { return m_options.clock ? m_options.clock() : MachineClock(); }

std::shared_ptr<const Configuration> Backend::GetConfiguration()
{
    const int32_t year = YearOf(Now());
    if (!m_configuration || year != m_year) { // the documents in it contain dates of the current year
        m_year = year;
        // Makes a new object instead of changing the old one, so whoever still holds last year's
        // configuration can go on reading it.
        m_configuration = std::make_shared<const Configuration>(m_year);
    }
    return m_configuration;
}

HttpReply Backend::Serve(const HttpRequest& request, const std::string& address)
{
    constexpr std::string_view Api = "/api/", Invitation = "/invite/";
    const std::string& path = request.url;
    if (request.method == "GET" || request.method == "HEAD")
        return path.starts_with(Invitation) ? FollowInvitation(path.substr(Invitation.size()), address)
                                            : Get(path, request.Header("If-None-Match"));
    if (request.method != "POST") return {.status = 404};
    if (path == "/pictures/upload")
        return {.status = PostPicture(request.GetPart("upload").content, request.GetPart("file").content)};
    if (!path.starts_with(Api)) return {.status = 404};
    const std::string_view hexIv = request.Header("payload-session"); // for the cipher, despite the header's name
    // The path "/api/a/b" reaches `Handle` as the endpoint "a/b".
    return Handle(path.substr(Api.size()), hexIv, request.body, address);
}

HttpReply Backend::Handle(std::string_view uri, std::string_view hexIv, std::string_view body, std::string_view address)
{
    const std::string iv = FromHex(hexIv).value_or("");
    if (iv.size() != 16) return {.status = 400};
    std::string text;
    try {
        text = Ostrel::DeserializeResponseToString(m_key, iv, body); // requests have the same format as responses
    } catch (const std::exception&) {
        return {.status = 400};
    }
    // This lookup runs without the lock, so all endpoints have to be added before requests arrive.
    if (!m_endpoints.contains(uri)) return {.status = 404};

    HttpReply reply{.status = 200};
    // Only with the status 500 does the client read the error from the reply.
    const auto refuse = [&](std::string_view message, const std::string& description) {
        reply = {.status = 500, .body = WriteJson(ServerError::ServerErrorResponse{std::string(message), description})};
    };
    // A `BackendError` is also a `std::exception`, so it has to be caught before that. Otherwise
    // the client would get INTERNAL_ERROR instead of a code that it can act on, such as
    // WRONG_USER.
    try {
        reply.body = Run(uri, text, address);
    } catch (const BackendError& error) {
        refuse(error.what(), error.description);
    } catch (const JsonError& error) {
        refuse(ServerError::INTERNAL_ERROR, error.what());
    } catch (const std::exception& exception) {
        // Unlike the errors above, this one's text goes to the log and not to the client.
        Debug::LogException(exception);
        refuse(ServerError::INTERNAL_ERROR, "");
    }
    // With a damaged database, it is unknown what was stored. After a 503 the game sends the request again.
    if (m_players.GetDatabase().IsDamaged()) return {.status = 503};
    // Errors pass through here as well as answers. Compression comes first, because encrypted
    // bytes hardly shrink.
    reply.body = Encryption::Encrypt(Encryption::CompressWithGzip(reply.body), m_key, iv);
    return reply;
}

HttpReply Backend::Get(std::string_view path, std::string_view knownTag)
{
    if (!path.starts_with(Pictures::Path)) {
        // The terms of service say how many days pass between a player's request to be deleted and the deletion.
        const int64_t daysUntilDeleted = m_options.privacy.forgetsAfter / Times::MillisecondsPerDay;
        // The division has dropped any part of a day: 36 hours give 1.
        return HelpDesk::Get(path, daysUntilDeleted);
    }
    const std::lock_guard guard(m_lock);
    return m_pictures.Get(path, knownTag);
}

int Backend::PostPicture(const std::string& uploadId, const std::string& picture)
{
    const auto withLock = [this](const auto& action) {
        const std::lock_guard guard(m_lock);
        return action();
    };
    // Refuses an unknown upload before the costly check of the picture.
    if (!withLock([&] { return m_pictures.IsUploadOpen(uploadId); })) return 403;
    if (!Pictures::IsUsable(picture)) return 400; // without the lock: this takes time, and the matches go on meanwhile
    // The lock was free during the check, so the upload may have been closed or used by another
    // request since. That is why the result of `StoreUpload` decides, and not the first look.
    return withLock([&] { return m_pictures.StoreUpload(uploadId, picture); }) ? 204 : 403;
}

HttpReply Backend::FollowInvitation(const std::string& code, const std::string& address)
{
    const std::lock_guard guard(m_lock);
    const bool isKnown = m_referrals.OnLinkOpened(code, address, Now());
    return {.status = isKnown ? 200 : 404,
            .body = isKnown
                        ? "Welcome to Tarnwick. Start the game with\n\n    ./play --server " + GetPublicAddress() + "\n"
                        : "Nobody has sent this invitation.\n",
            .headers = {{"Content-Type", "text/plain"}}};
}

std::string Backend::Run(std::string_view uri, std::string_view body, std::string_view address)
{
    const std::optional<JsonValue> json = JsonValue::Parse(body);
    if (!json || !json->IsObject()) throw BackendError(ServerError::INTERNAL_ERROR, "the request is no object");
    // Comes before the lock, so that a request with a wrong signature doesn't hold up the others.
    CheckSignature(uri, *json);

    // A `unique_lock` and not a `lock_guard`, since the endpoint may unlock it through `call.lock`
    // during long work.
    std::unique_lock lock(m_lock);
    // `Handle` has already found this endpoint, so the iterator can be used without a check.
    const Endpoint& endpoint = m_endpoints.find(uri)->second;
    // The time is read once, after any wait for the lock, so that the deletion, the presence and
    // the endpoint all work with the same moment.
    BackendCall call{.players = m_players, .lock = lock, .now = Now(), .address = address};
    // Whether the player has sent a request in the last half hour, or is in a match, which goes on without requests.
    const auto isPlaying = [&](int64_t player) {
        // A player last seen 29 minutes ago still counts as playing; after exactly 30 minutes,
        // only a match counts.
        return call.now - m_players.GetPresence(player).seen < 30 * Times::MillisecondsPerMinute ||
               m_realtimeServers->rooms.FindTurnOf(player);
    };
    // Comes before `SetPresence`, so the present request doesn't itself count as playing and put
    // off a deletion that is due.
    m_privacy.DeleteDuePlayers(call.now, isPlaying); // at each request, since the backend has no timer
    if (endpoint.requiresLogin) {
        call.userId = (*json)["userId"].AsInteger();
        // An unknown session gives 0, so a request for the player 0 must be refused, too.
        if (m_players.FindBySession((*json)["session"].AsText()) != call.userId || call.userId == 0)
            throw BackendError(ServerError::WRONG_USER, "log in first");
        // Set only after the session has been checked, or a request could make another player seem
        // present.
        m_players.SetPresence(call.userId, call.now, (*json)["applicationActivityStatus"]["activityId"].AsInteger());
    }
    return endpoint.answer(*json, call);
}

void Backend::CheckSignature(std::string_view uri, const JsonValue& body) const
{
    const auto text = [&](const char* name) { return std::string(body[name].AsText()); };
    // The signature covers just the last part of the address: "a/b/c" gives "c". Without a slash,
    // `rfind` returns `npos`, adding 1 wraps it to 0, and the whole address is taken.
    const std::string action(uri.substr(uri.rfind('/') + 1));
    // The game has to join the same parts in the same order, since any difference changes the
    // whole hash.
    const std::string expected = ToHex(Crypto::Sha1(m_options.settings.signingPrefix + text("version") + action +
                                                    text("session") + text("timestamp")));
    if (text("ticket") != expected || text("applicationKey") != m_options.settings.applicationKey)
        throw BackendError(ServerError::INTERNAL_ERROR, "not signed by the game");
}
