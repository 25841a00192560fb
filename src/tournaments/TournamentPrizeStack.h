#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"
#include "services/tournaments/TournamentReward.h"

#include <string_view>
#include <vector>

class Sprite;
class TextMesh;

// Shows a prize: its picture and its amount.
class TournamentPrizeStack : public Component {
public:
    void SetupPrizeStack(RewardType type, int32_t amount, Color color, std::string_view prefix);
    void UpdateAmount(int32_t newAmount);
    // Counts the shown amount up to `newAmount`, in ten steps at most. `GetAmount` keeps its value. Works only for
    // amounts without a prefix.
    Sequence IncrementScore(int32_t newAmount, float duration, float delay);
    // Does the same within half a second, and returns at once.
    void IncrementText(int32_t newAmount, float delay) { StartSequence(IncrementScore(newAmount, 0.5f, delay)); }
    RewardType GetRewardType() const { return m_rewardType; }
    int32_t GetAmount() const { return m_amount; }

private:
    Ref<Sprite> m_image;
    Ref<Sprite> m_packIcon; // shown for cards, instead of `m_image`; optional
    Ref<TextMesh> m_amountText;
    std::vector<ScaleHelper> m_specialScales; // of the pictures that need another size than the template's
    RewardType m_rewardType = RewardType::Unknown;
    int32_t m_amount = 0;
    PUBLISH(TournamentPrizeStack, Component, m_image, m_packIcon, m_amountText, m_specialScales)
};
