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

// A player who looks for a match, or has found one.
class MatchServer::Seeker : public ServedClient {
public:
    MatchPlayer player;
    std::string pairingKey; // players with the same key play against each other; empty if the player looks for nobody
    std::optional<IssuedChallenge> openChallenge; // the player's own challenge, until it is declined or withdrawn
    int64_t friendUserId = 0;             // whom the player has challenged, or whose challenge they have accepted
    bool isAccepted = false;              // whether the friend has accepted `openChallenge`
    std::optional<int64_t> takesBotAfter; // milliseconds of waiting; empty if the player wants no bot

    std::optional<Message> answer; // `MatchFound` or `ChallengeDeclined`
    bool isAnswerSent = false;     // whether `answer` was sent on the present connection
    std::weak_ptr<Room> room;      // of the match that was found
    bool isCancelled = false;      // by the player, or by their next search; removed at the next update
    int64_t waitingSince = 0;      // 0 without a connection
    int64_t lastSeen = 0;          // the last update with a connection; if there was none, the first update

    void OnMessage(const Message& message) override {} // clients only listen to this server
    // Tells the player that the friend declined the challenge.
    void SetDeclined()
    {
        openChallenge.reset();
        answer = Message{MessageType::ChallengeDeclined, {}};
    }

    bool NeedsOpponent() const { return !answer && !isCancelled && !pairingKey.empty(); }
    bool IsWaiting() const { return IsConnected() && NeedsOpponent(); }
    bool IsMatchOver() const
    {
        const auto opened = room.lock();
        return answer && answer->type == MessageType::MatchFound && (!opened || opened->IsOver());
    }

protected:
    void OnConnected() override
    {
        isAnswerSent = false;
        if (IsMatchOver()) answer.reset(); // a client that connects again after its match wants another match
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
    // A player who wants a bot gets a key that nobody else has.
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
    seeker->SetDeclined();
    return Add(std::move(seeker));
}

std::optional<ConnectionParameters> MatchServer::Accept(MatchPlayer player, int64_t challengerUserId)
{
    const auto challenger = FindChallenge(challengerUserId, player.userId);
    if (!challenger) return {};
    if (std::exchange(challenger->isAccepted, true))
        // Accepted before: the answer was lost, and the client repeats the request. It gets a new ticket.
        for (const auto& seeker : m_seekers)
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
    challenger->SetDeclined();
    auto seeker = std::make_shared<Seeker>(); // looks for nobody, but ends the player's earlier searches
    seeker->player.userId = userId;
    return Add(std::move(seeker));
}

void MatchServer::Withdraw(int64_t userId, int64_t friendUserId)
{
    for (const auto& seeker : m_seekers) {
        if (seeker->player.userId != userId || seeker->friendUserId != friendUserId) continue;
        seeker->openChallenge.reset();
        seeker->isCancelled = true;
        if (const auto room = seeker->room.lock()) room->MarkAbandonedBy(userId); // the friend had already accepted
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

// Adds the seeker, and ends what the same player has looked for before: each player looks for only one match at a time.
ConnectionParameters MatchServer::Add(std::shared_ptr<Seeker> seeker)
{
    for (const auto& previous : m_seekers)
        if (previous->player.userId == seeker->player.userId) {
            previous->isCancelled = true;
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
        if (seeker->IsConnected() && seeker->answer && !seeker->isAnswerSent) {
            seeker->Send(*seeker->answer);
            seeker->isAnswerSent = true;
        }
    ForgetAbsent(now);
}

void MatchServer::Pair(int64_t now)
{
    std::map<std::string, Seeker*> waiting; // by pairing key: the player who has no opponent yet, or null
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
            OpenRoomFor(*seeker, /*opponent=*/nullptr, now);
}

// Opens a room for the two, and prepares their answers. Without an opponent, the seeker plays against a bot.
void MatchServer::OpenRoomFor(Seeker& seeker, Seeker* opponent, int64_t now)
{
    const int seekerIndex = static_cast<int>(m_rules.random() % 2); // the player with the index 0 begins
    std::array<MatchPlayer, 2> players;                             // bots, unless they are set
    players[seekerIndex] = seeker.player;
    if (opponent) players[1 - seekerIndex] = opponent->player;
    const std::shared_ptr<Room> room = m_rooms.Open(players, now);

    const auto announce = [&](Seeker& client, int ownIndex) {
        const std::string opponentId = std::to_string(players[1 - ownIndex].userId);
        client.room = room;
        client.answer = Message::FromModel(
            MessageType::MatchFound,
            OstrelRTP::RoomServerInfoModel{room->GetId(), opponentId, room->IssueTicket(ownIndex, m_tickets)});
    };
    announce(seeker, seekerIndex);
    if (opponent) announce(*opponent, 1 - seekerIndex);

    // Declines other challenges to these players. The challengers would otherwise wait until the match is over.
    for (const MatchPlayer& player : players)
        for (const auto& challenger : m_seekers)
            if (!challenger->answer && challenger->openChallenge &&
                challenger->openChallenge->challengedUserId == player.userId)
                challenger->SetDeclined();
}

// Removes players who have been without a connection for too long, or have cancelled. A friend who waits for such a
// player is told that the challenge was declined.
void MatchServer::ForgetAbsent(int64_t now)
{
    std::vector<std::string> abandonedKeys;
    std::erase_if(m_seekers, [&](const auto& seeker) {
        if (seeker->IsConnected() || seeker->lastSeen == 0) seeker->lastSeen = now;
        const bool isInChallenge = !seeker->takesBotAfter; // all others get a bot sooner or later
        const int64_t timeout = isInChallenge ? m_rules.challengeAbsenceTimeout : m_rules.absenceTimeout;
        // While there is a room, the room decides whether the player has left.
        const bool isAbsent = now - seeker->lastSeen > timeout && seeker->room.expired();
        if (!isAbsent && !seeker->isCancelled) return false;
        if (!seeker->answer && isInChallenge) abandonedKeys.push_back(seeker->pairingKey);
        return true;
    });
    for (const auto& seeker : m_seekers)
        if (seeker->NeedsOpponent() && std::ranges::find(abandonedKeys, seeker->pairingKey) != abandonedKeys.end())
            seeker->SetDeclined();
}
