#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class ClickableItem;
class ClipPlayer;

// Gives a button its pressed, hover and disabled look and its sounds. Every part of the look may be missing.
class ButtonStateDisplay : public Component {
public:
    void SetInteractable(bool interactable);
    bool IsInteractable() const { return m_interactable; }
    // As if it had been pressed, with the sound in any case.
    void PlayClickAnimation();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Press();
    void Release();
    void Lift(); // back to where it was before the press
    void HoverOver();
    void HoverOut();
    void ShowHover(bool hovered); // makes the default look a little lighter

    Ref<ClickableItem> m_uiItem;
    Ref<Transform> m_offsetTransform; // moves as the button is pressed
    Vector3 m_downOffset{0, 0, 0};
    Vector3 m_downScale{1, 1, 1};
    Ref<SceneObject> m_buttonDefault; // its sprite has no material of its own
    Ref<SceneObject> m_buttonDown;
    Ref<SceneObject> m_buttonHover;
    Ref<SceneObject> m_disabledButton;
    Ref<SceneObject> m_activeEffects; // there while the button can be pressed
    Ref<SceneObject> m_icon;
    Vector3 m_iconDownOffset{0, 0, 0};
    Ref<ClipPlayer> m_clickAnimation;
    bool m_interactable = true;
    bool m_playClickSound = true;
    bool m_isPressed = false; // looks pressed; its click may lift it before the finger has left
    bool m_isHeld = false;
    Vector3 m_iconOffsetOriginal{0, 0, 0};
    PUBLISH(ButtonStateDisplay, Component, m_uiItem, m_offsetTransform, m_downOffset, m_downScale, m_buttonDefault,
            m_buttonDown, m_buttonHover, m_disabledButton, m_activeEffects, m_icon, m_iconDownOffset, m_clickAnimation,
            m_interactable, m_playClickSound)
};
