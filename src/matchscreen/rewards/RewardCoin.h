#pragma once

#include "matchscreen/rewards/Reward.h"
#include "platform/objects/Math.h"

#include <cstdint>

class ParticleSystem;
class TextMesh;

// Shows the coins won in a match or, if today's limit is reached, when there will be more.
class RewardCoin : public Reward {
public:
    bool SetUpReward(const EndStateForPlayer& state, const TarnwickUser& opponent) override;
    void OnActivation() override;

private:
    // Returns the milliseconds that are left.
    int64_t WriteTimeLeft();
    Sequence CountDown();

    Ref<TextMesh> m_coinRewardText;
    Ref<ParticleSystem> m_coinParticles;
    Vector3 m_textScale{1, 1, 1};
    Ref<SceneObject> m_active;
    Ref<SceneObject> m_capReached;
    Ref<TextMesh> m_timer;

    bool m_isCapReached = false;
    int64_t m_resetTimeInUtc = 0;
    PUBLISH(RewardCoin, Reward, m_coinRewardText, m_coinParticles, m_textScale, m_active, m_capReached, m_timer)
};
