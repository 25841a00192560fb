#pragma once

#include "matchscreen/rewards/Reward.h"

class SlicedSprite;
class TextMesh;

// The experience of a match, on the way to the next level.
class RewardXP : public Reward {
public:
    bool SetUpReward(const EndStateForPlayer& state, const TarnwickUser& opponent) override;
    void OnActivation() override;

private:
    void ShowGain(const EndStateForPlayer& state);
    void SetBar(float width);

    Ref<TextMesh> m_currentLevelTextMesh;
    Ref<TextMesh> m_nextLevelTextMesh;
    Ref<TextMesh> m_totalXPText;
    Ref<TextMesh> m_ganiedXp;
    Ref<SlicedSprite> m_barSprite;
    Ref<SlicedSprite> m_previousBar; // what was there before the match
    Ref<SceneObject> m_levelUpEffect;
    Ref<SceneObject> m_nextLevel;
    float m_lengthOfBar = 500;
    float m_minOnBar = 50;

    float m_procentOnBar = 0;    // the bar's width after the match
    float m_previousProcent = 0; // its width before the match
    bool m_leveledUp = false;
    PUBLISH(RewardXP, Reward, m_currentLevelTextMesh, m_nextLevelTextMesh, m_totalXPText, m_ganiedXp, m_barSprite,
            m_previousBar, m_levelUpEffect, m_nextLevel, m_lengthOfBar, m_minOnBar)
};
