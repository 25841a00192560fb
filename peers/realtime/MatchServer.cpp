#include "peers/realtime/MatchServer.h"

#include "peers/realtime/RoomServer.h"
#include "peers/realtime/Tickets.h"
#include "realtime/room/RoomServerInfoModel.h"

#include <algorithm>
#include <map>
#include <utility>

using OstrelRTP::ConnectionParameters;
using OstrelRTP::Message;
using OstrelRTP::MessageType;

// A player who waits for an opponent, or has been told one.
class MatchServer::Seeker : public ServedClient {
public:
    MatchPlayer player;
    std::string pairingKey;                       // players with the same one are paired; empty for none
    std::optional<IssuedChallenge> openChallenge; // until it is answered or withdrawn
    int64_t friendUserId = 0;                     // whom they have challenged, or have accepted
    bool isAccepted = false;
    std::optional<int64_t> takesBotAfter; // milliseconds of waiting

    std::optional<Message> answer;
    std::weak_ptr<Room> room;
    bool isAnswered = false; // on this connection
    bool isReplaced = false;
    int64_t waitingSince = 0;
    int64_t lastSeen = 0;

    void OnMessage(const Message& message) override {} // clients have nothing to say here
    void Decline()
    {
        openChallenge.reset();
        answer = Message{MessageType::ChallengeDeclined, {}};
    }

    bool NeedsOpponent() const { return !answer && !isReplaced && !pairingKey.empty(); }
    bool IsWaiting() const { return IsConnected() && NeedsOpponent(); }
    // A client that comes back although its room is over wants another match.
    bool IsMatchOver() const
    {
        const auto opened = room.lock();
        return answer && answer->type == MessageType::MatchFound && (!opened || opened->IsOver());
    }

protected:
    void OnConnected() override
    {
        isAnswered = false;
        if (IsMatchOver()) answer.reset();
    }
    void OnDisconnected() override { waitingSince = 0; }
};

MatchServer::MatchServer(Tickets& tickets, RoomServer& rooms, MatchRules rules)
    : m_tickets(tickets), m_rooms(rooms), m_rules(rules)
{
}

MatchServer::~MatchServer() = default;

ConnectionParameters MatchServer::FindMatch(MatchPlayer player, const std::string& gameType)
{
    auto seeker = std::make_shared<Seeker>();
    const bool wantsBot = player.matchingParameters["botMatch"] == "true";
    seeker->pairingKey = wantsBot ? "bot/" + std::to_string(player.userId)
                                  : "match/" + gameType + "/" + player.matchingParameters["language"];
    seeker->takesBotAfter = wantsBot ? 0 : m_rules.botAfter;
    seeker->player = std::move(player);
    return Add(std::move(seeker));
}

ConnectionParameters MatchServer::Challenge(MatchPlayer challenger, IssuedChallenge challenge)
{
    auto seeker = std::make_shared<Seeker>();
    seeker->player = std::move(challenger);
    seeker->friendUserId = challenge.challengedUserId;
    seeker->pairingKey = "challenge/" + std::to_string(++m_challenges);
    seeker->openChallenge = std::move(challenge);
    return Add(std::move(seeker));
}

ConnectionParameters MatchServer::Refuse(int64_t challengerUserId)
{
    auto seeker = std::make_shared<Seeker>();
    seeker->player.userId = challengerUserId;
    seeker->Decline();
    return Add(std::move(seeker));
}

std::optional<ConnectionParameters> MatchServer::Accept(MatchPlayer player, int64_t challengerUserId)
{
    const auto challenger = FindChallenge(challengerUserId, player.userId);
    if (!challenger) return {};
    if (std::exchange(challenger->isAccepted, true))
        for (const auto& seeker : m_seekers) // the answer got lost, and the player asks again
            if (seeker->player.userId == player.userId && seeker->pairingKey == challenger->pairingKey)
                return m_tickets.Issue(seeker);
    auto seeker = std::make_shared<Seeker>();
    seeker->player = std::move(player);
    seeker->friendUserId = challengerUserId;
    seeker->pairingKey = challenger->pairingKey;
    return Add(std::move(seeker));
}

std::optional<ConnectionParameters> MatchServer::Decline(int64_t userId, int64_t challengerUserId)
{
    const auto challenger = FindChallenge(challengerUserId, userId);
    if (!challenger) return {};
    challenger->Decline();
    auto seeker = std::make_shared<Seeker>();
    seeker->player.userId = userId;
    return Add(std::move(seeker));
}

void MatchServer::Withdraw(int64_t userId, int64_t friendUserId)
{
    for (const auto& seeker : m_seekers) {
        if (seeker->player.userId != userId || seeker->friendUserId != friendUserId) continue;
        seeker->openChallenge.reset();
        seeker->isReplaced = true;
        if (const auto room = seeker->room.lock()) room->MarkAbandonedBy(userId); // the friend was quicker
    }
}

std::vector<IssuedChallenge> MatchServer::ListChallenges(int64_t challengedUserId) const
{
    std::vector<IssuedChallenge> challenges;
    for (const auto& seeker : m_seekers)
        if (seeker->openChallenge && !seeker->isAccepted && seeker->openChallenge->challengedUserId == challengedUserId)
            challenges.push_back(*seeker->openChallenge);
    return challenges;
}

// A player looks for one match at a time: the latest.
ConnectionParameters MatchServer::Add(std::shared_ptr<Seeker> seeker)
{
    for (const auto& previous : m_seekers)
        if (previous->player.userId == seeker->player.userId) {
            previous->isReplaced = true;
            previous->openChallenge.reset();
            if (const auto room = previous->room.lock()) room->MarkAbandonedBy(seeker->player.userId);
        }
    m_seekers.push_back(seeker);
    return m_tickets.Issue(seeker);
}

std::shared_ptr<MatchServer::Seeker> MatchServer::FindChallenge(int64_t challengerUserId,
                                                                int64_t challengedUserId) const
{
    for (const auto& seeker : m_seekers)
        if (seeker->openChallenge && !seeker->answer && seeker->openChallenge->challengerUserId == challengerUserId &&
            seeker->openChallenge->challengedUserId == challengedUserId)
            return seeker;
    return nullptr;
}

void MatchServer::Update(int64_t now)
{
    Pair(now);
    for (const auto& seeker : m_seekers)
        if (seeker->IsConnected() && seeker->answer && !seeker->isAnswered) {
            seeker->Send(*seeker->answer);
            seeker->isAnswered = true;
        }
    ForgetAbsent(now);
}

void MatchServer::Pair(int64_t now)
{
    std::map<std::string, Seeker*> waiting;
    for (const auto& seeker : m_seekers) {
        if (!seeker->IsWaiting()) continue;
        if (seeker->waitingSince == 0) seeker->waitingSince = now;
        Seeker*& opponent = waiting[seeker->pairingKey];
        if (opponent)
            OpenRoomFor(*std::exchange(opponent, nullptr), seeker.get(), now);
        else
            opponent = seeker.get();
    }
    for (const auto& [key, seeker] : waiting)
        if (seeker && seeker->takesBotAfter && now - seeker->waitingSince >= *seeker->takesBotAfter)
            OpenRoomFor(*seeker, nullptr, now);
}

void MatchServer::OpenRoomFor(Seeker& seeker, Seeker* opponent, int64_t now)
{
    const int seat = static_cast<int>(m_rules.random() % 2);
    std::array<MatchPlayer, 2> players;
    players[seat] = seeker.player;
    if (opponent) players[1 - seat] = opponent->player;
    const std::shared_ptr<Room> room = m_rooms.Open(players, now);

    const auto tell = [&](Seeker& client, int ownSeat) {
        const std::string opponentId = std::to_string(players[1 - ownSeat].userId);
        client.room = room;
        client.answer = Message::FromModel(
            MessageType::MatchFound,
            OstrelRTP::RoomServerInfoModel{room->GetId(), opponentId, room->IssueTicket(ownSeat, m_tickets)});
    };
    tell(seeker, seat);
    if (opponent) tell(*opponent, 1 - seat);

    // Declines open challenges to these players: the challengers would wait for the whole match.
    for (const MatchPlayer& player : players)
        for (const auto& challenger : m_seekers)
            if (!challenger->answer && challenger->openChallenge &&
                challenger->openChallenge->challengedUserId == player.userId)
                challenger->Decline();
}

// Players who were to meet one who is gone for good needn't wait any longer.
void MatchServer::ForgetAbsent(int64_t now)
{
    std::vector<std::string> abandoned;
    std::erase_if(m_seekers, [&](const auto& seeker) {
        if (seeker->IsConnected() || seeker->lastSeen == 0) seeker->lastSeen = now;
        const int64_t patience = seeker->takesBotAfter ? m_rules.absenceTimeout : m_rules.friendAbsenceTimeout;
        const bool isAbsent = now - seeker->lastSeen > patience && seeker->room.expired();
        if (!isAbsent && !seeker->isReplaced) return false;
        if (!seeker->answer && !seeker->takesBotAfter) abandoned.push_back(seeker->pairingKey);
        return true;
    });
    for (const auto& seeker : m_seekers)
        if (seeker->NeedsOpponent() && std::ranges::find(abandoned, seeker->pairingKey) != abandoned.end())
            seeker->Decline();
}
