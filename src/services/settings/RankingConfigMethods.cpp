#include "services/settings/RankingConfigMethods.h"

#include "platform/json/Record.h"
#include "realtime/schema/end_state_generated.h"
#include "services/settings/CommonMethods.h"

#include <cmath>

namespace {

struct RankingConfig {
    bool rankingHidden = false;
    FIELDS(RankingConfig, rankingHidden)
};

constexpr double MostAtStake = 32;

} // namespace

bool RankingConfigMethods::RankingHidden()
{
    return CommonMethods::GetClientProperty("RankingConfig1", RankingConfig()).rankingHidden;
}

int32_t RankingConfigMethods::GetNewThropieRating(int32_t playerTrophies, int32_t opponentTrophies,
                                                  PlayerEndGameStatusProto status)
{
    const bool won = status == PlayerEndGameStatusProto::Won, draw = status == PlayerEndGameStatusProto::Draw;
    const double player = std::pow(10, playerTrophies / 400.0), opponent = std::pow(10, opponentTrophies / 400.0);
    const double result = won ? 1 : draw ? 0.5 : 0;
    const auto change = static_cast<int32_t>(std::nearbyint((result - player / (player + opponent)) * MostAtStake));
    return playerTrophies + (change == 0 && (won || draw) ? 1 : change);
}
