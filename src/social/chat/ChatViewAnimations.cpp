#include "social/chat/ChatViewAnimations.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/Mask.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"
#include "social/chat/ChatView.h"
#include "ui/input/TextInputTW.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(ChatViewAnimations)

void ChatViewAnimations::OnStart()
{
    m_uiTextInputUIItem->OnClick.Add(this, &ChatViewAnimations::OnTextFieldClicked);
    m_uiTextInput->OnTextFinishedEditing.Add(this, &ChatViewAnimations::OnTextFinishedEditing);
    m_uiTextInput->OnTextChange.Add(this, &ChatViewAnimations::OnTextChange);
    m_minHeightInputField = m_inputBackgroundSelected->GetDimensions().y;
    m_inputGroundHeight = m_inputGround->GetDimensions().y;
    ScreenFitter::OnStart();
}

void ChatViewAnimations::Fit()
{
    const Rect view = Camera::Main()->GetExtents();
    originalScrollViewPosY = view.top - m_headHeight;
    originalTextFieldPosY = view.bottom;
    const float height = originalScrollViewPosY - view.bottom - m_inputGroundHeight;
    m_mask->SetDimensions({m_mask->GetDimensions().x, height});
    m_area->SetSize({m_mask->GetDimensions().x, height, 0});
    m_area->SetCenter({0, -height / 2, 0});
    m_scrollView->SetVisibleAreaLength(height);
    MoveContent(/*duration=*/0);
    m_chatView->Refresh(); // fills the new visible area
}

void ChatViewAnimations::OnTextFieldClicked()
{
    m_sendButton->SetInteractable(true);
    if (!std::exchange(m_textFieldClicked, true)) StartSequence(GetHeightOfKeyboard());
}

// Waits until the height of the on-screen keyboard is known, then moves everything above the keyboard.
Sequence ChatViewAnimations::GetHeightOfKeyboard()
{
    while (!m_uiTextInput->RecievedTochKeyboardSize()) {
        if (!m_textFieldClicked) co_return;
        co_await NextFrame();
    }
    const auto height = static_cast<float>(m_uiTextInput->GetKeyboardHeight());
    // From the screen's pixels to units.
    if (height > 0) m_keyboardSize = height / Screen::GetSize().y * std::ceil(Camera::Main()->GetExtents().Height());
    AnimateContentUp();
}

void ChatViewAnimations::OnTextChange(TextInputTW& field)
{
    const Rect text = field.GetInputLabel().GetEstimatedBounds(field.GetText());
    m_sendButton->SetInteractable(true);
    // The space above and below the text is half as high as the smallest field.
    const float height = std::max(m_minHeightInputField, text.Height() + m_minHeightInputField / 2);
    if (height == m_newInputFieldHeight) return;
    SetFieldHeight(height, m_animationDurationScaleField);
    MoveContent(m_animationDurationScaleField);
}

void ChatViewAnimations::OnTextFinishedEditing(TextInputTW& field)
{
    m_textFieldClicked = false;
    if (field.GetText().empty()) m_sendButton->SetInteractable(false);
    AnimateContentUp(); // despite its name, moves everything down again
}

void ChatViewAnimations::ResetInputField()
{
    m_uiTextInput->SetText("");
    m_uiTextInput->SetEmptyDisplayText(Text("ui.chat.type_your_message"));
    if (!m_uiTextInput->IsFocus()) m_uiTextInput->ShowDisplayText();
    SetFieldHeight(m_minHeightInputField, /*duration=*/0);
    const bool isBeingOpened = !IsActiveAndEnabled();
    MoveContent(isBeingOpened ? 0 : m_animationDurationMoveContent);
}

void ChatViewAnimations::SetFieldHeight(float height, float duration)
{
    m_newInputFieldHeight = height;
    for (const auto& background : {m_inputBackgroundSelected, m_inputBackgroundUnSelected}) {
        KillTweens(*background);
        SizeTo(*background, {background->GetDimensions().x, height}, duration);
    }
}

// Moves everything to where it belongs now, and ends earlier movements. The list of messages moves up to make room for
// the keyboard and the field, but a short list only as far as they would cover it.
void ChatViewAnimations::MoveContent(float duration)
{
    const float keyboard = m_textFieldClicked ? m_keyboardSize : 0;
    const float growth = std::max(0.0f, m_newInputFieldHeight - m_minHeightInputField);
    const float unusedHeight =
        std::max(0.0f, m_scrollView->GetVisibleAreaLength() - m_chatView->GetRealContentHeight());
    const float lift = std::max(0.0f, keyboard + growth - unusedHeight);
    // `m_inputField` is the whole strip with the text field and the send button, `m_inputGround` its background.
    Transform& list = m_scrollView->GetTransform();
    KillTweens(list);
    KillTweens(*m_inputField);
    KillTweens(*m_inputGround);
    MoveLocalTo(list, Axis::Y, originalScrollViewPosY + lift, duration);
    MoveLocalTo(*m_inputField, Axis::Y, originalTextFieldPosY + keyboard, duration);
    SizeTo(*m_inputGround, {m_inputGround->GetDimensions().x, m_inputGroundHeight + growth}, duration);
}
