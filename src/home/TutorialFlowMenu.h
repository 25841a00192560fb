#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

class BoosterSelectionView;
class BoosterView;
class ClickableItem;
class ShopView;
class ViewController;
struct Booster;

// The guide's tutorials in the menus, after the first match. He leads the player to the first challenge, later to its
// reward, then through the shop to a first card pack and on to the next match. If the player doesn't buy the pack, he
// leads them to it a second time, then the tutorial ends.
class TutorialFlowMenu : public Component {
public:
    // Each tutorial has a function that says whether it is due, and another one that starts it.
    bool IsTutorialQuestValid() const;
    void OnChangeUsernameHidden(); // points at the first challenge
    bool IsClaimTutorialValid() const;
    void TriggerTellUserToOpenQuest(); // leads to the challenge's reward
    bool IsShopTutorialValid() const;
    void TriggerShopTutorial();

protected:
    bool ShouldShowFirstChallenge() const; // the challenge has begun, and the guide hasn't pointed at it yet
    virtual Sequence LeadToPack();         // sets `m_purchasedBooster` if the player buys a card
    virtual Sequence LeadToNextMatch();
    static void MarkShopTutorialAsDone();

    std::shared_ptr<const Booster> m_purchasedBooster; // null until the player buys a card

private:
    Sequence LeadToReward();
    Sequence LeadThroughShop();
    Sequence LeadToNewCard();
    void EndTutorial();

    enum class Finger { Hidden, Shown };

    // Lights `item` up, and waits until it is clicked. With `closableAfterSeconds`, a tap beside the item also ends the
    // wait, but only after that time.
    Sequence PointAt(ClickableItem& item, std::string text, Vector3 guidePosition, Finger finger,
                     std::optional<int> closableAfterSeconds = {});
    // Waits until the view has opened and closed again.
    static Sequence WaitUntilClosed(ViewController& view);
    static Sequence OpenPage(int page);

    Ref<ClickableItem> m_challengesButton;
    Ref<ClickableItem> m_shopTabUIItem, m_boosterTabUIItem, m_mainTabUIItem;
    Ref<ClickableItem> m_playButtonUIItem;
    Ref<ShopView> m_shopView;
    Ref<BoosterView> m_boosterView;
    Ref<BoosterSelectionView> m_boosterSelectionView;
    Ref<ViewController> m_boosterInfoView;
    Ref<SceneObject> m_fingerTemplate;
    // Where the guide stands.
    Vector3 m_tilerMiddlePosition{0, 0, 0};
    Vector3 m_tilerBottomPosition{0, 0, 0};
    Vector3 m_tilerBoosterViewPosition{0, 0, 0};

    PUBLISH(TutorialFlowMenu, Component, m_challengesButton, m_shopTabUIItem, m_boosterTabUIItem, m_mainTabUIItem,
            m_playButtonUIItem, m_shopView, m_boosterView, m_boosterSelectionView, m_boosterInfoView, m_fingerTemplate,
            m_tilerMiddlePosition, m_tilerBottomPosition, m_tilerBoosterViewPosition)
};
