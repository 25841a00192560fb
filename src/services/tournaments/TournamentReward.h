#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <string>
#include <vector>

// The kinds of rewards that screens tell apart.
enum class RewardType : int32_t {
    Unknown = 0,
    Coin = 1,
    Gem = 2,
    PremiumCard = 3,
    CommonCard = 4,
    TileBack = 5,
    Bundle = 6,
    RandomCard = 7,
    UnlimitedEnergyBig = 8,
    UnlimitedEnergySmall = 9,
};
ENUMERATORS(RewardType, Unknown, Coin, Gem, PremiumCard, CommonCard, TileBack, Bundle, RandomCard, UnlimitedEnergyBig,
            UnlimitedEnergySmall)

// A reward of a tournament, as screens show it.
struct TournamentReward {
    RewardType m_rewardType = RewardType::Unknown;
    int32_t m_totalAmount = 0; // coins, gems, or pieces of the product
    std::string m_product;
    std::string m_parentProduct; // what has to be bought: `m_product` itself, or the bundle that contains it
    bool m_claimed = false;
};
using TournamentRewards = std::vector<TournamentReward>;

// What one more win adds to the prize.
struct TournamentDeltaReward {
    RewardType m_rewardType = RewardType::Unknown;
    int32_t m_deltaReward = 0;
};

// The size at which screens show one kind of reward.
struct ScaleHelper {
    RewardType m_rewardType = RewardType::Unknown;
    float m_scale = 1;
    FIELDS(ScaleHelper, m_rewardType, m_scale)
};
