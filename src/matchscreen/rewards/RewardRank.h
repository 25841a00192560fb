#pragma once

#include "matchscreen/rewards/Reward.h"
#include "platform/objects/Math.h"

class ParticleSystem;
class TextMesh;

// Applies and shows the trophies that the player has won or lost in a ranked match.
class RewardRank : public Reward {
public:
    bool SetUpReward(const EndStateForPlayer& state, const TarnwickUser& opponent) override;
    void OnActivation() override;

private:
    Ref<TextMesh> m_rankRewardText;
    Ref<SceneObject> m_active; // what is shown with the trophies
    Ref<ParticleSystem> m_glareParticles;
    Vector3 m_textScale{1, 1, 1};
    Color m_rankDownColor; // of the text if trophies are lost
    PUBLISH(RewardRank, Reward, m_rankRewardText, m_active, m_glareParticles, m_textScale, m_rankDownColor)
};
