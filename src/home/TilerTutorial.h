#pragma once

#include "home/TutorialFlowMenu.h"

class BoosterCardReveal;

// The guide's tutorials for menus without a `PopupMenuManager`: they start by themselves, and end once the player has
// read the new card's details. The shop may sell that card in a pack or alone.
class TilerTutorial : public TutorialFlowMenu {
protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void ShowFirstChallenge();
    bool CanStartTutorial() const;
    Sequence LeadToPack() override;
    Sequence LeadToNextMatch() override { co_return; }

    Ref<ViewController> m_levelUpView;
    Ref<ViewController> m_changeUsername;
    Ref<ViewController> m_dailyRewardClaimView;
    Ref<BoosterCardReveal> m_boosterCardReveal;
    PUBLISH(TilerTutorial, TutorialFlowMenu, m_levelUpView, m_changeUsername, m_dailyRewardClaimView,
            m_boosterCardReveal)
};
