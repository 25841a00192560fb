#pragma once

#include "platform/motion/Clip.h"
#include "platform/objects/Component.h"

#include <memory>
#include <vector>

class ClickableItem;
class ClipPlayer;
class LocalGamePlayer;
class SortingOrderSetter;
class Turn;

// Submits the word that the local player has laid. The button is green if the tiles form a word and yellow if they
// don't. While the other player has the turn, it is off.
class SubmitButton : public Component {
public:
    enum class ButtonStates { Highlight = 0, Yellow = 1, OpponentsTurn = 2 }; // `Highlight` is green

    // Whether the button reacts to a press. False as soon as the player's turn is over, even before its end is shown.
    bool IsInteractable() const;
    void SetInteractive(bool interactive) { m_interactable = interactive; }
    ButtonStates GetState() const { return m_state; }
    void ChangeButtonState(ButtonStates state);
    // The parts that stay bright, although the name says otherwise, when the tutorial points at the button.
    const std::vector<Ref<SceneObject>>& GetDimmableParts() const { return m_dimmableParts; }

protected:
    void OnWake() override;
    void OnStart() override;

private:
    void OnTurnBegin(const Turn& turn);
    void OnTurnEnd(const Turn& turn);
    void OnBoardChanges();
    void OnDown();
    void OnRelease();
    void OnClick();

    Sequence SetInteractiveWithDelay(bool interactive, float seconds);
    Sequence SubmitAnimation();

    Ref<LocalGamePlayer> m_localGamePlayer;
    Ref<ClickableItem> m_uiItem;
    Ref<ClipPlayer> m_animation;
    std::shared_ptr<const Clip> m_yourTurnAnimation; // once this clip has ended, the button can be pressed
    std::shared_ptr<const Clip> m_yellowButtonPessedAnimation;
    std::shared_ptr<const Clip> m_yellowButtonReleaseAnimation;
    std::shared_ptr<const Clip> m_greenButtonPessedAnimation;
    std::shared_ptr<const Clip> m_greenButtonReleaseAnimation;
    std::shared_ptr<const Clip> m_buttonHighlightAnimation; // to green
    std::shared_ptr<const Clip> m_buttonFadeAnimation;      // to yellow
    std::shared_ptr<const Clip> m_yellowButtonTurnEndAnimation;
    std::shared_ptr<const Clip> m_greenButtonTurnEndAnimation;
    // `Shadow` stands for the look of the pressed button.
    Ref<SortingOrderSetter> m_greenButtonSortingOrder;
    Ref<SortingOrderSetter> m_greenButtonShadowSortingOrder;
    Ref<SortingOrderSetter> m_yellowButtonSortingOrder;
    Ref<SortingOrderSetter> m_yellowButtonShadowSortingOrder;
    std::vector<Ref<SceneObject>> m_dimmableParts;

    bool m_interactable = false;
    ButtonStates m_state = ButtonStates::OpponentsTurn;
    bool m_buttonDown = false; // the button was pressed while it was interactable
    RunningSequence m_enablingLater;
    PUBLISH(SubmitButton, Component, m_localGamePlayer, m_uiItem, m_animation, m_yourTurnAnimation,
            m_yellowButtonPessedAnimation, m_yellowButtonReleaseAnimation, m_greenButtonPessedAnimation,
            m_greenButtonReleaseAnimation, m_buttonHighlightAnimation, m_buttonFadeAnimation,
            m_yellowButtonTurnEndAnimation, m_greenButtonTurnEndAnimation, m_greenButtonSortingOrder,
            m_greenButtonShadowSortingOrder, m_yellowButtonSortingOrder, m_yellowButtonShadowSortingOrder,
            m_dimmableParts)
};
