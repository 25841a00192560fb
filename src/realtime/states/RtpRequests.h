/*
 * Describes the calls to the backend as plain data. A request holds its path in `Api`, its
 * parameters as members, and its answer's type as the template argument, from which the sending
 * code derives the type of the receiver. The macros list the members by name, so a new member has
 * to be added there as well. The connection parameters in an answer are what the states then
 * connect to.
 */
#pragma once

#include "connector/Request.h"
#include "realtime/connection/ConnectionParameters.h"

#include <cstdint>
#include <string>
#include <vector>

// The requests by which the game learns to which real-time server it has to connect, and those about challenges.
namespace OstrelRTP {

struct ResponseMatchServer : OstrelConnector::Response {
    ConnectionParameters connectionParameters;
    VIRTUAL_FIELDS(ResponseMatchServer, Response, connectionParameters)
};

// Built afresh from the context at each entry to `S1GetMatchServerState`, so a second try sends
// the same data again.
struct RequestMatchServer : OstrelConnector::Request<ResponseMatchServer> {
    static constexpr OstrelConnector::APIAttribute Api = {.uri = "rtp/getMatchServer",
                                                          .description = "Gets matching server details."};
    std::string tag; // the same as `deploymentTag` below
    std::string gameType;
    // The life cycle is given these as a map; they are turned into an array of key and value pairs
    // for sending.
    std::vector<OstrelConnector::KeyValue> matchingParameters;
    REQUEST_FIELDS(RequestMatchServer, Request, tag, gameType, matchingParameters)
};

// The match server on which the two players of a challenge meet.
struct ResponseIssuedChallenge : OstrelConnector::Response {
    ConnectionParameters connectionParameters;
    VIRTUAL_FIELDS(ResponseIssuedChallenge, Response, connectionParameters)
};

// Sent by the challenger. The answer already names the match server, so the challenger can connect
// and wait there before the friend has decided.
struct RequestChallengeFriend : OstrelConnector::Request<ResponseIssuedChallenge> {
    static constexpr OstrelConnector::APIAttribute Api = {
        .uri = "rtp/challenge",
        .description = "Challenge a friend for a game - note the friend must be a friend and he/she must be online"};
    std::string deploymentTag;
    std::string gameType;
    int64_t friendUserId = 0;
    std::string language;
    std::vector<OstrelConnector::KeyValue> matchingParameters;
    REQUEST_FIELDS(RequestChallengeFriend, Request, deploymentTag, gameType, friendUserId, language, matchingParameters)
};

// Has the same type of answer as issuing a challenge, since both players need a server to meet on.
// No id of a challenge is sent: the challenger, the game type and the language are all that
// describe it.
struct RequestAcceptChallenge : OstrelConnector::Request<ResponseIssuedChallenge> {
    static constexpr OstrelConnector::APIAttribute Api = {.uri = "rtp/acceptChallenge",
                                                          .description = "Accept an issued challenge"};
    int64_t challengerUserId = 0;
    std::string gameType;
    std::string language;
    std::vector<OstrelConnector::KeyValue> matchingParameters;
    REQUEST_FIELDS(RequestAcceptChallenge, Request, challengerUserId, gameType, language, matchingParameters)
};

// The answer carries connection parameters here too, because the player who declines still
// connects to the match server to make the refusal known.
struct RequestDeclineChallenge : OstrelConnector::Request<ResponseIssuedChallenge> {
    static constexpr OstrelConnector::APIAttribute Api = {.uri = "rtp/declineChallenge",
                                                          .description = "Decline an issued challenge"};
    int64_t challengerUserId = 0;
    std::string gameType;
    std::string language;
    REQUEST_FIELDS(RequestDeclineChallenge, Request, challengerUserId, gameType, language)
};

// Seen from the challenger's side, so it names the friend who was challenged. As it names no
// particular challenge, its order relative to a new challenge to the same friend matters. The
// plain `Response` suffices, for there is no server to connect to afterwards.
struct RequestWithdrawChallenge : OstrelConnector::Request<OstrelConnector::Response> {
    static constexpr OstrelConnector::APIAttribute Api = {.uri = "rtp/withdrawChallenge",
                                                          .description = "Withdraw a challenge you issued"};
    int64_t friendUserId = 0;
    std::string gameType;
    std::string language;
    REQUEST_FIELDS(RequestWithdrawChallenge, Request, friendUserId, gameType, language)
};

// One entry in the list below, not an answer by itself. It names both players, and gives the match
// server as a separate address and port instead of `ConnectionParameters`.
struct Challenge {
    int64_t challengerUserId = 0;
    int64_t challengedUserId = 0;
    std::string gameType;
    std::string language;
    std::string matchServerAddress;
    int matchServerPort = 0;
    FIELDS(Challenge, challengerUserId, challengedUserId, gameType, language, matchServerAddress, matchServerPort)
};

struct ResponseChallengeList : OstrelConnector::Response {
    std::vector<Challenge> challenges; // the backend sends a single one without the array
    VIRTUAL_FIELDS(ResponseChallengeList, Response, challenges)
};

// Has no parameters: the answer concerns the challenges sent to the player who asks.
struct RequestListChallenges : OstrelConnector::Request<ResponseChallengeList> {
    static constexpr OstrelConnector::APIAttribute Api = {.uri = "rtp/listChallenges",
                                                          .description = "List challenges other users sent to me"};
    REQUEST_FIELDS(RequestListChallenges, Request)
};

} // namespace OstrelRTP
