#pragma once

#include "connector/ConnectorSettings.h"
#include "connector/Request.h"
#include "peers/backend/Chats.h"
#include "peers/backend/Friendships.h"
#include "peers/backend/Pictures.h"
#include "peers/backend/Players.h"
#include "peers/backend/Privacy.h"
#include "peers/backend/Referrals.h"
#include "peers/realtime/SystemRandom.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <string>
#include <string_view>

struct Configuration;
struct RealtimeServers;

// Thrown by endpoints to refuse a request. The client gets both texts: the message is a code that the client can tell
// from others, such as `ServerError::WRONG_USER`, and the description says more to engineers. The error isn't logged:
// an endpoint that throws it for a fault of the server has to log that fault itself.
struct BackendError : std::runtime_error {
    explicit BackendError(std::string_view message, std::string description = {})
        : std::runtime_error(std::string(message)), description(std::move(description))
    {
    }
    std::string description;
};

// What an endpoint gets besides its request.
struct BackendCall {
    Players& players;
    std::unique_lock<std::mutex>& lock; // unlock it for long work that doesn't need the backend
    int64_t userId = 0;                 // the player who asks; 0 if the request needs no login
    int64_t now = 0;                    // milliseconds since 1970
    std::string_view address = {};      // of the client's machine; empty if the client runs in the same process
};

// The backend that the game logs in to. It knows nothing of sockets: `BackendServer` brings requests over HTTP, and
// `BackendExecutor` from within the process. Any thread may call it.
class Backend {
public:
    struct Options {
        OstrelConnector::ConnectorSettings settings;
        std::filesystem::path database = ":memory:";
        int64_t firstPlayerId = 1;                       // 1 suits tests; else pass `Players::RandomFirstId()`
        std::function<int64_t()> clock;                  // milliseconds since 1970; the machine's if empty
        std::function<uint32_t()> random = SystemRandom; // decides who begins a match, and with which tiles
        int64_t botAfter = 10'000; // a player who has waited so many milliseconds for an opponent gets a bot
        std::string publicAddress; // where other machines reach the backend; if empty, players can't invite others
        Privacy::Rules privacy;
    };

    explicit Backend(Options options);
    ~Backend();

    // Adds an endpoint, under the address that the request class names:
    //     backend.Answer<RequestCoins>([](const RequestCoins& request, BackendCall& call) {
    //         return ResponseCoins{…};
    //     });
    // Unless the request class says that it needs no login, the function is only called for players who are logged in.
    // If the function throws a `BackendError`, the client gets the error as the answer.
    template <std::derived_from<OstrelConnector::AnyRequest> T, class Function>
    void Answer(Function answer)
    {
        m_endpoints[std::string(T::Api.uri)] = {T::Api.requiresLogin,
                                                [answer = std::move(answer)](const JsonValue& body, BackendCall& call) {
                                                    T request;
                                                    request.ReadRecord(body);
                                                    return WriteJson(answer(request, call));
                                                }};
    }

    // Answers any HTTP request. The request's URL holds only the path; `address` is that of the client's machine.
    HttpReply Serve(const HttpRequest& request, const std::string& address = {});
    // Answers an encrypted request for the endpoint `uri`. `hexIv` is the initialisation vector of the cipher, from the
    // header "payload-session".
    HttpReply Handle(std::string_view uri, std::string_view hexIv, std::string_view body,
                     std::string_view address = {});
    // Returns a page or file that needs no login: a picture, an article of the help desk, the terms. `knownTag` is the
    // ETag of the copy that the client already has, or empty.
    HttpReply Get(std::string_view path, std::string_view knownTag);

    // Returns the mutex that is locked while an endpoint runs. Code elsewhere locks it to use any member below.
    std::mutex& Lock() { return m_lock; }
    Players& GetPlayers() { return m_players; }
    Pictures& GetPictures() { return m_pictures; }
    Friendships& GetFriendships() { return m_friendships; }
    Chats& GetChats() { return m_chats; }
    Referrals& GetReferrals() { return m_referrals; }
    const std::string& GetPublicAddress() const { return m_options.publicAddress; }
    Privacy& GetPrivacy() { return m_privacy; }
    int64_t Now() const; // milliseconds since 1970
    // Returns the configuration for the current year.
    std::shared_ptr<const Configuration> GetConfiguration();
    // The match and room servers. They share the backend's lock.
    RealtimeServers& GetRealtimeServers() { return *m_realtimeServers; }

private:
    struct Endpoint {
        bool requiresLogin = true;
        std::function<std::string(const JsonValue& body, BackendCall& call)> answer;
    };

    // Stores a picture that was posted for this upload. Returns the HTTP status: 403 if the upload isn't open, or no
    // longer.
    int PostPicture(const std::string& uploadId, const std::string& picture);
    // Answers the link by which a player has invited others.
    HttpReply FollowInvitation(const std::string& code, const std::string& address);
    // Checks the signature and login of a decrypted request. Returns the endpoint's answer, as JSON.
    std::string Run(std::string_view uri, std::string_view body, std::string_view address);
    // Throws unless the game has signed the request.
    void CheckSignature(std::string_view uri, const JsonValue& body) const;

    const Options m_options;
    const std::string m_key; // encrypts requests and replies; the game has the same
    std::mutex m_lock;
    Players m_players;
    Pictures m_pictures;
    Friendships m_friendships;
    Chats m_chats;
    Referrals m_referrals;
    Privacy m_privacy;
    int32_t m_year = 0; // of `m_configuration`
    std::shared_ptr<const Configuration> m_configuration;
    const std::unique_ptr<RealtimeServers> m_realtimeServers;
    std::map<std::string, Endpoint, std::less<>> m_endpoints;
};
