#include "peers/backend/MatchRewards.h"

#include "connector/Times.h"
#include "peers/backend/Backend.h"
#include "peers/backend/Configuration.h"
#include "peers/backend/FreeProducts.h"
#include "services/player/TWPublicUserState.h"
#include "services/player/TWUserState.h"

#include <algorithm>

namespace {

constexpr int64_t MostCoinsOfDay = 200; // that a player can win in matches
constexpr const char* Reason = "match"; // of the bookings

int32_t Experience(const GameConfig& config, PlayerEndGameStatusProto status)
{
    switch (status) {
    case PlayerEndGameStatusProto::Won:
    case PlayerEndGameStatusProto::Draw:
        return config.edeltaXPIfWonGame;
    case PlayerEndGameStatusProto::Lost:
        return config.edeltaXPIfLostGame;
    default:
        return 0; // no experience for giving up
    }
}

// Gives the coins for a win, until the daily limit is reached. Days begin at midnight, UTC.
void GiveCoins(Backend& backend, int64_t player, EndStateForPlayerProtoT& endState)
{
    Books& books = backend.GetPlayers().GetBooks();
    const int64_t now = backend.Now(), midnight = now - now % Times::MillisecondsPerDay;
    const int64_t left = MostCoinsOfDay - books.SumBetween(player, Coins, Reason, midnight, now);
    const int64_t coins =
        std::clamp<int64_t>(backend.GetConfiguration()->game.coinsGainedIfWon, 0, std::max<int64_t>(left, 0));
    books.Book(player, Coins, coins, Reason, now);
    endState.GainedCoins = static_cast<int32_t>(coins);
    if (coins == 0) endState.ResetTimeInUtc = midnight + Times::MillisecondsPerDay; // when wins bring coins again
}

// Counts a win for the tournament's prizes, unless the last counted win was only seconds ago. Against a bot, the
// player's device reports the score: a manipulated game can always win, but not faster than an honest player.
void CountTournamentWin(Backend& backend, int64_t player)
{
    constexpr int64_t ShortestMatch = 20 * Times::MillisecondsPerSecond;
    Books& books = backend.GetPlayers().GetBooks();
    const int64_t now = backend.Now();
    if (now - books.GetLatestClaim(player, TournamentWinRule, now) >= ShortestMatch)
        books.Claim(player, TournamentWinRule, std::to_string(now), now);
}

// If the player was invited to the game, the inviter gets a claim for it. This is only called after a match: otherwise
// players could invite themselves, with new accounts that never play.
void CountInvitedFriend(Backend& backend, int64_t player)
{
    if (const int64_t inviter = backend.GetReferrals().RedeemInvitation(player))
        backend.GetPlayers().GetBooks().Claim(inviter, InvitedFriendsRule, std::to_string(player), backend.Now());
}

} // namespace

void RewardIntroMatches(Backend& backend, int64_t userId, const std::string& privateDocument)
{
    constexpr int32_t IntroMatches = 2;
    constexpr const char* RewardedDocument = "rewarded_intro_matches";

    const auto progress = ReadJson<TWUserState>(privateDocument);
    if (!progress || !progress->TutorialPlayed) return;
    Players& players = backend.GetPlayers();
    const auto rewarded = ReadJson<int32_t>(players.ReadDocument(userId, RewardedDocument).value_or("0")).value_or(0);
    // `IntroGamesCount` is the number of these matches that the player still has to play.
    const int32_t played = IntroMatches - std::clamp(progress->IntroGamesCount, 0, IntroMatches);
    if (played <= rewarded) return;
    auto state =
        TWPublicUserState::GetPublicUserStateFromString(players.ReadDocument(userId, Players::PublicReadDocument));
    state.userExperience += (played - rewarded) * backend.GetConfiguration()->game.edeltaXPIfWonGame;
    players.GetDatabase().RunInTransaction([&] {
        players.WriteDocument(userId, RewardedDocument, std::to_string(played));
        players.WriteDocument(userId, Players::PublicReadDocument,
                              TWPublicUserState::GetStringFromTWPublicUserState(state));
    });
}

RewardFunction MakeRewardFunction(Backend& backend)
{
    const auto give = [&backend](const MatchPlayer& player, EndStateForPlayerProtoT& endState) {
        Players& players = backend.GetPlayers();
        auto document = TWPublicUserState::GetPublicUserStateFromString(
            players.ReadDocument(player.userId, Players::PublicReadDocument));
        endState.PrevPublicClientReadState = TWPublicUserState::GetStringFromTWPublicUserState(document);
        const int32_t experience = Experience(backend.GetConfiguration()->game, endState.Status);
        document.userExperience += experience;
        endState.NewPublicClientReadState = TWPublicUserState::GetStringFromTWPublicUserState(document);
        players.WriteDocument(player.userId, Players::PublicReadDocument, endState.NewPublicClientReadState);

        if (experience > 0) CountInvitedFriend(backend, player.userId);
        const auto parameter = player.matchingParameters.find("doNotGiveWinRewardCoins");
        const bool givesCoins = parameter == player.matchingParameters.end() || parameter->second != "true";
        const bool hasWon = endState.Status == PlayerEndGameStatusProto::Won;
        if (givesCoins && hasWon) GiveCoins(backend, player.userId, endState);
        // A match without coins is part of a tournament, or between friends. The backend can't tell which, and counts
        // both for tournaments, where a draw is worth as much as a win.
        if (!givesCoins && (hasWon || endState.Status == PlayerEndGameStatusProto::Draw))
            CountTournamentWin(backend, player.userId);
    };
    return [&backend, give](const MatchPlayer& player, EndStateForPlayerProtoT& endState) {
        backend.GetPlayers().GetDatabase().RunInTransaction([&] { give(player, endState); });
    };
}
