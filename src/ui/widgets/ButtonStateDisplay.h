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
    // Plays the button's clip and the sound of a press, the sound even without `m_playClickSound`.
    void PlayClickAnimation();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Press();
    void Release();
    void ResetPosition(); // as it was before the press
    void HoverOver();
    void HoverOut();
    void ShowHover(bool hovered); // makes the default look a little lighter

    Ref<ClickableItem> m_uiItem;
    Ref<Transform> m_offsetTransform; // moved and scaled while the button is pressed
    Vector3 m_downOffset{0, 0, 0};
    Vector3 m_downScale{1, 1, 1};
    Ref<SceneObject> m_buttonDefault; // its sprite mustn't have a material: hovering sets one, and then removes it
    Ref<SceneObject> m_buttonDown;
    Ref<SceneObject> m_buttonHover;
    Ref<SceneObject> m_disabledButton;
    Ref<SceneObject> m_activeEffects; // shown while the button can be pressed
    Ref<SceneObject> m_icon;
    Vector3 m_iconDownOffset{0, 0, 0};
    Ref<ClipPlayer> m_clickAnimation;
    bool m_interactable = true;
    bool m_playClickSound = true;
    bool m_looksPressed = false; // no longer if the button is disabled while a finger is still down on it
    bool m_isHeld = false;       // a finger is down on the button
    Vector3 m_iconOffsetOriginal{0, 0, 0};
    PUBLISH(ButtonStateDisplay, Component, m_uiItem, m_offsetTransform, m_downOffset, m_downScale, m_buttonDefault,
            m_buttonDown, m_buttonHover, m_disabledButton, m_activeEffects, m_icon, m_iconDownOffset, m_clickAnimation,
            m_interactable, m_playClickSound)
};
