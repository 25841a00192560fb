#pragma once

#include "peers/realtime/Room.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class RoomServer;
class Tickets;

struct MatchRules {
    // In milliseconds:
    int64_t botAfter = 10'000;                // a player who has waited so long for an opponent gets a bot
    int64_t absenceTimeout = 60'000;          // a player who has been without a connection for so long is removed
    int64_t challengeAbsenceTimeout = 10'000; // the same in a challenge; shorter, since the other player waits as well
    std::function<uint32_t()> random = SystemRandom; // decides who begins
};

// One player who has asked another for a match.
struct IssuedChallenge {
    int64_t challengerUserId = 0;
    int64_t challengedUserId = 0;
    std::string gameType;
    std::string language;
};

// Finds an opponent for each player, opens a room for the two, and tells them how to join it. First the backend
// announces a player, by one of the functions below, and then the client connects. Only `Update` pairs players and
// sends them messages. Any thread that holds the servers' lock may call the other functions.
class MatchServer {
public:
    MatchServer(Tickets& tickets, RoomServer& rooms, MatchRules rules = {});
    ~MatchServer();

    // These functions return what the client needs to connect to this server and get its answer there. `Accept` and
    // `Decline` return nothing if the challenge doesn't exist, or no longer.
    OstrelRTP::ConnectionParameters FindMatch(MatchPlayer player, const std::string& gameType);
    OstrelRTP::ConnectionParameters Challenge(MatchPlayer challenger, IssuedChallenge challenge);
    // For a challenger whose friend can't play now: the answer is that the challenge was declined.
    OstrelRTP::ConnectionParameters Refuse(int64_t challengerUserId);
    std::optional<OstrelRTP::ConnectionParameters> Accept(MatchPlayer player, int64_t challengerUserId);
    std::optional<OstrelRTP::ConnectionParameters> Decline(int64_t userId, int64_t challengerUserId);
    // Withdraws a challenge. If the friend has already accepted it, the user also leaves their match: the friend would
    // otherwise wait there.
    void Withdraw(int64_t userId, int64_t friendUserId);
    std::vector<IssuedChallenge> ListChallenges(int64_t challengedUserId) const;

    void Update(int64_t now);

private:
    class Seeker;

    OstrelRTP::ConnectionParameters Add(std::shared_ptr<Seeker> seeker);
    std::shared_ptr<Seeker> FindChallenge(int64_t challengerUserId, int64_t challengedUserId) const;
    void Pair(int64_t now);
    void OpenRoomFor(Seeker& seeker, Seeker* opponent, int64_t now);
    void ForgetAbsent(int64_t now);

    Tickets& m_tickets;
    RoomServer& m_rooms;
    const MatchRules m_rules;
    std::vector<std::shared_ptr<Seeker>> m_seekers; // the longest waiting first
    int64_t m_challenges = 0;                       // number of challenges so far, from which each gets its pairing key
};
