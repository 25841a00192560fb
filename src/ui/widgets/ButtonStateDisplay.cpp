/*
 * Switches a button between its default, pressed, hover and disabled looks as its clickable item
 * raises events. The handlers are added in `OnEnable` and removed in `OnDisable`, so a hidden
 * button doesn't react. `m_looksPressed` records that the pressed offsets are applied and must be
 * undone, while `m_isHeld` records that the sound of letting go is still due.
 */
#include "ui/widgets/ButtonStateDisplay.h"

#include "platform/drawing/Sprite.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"

#include <utility>

REGISTER_COMPONENT(ButtonStateDisplay)

namespace {

void SetActive(const Ref<SceneObject>& object, bool active)
{
    if (object) object->SetActive(active);
}

// Changes nothing unless the button has both objects.
void ShowInPlaceOf(const Ref<SceneObject>& shown, const Ref<SceneObject>& hidden)
{
    if (!shown || !hidden) return;
    shown->SetActive(true);
    hidden->SetActive(false);
}

void SetPositionAndScale(const Ref<Transform>& transform, Vector3 position, Vector3 scale)
{
    if (!transform) return;
    transform->SetLocalPosition(position);
    transform->SetLocalScale(scale);
}

} // namespace

void ButtonStateDisplay::OnEnable()
{
    SetPositionAndScale(m_offsetTransform, {0, 0, 0}, {1, 1, 1});
    // Without a disabled look, a button that can't be pressed shows the default one.
    if (!m_interactable && m_disabledButton) {
        m_disabledButton->SetActive(true);
        SetActive(m_buttonDefault, false);
    } else {
        ShowInPlaceOf(m_buttonDefault, m_buttonDown);
    }
    // The end of a hover may have been missed, since no handlers are attached while the object is
    // disabled.
    ShowHover(false);
    m_uiItem->OnDown.Add(this, &ButtonStateDisplay::Press);
    m_uiItem->OnUp.Add(this, &ButtonStateDisplay::Release); // the finger slides off the button
    m_uiItem->OnRelease.Add(this, &ButtonStateDisplay::Release);
    m_uiItem->OnHoverOver.Add(this, &ButtonStateDisplay::HoverOver);
    m_uiItem->OnHoverOut.Add(this, &ButtonStateDisplay::HoverOut);
    SetActive(m_activeEffects, m_interactable);
    if (m_icon) m_iconOffsetOriginal = m_icon->GetTransform().GetLocalPosition();
}

void ButtonStateDisplay::OnDisable()
{
    // Undoes a press that is cut short by hiding the button. Otherwise the next `OnEnable` would
    // record the pressed position of the icon as its original one.
    ResetPosition();
    if (!m_uiItem) return;
    m_uiItem->OnDown.Remove(this, &ButtonStateDisplay::Press);
    m_uiItem->OnUp.Remove(this, &ButtonStateDisplay::Release);
    m_uiItem->OnRelease.Remove(this, &ButtonStateDisplay::Release);
    m_uiItem->OnHoverOver.Remove(this, &ButtonStateDisplay::HoverOver);
    m_uiItem->OnHoverOut.Remove(this, &ButtonStateDisplay::HoverOut);
}

void ButtonStateDisplay::SetInteractable(bool interactable)
{
    m_interactable = interactable;
    ResetPosition(); // a click may disable its own button before the finger is lifted
    SetActive(m_disabledButton, !interactable);
    if (m_disabledButton) SetActive(m_buttonDefault, interactable); // otherwise the default look stays
    // The pressed look may still be showing, and `Release` won't remove it once the button is
    // disabled.
    SetActive(m_buttonDown, false);
    ShowHover(false);
    SetActive(m_activeEffects, interactable);
}

void ButtonStateDisplay::PlayClickAnimation()
{
    Audio::Post("BUTTON_DOWN");
    if (m_clickAnimation) m_clickAnimation->Play();
}

void ButtonStateDisplay::Press()
{
    if (!m_interactable) return;
    m_looksPressed = m_isHeld = true;
    SetPositionAndScale(m_offsetTransform, m_downOffset, m_downScale);
    ShowInPlaceOf(m_buttonDown, m_buttonDefault);
    ShowHover(false);
    if (m_icon) m_icon->GetTransform().SetLocalPosition(m_iconDownOffset);
    if (m_playClickSound) Audio::Post("BUTTON_DOWN");
}

void ButtonStateDisplay::Release()
{
    // Cleared before the early return, so that a button disabled during a press doesn't stay held.
    // If both events arrive for one press, the first call gets true and plays the sound, and the
    // second gets false and stays silent.
    const bool wasHeld = std::exchange(m_isHeld, false); // false if the finger has slid off the button before
    if (!m_interactable) return;
    ResetPosition();
    ShowInPlaceOf(m_buttonDefault, m_buttonDown);
    if (wasHeld && m_playClickSound) Audio::Post("BUTTON_UP");
}

void ButtonStateDisplay::ResetPosition()
{
    // Tests and clears the flag in one step, so a second call, such as from `OnDisable` after
    // `Release`, leaves the transforms alone.
    if (!std::exchange(m_looksPressed, false)) return;
    SetPositionAndScale(m_offsetTransform, {0, 0, 0}, {1, 1, 1});
    if (m_icon) m_icon->GetTransform().SetLocalPosition(m_iconOffsetOriginal);
}

// A disabled button passes false here, so hovering doesn't light it up.
void ButtonStateDisplay::HoverOver() { ShowHover(m_interactable); }
void ButtonStateDisplay::HoverOut() { ShowHover(false); }

void ButtonStateDisplay::ShowHover(bool hovered)
{
    SetActive(m_buttonHover, hovered);
    // The default object may be missing or have no sprite; then only the hover object shows the
    // state.
    if (auto* face = m_buttonDefault ? m_buttonDefault->GetComponent<Sprite>() : nullptr)
        face->SetMaterial(hovered ? std::make_shared<Material>("lit") : nullptr);
}
