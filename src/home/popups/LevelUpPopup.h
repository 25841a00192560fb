#pragma once

#include "platform/objects/Component.h"
#include "services/commerce/CommerceCurrencyTypes.h"

#include <functional>
#include <string>
#include <vector>

class ClickableItem;
class ParticleSystem;
class SceneObject;
class TextMesh;
class ViewController;

// Celebrates a new level. Shows the cards that the shop may offer from now on, or, if there are none, claims gems and
// coins. A `LevelUpNote` stores that the popup is due, until the player has closed the popup with the cards, or the
// gems and coins have been claimed. If the backend refuses the claim, the popup is due again.
class LevelUpPopup : public Component {
public:
    static bool IsDue();
    // Asks the backend for the player's level if they have reached a new one that the login didn't know yet. Otherwise
    // `whenRead` isn't called.
    static void ReadLevelIfOutdated(std::function<void()> whenRead);
    void PushLevelUp();

protected:
    void OnStart() override;

private:
    // Gems or coins, which the backend has to grant.
    struct Reward {
        CommerceCurrencyTypes currency = CommerceCurrencyTypes::Coin;
        int amount = 0;
        Ref<SceneObject> display;
        bool isGranted = false;
    };

    void OnWillShow();
    void ShowCards(const std::vector<std::string>& names);
    void ClaimRewards();
    void OnShown();
    void OnWillHide();

    Ref<ViewController> m_viewController;
    Ref<ClickableItem> m_continueButton;
    Ref<SceneObject> m_levelStar;
    Ref<TextMesh> m_levelTitle;          // on the star
    Ref<SceneObject> m_unlockedBoosters; // the heading of the cards
    Ref<SceneObject> m_cardsContent;
    Ref<SceneObject> m_cardTemplate;
    Ref<SceneObject> m_rewards; // the heading of gems and coins
    Ref<SceneObject> m_gemReward;
    Ref<TextMesh> m_gemRewardText;
    Ref<ParticleSystem> m_gemParticles;
    Ref<SceneObject> m_coinReward;
    Ref<TextMesh> m_coinRewardText;
    Ref<ParticleSystem> m_coinParticles;

    std::vector<Ref<SceneObject>> cards; // unlocked by the new level
    std::vector<Reward> m_claimed;
    int m_unanswered = 0; // claims that the backend hasn't answered yet
    PUBLISH(LevelUpPopup, Component, m_viewController, m_continueButton, m_levelStar, m_levelTitle, m_unlockedBoosters,
            m_cardsContent, m_cardTemplate, m_rewards, m_gemReward, m_gemRewardText, m_gemParticles, m_coinReward,
            m_coinRewardText, m_coinParticles)
};
