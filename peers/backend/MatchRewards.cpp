#include "peers/backend/MatchRewards.h"

#include "peers/backend/Players.h"
#include "platform/files/Resources.h"
#include "services/player/TWPublicUserState.h"
#include "services/player/TWUserState.h"
#include "services/settings/GameConfig.h"

#include <algorithm>

namespace {

constexpr const char* PublicReadDocument = "public_client_read_type";

int32_t Experience(const GameConfig& config, PlayerEndGameStatusProto status)
{
    switch (status) {
    case PlayerEndGameStatusProto::Won:
    case PlayerEndGameStatusProto::Draw:
        return config.edeltaXPIfWonGame;
    case PlayerEndGameStatusProto::Lost:
        return config.edeltaXPIfLostGame;
    default:
        return 0; // whoever gives up learns nothing
    }
}

GameConfig ReadConfig()
{
    const auto resource = Resources::Load("backend/GameConfig1.json");
    return resource ? ReadJson<GameConfig>(resource->Text()).value_or(GameConfig()) : GameConfig();
}

} // namespace

void RewardIntroMatches(Players& players, int64_t userId, const std::string& privateDocument)
{
    constexpr int32_t IntroMatches = 2;
    constexpr const char* RewardedDocument = "rewarded_intro_matches";

    const auto progress = ReadJson<TWUserState>(privateDocument);
    if (!progress || !progress->TutorialPlayed) return;
    const auto rewarded = ReadJson<int32_t>(players.ReadDocument(userId, RewardedDocument).value_or("0")).value_or(0);
    const int32_t played = IntroMatches - std::clamp(progress->IntroGamesCount, 0, IntroMatches);
    if (played <= rewarded) return;
    auto state = TWPublicUserState::GetPublicUserStateFromString(players.ReadDocument(userId, PublicReadDocument));
    state.userExperience += (played - rewarded) * ReadConfig().edeltaXPIfWonGame;
    players.GetDatabase().Together([&] {
        players.WriteDocument(userId, RewardedDocument, std::to_string(played));
        players.WriteDocument(userId, PublicReadDocument, TWPublicUserState::GetStringFromTWPublicUserState(state));
    });
}

MatchReward GiveMatchRewards(Players& players)
{
    const GameConfig config = ReadConfig();
    return [&players, config](const MatchPlayer& player, EndStateForPlayerProtoT& endState) {
        auto document =
            TWPublicUserState::GetPublicUserStateFromString(players.ReadDocument(player.userId, PublicReadDocument));
        endState.PrevPublicClientReadState = TWPublicUserState::GetStringFromTWPublicUserState(document);
        document.userExperience += Experience(config, endState.Status);
        endState.NewPublicClientReadState = TWPublicUserState::GetStringFromTWPublicUserState(document);
        players.WriteDocument(player.userId, PublicReadDocument, endState.NewPublicClientReadState);

        const auto noCoins = player.matchingParameters.find("doNotGiveWinRewardCoins");
        const bool givesCoins = noCoins == player.matchingParameters.end() || noCoins->second != "true";
        if (endState.Status == PlayerEndGameStatusProto::Won && givesCoins)
            endState.GainedCoins = config.coinsGainedIfWon;
    };
}
