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
    int64_t botAfter = 10'000;                          // milliseconds of waiting for somebody to play against
    int64_t absenceTimeout = 60'000;                       // without a connection
    int64_t friendAbsenceTimeout = 10'000;              // the same for players who wait for a friend
    std::function<uint32_t()> random = SystemRandom; // decides who begins
};

// One player who has asked another for a match.
struct IssuedChallenge {
    int64_t challengerUserId = 0;
    int64_t challengedUserId = 0;
    std::string gameType;
    std::string language;
};

// Pairs the players that are connected to it, and tells them their room. The backend announces players before they
// connect: its calls only take note, and may come from any thread that holds the servers' lock. `Update` then answers.
class MatchServer {
public:
    MatchServer(Tickets& tickets, RoomServer& rooms, MatchRules rules = {});
    ~MatchServer();

    // Each gives what the client needs to connect. Empty when there is no such challenge (any more).
    OstrelRTP::ConnectionParameters FindMatch(MatchPlayer player, const std::string& gameType);
    OstrelRTP::ConnectionParameters Challenge(MatchPlayer challenger, IssuedChallenge challenge);
    // For a challenger whose friend can't be reached: the challenge is declined at once.
    OstrelRTP::ConnectionParameters Refuse(int64_t challengerUserId);
    std::optional<OstrelRTP::ConnectionParameters> Accept(MatchPlayer player, int64_t challengerUserId);
    std::optional<OstrelRTP::ConnectionParameters> Decline(int64_t userId, int64_t challengerUserId);
    // Also leaves the room, if the friend has accepted meanwhile and would wait in vain.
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
    std::vector<std::shared_ptr<Seeker>> m_seekers; // in the order of their coming
    int64_t m_challenges = 0;                       // so far; each has a pairing key of its own
};
