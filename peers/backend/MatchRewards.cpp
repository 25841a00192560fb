#include "peers/backend/MatchRewards.h"

#include "peers/backend/Players.h"
#include "platform/files/Resources.h"
#include "services/player/TWPublicUserState.h"
#include "services/settings/GameConfig.h"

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

} // namespace

MatchReward GiveMatchRewards(Players& players)
{
    const auto resource = Resources::Load("backend/GameConfig1.json");
    const GameConfig config = resource ? ReadJson<GameConfig>(resource->Text()).value_or(GameConfig()) : GameConfig();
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
