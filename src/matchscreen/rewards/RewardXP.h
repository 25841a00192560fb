#pragma once

#include "matchscreen/rewards/Reward.h"

class SlicedSprite;
class TextMesh;

// Shows the experience gained in a match, on a bar that is full when the next level is reached.
class RewardXP : public Reward {
public:
    bool SetUpReward(const EndStateForPlayer& state, const TarnwickUser& opponent) override;
    void OnActivation() override;

private:
    // Also stores the new experience, and notes a new level for the menus.
    void ApplyExperience(const EndStateForPlayer& state);
    void SetBarWidth(float width);

    Ref<TextMesh> m_currentLevelTextMesh;
    Ref<TextMesh> m_nextLevelTextMesh;
    Ref<TextMesh> m_totalXPText;
    Ref<TextMesh> m_ganiedXp;        // what the match has brought
    Ref<SlicedSprite> m_barSprite;   // grows to the experience after the match
    Ref<SlicedSprite> m_previousBar; // the experience before the match
    Ref<SceneObject> m_levelUpEffect;
    Ref<SceneObject> m_nextLevel; // hidden if there is none
    float m_lengthOfBar = 500;
    float m_minOnBar = 50; // minimum width of the bar

    float m_procentOnBar = 0;    // the bar's width after the match
    float m_previousProcent = 0; // the bar's width before the match
    bool m_leveledUp = false;
    PUBLISH(RewardXP, Reward, m_currentLevelTextMesh, m_nextLevelTextMesh, m_totalXPText, m_ganiedXp, m_barSprite,
            m_previousBar, m_levelUpEffect, m_nextLevel, m_lengthOfBar, m_minOnBar)
};
