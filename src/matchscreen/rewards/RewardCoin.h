#pragma once

#include "matchscreen/rewards/Reward.h"
#include "platform/objects/Math.h"

#include <cstdint>

class ParticleSystem;
class TextMesh;

// Shows the coins won in a match. If today's limit is reached, shows the time until the player can win coins again.
class RewardCoin : public Reward {
public:
    bool SetUpReward(const EndStateForPlayer& state, const TarnwickUser& opponent) override;
    void OnActivation() override;

private:
    // Shows how long the limit still applies, and returns that time in milliseconds.
    int64_t ShowTimeLeft();
    Sequence CountDown();

    Ref<TextMesh> m_coinRewardText;
    Ref<ParticleSystem> m_coinParticles;
    Vector3 m_textScale{1, 1, 1};
    Ref<SceneObject> m_active;     // shown with the coins
    Ref<SceneObject> m_capReached; // shown instead if the limit is reached
    Ref<TextMesh> m_timer;

    bool m_isCapReached = false;
    int64_t m_resetTimeInUtc = 0; // when the limit ends, in milliseconds
    PUBLISH(RewardCoin, Reward, m_coinRewardText, m_coinParticles, m_textScale, m_active, m_capReached, m_timer)
};
