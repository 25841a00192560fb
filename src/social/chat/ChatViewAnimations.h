#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

class BoxCollider;
class ButtonStateDisplay;
class ChatView;
class ClickableItem;
class Mask;
class ScrollRectWithBounce;
class SlicedSprite;
class TextInputTW;

// Places the messages and the text field of a chat between its header and the lower edge of the screen, or above the
// on-screen keyboard while it is open. The field grows with its text.
class ChatViewAnimations : public ScreenFitter {
public:
    // Empties the field for the next message.
    void ResetInputField();
    // Moves everything above the keyboard, or back down once the player has stopped typing.
    void AnimateContentUp() { MoveContent(m_animationDurationMoveContent); }
    bool IsTextFieldUsed() const { return m_textFieldClicked; }

protected:
    void OnStart() override;
    void Fit() override;

private:
    void OnTextFieldClicked();
    Sequence GetHeightOfKeyboard();
    void OnTextChange(TextInputTW& field);
    void OnTextFinishedEditing(TextInputTW& field);
    void SetFieldHeight(float height, float duration);
    void MoveContent(float duration);

    Ref<SlicedSprite> m_inputBackgroundSelected;
    Ref<SlicedSprite> m_inputBackgroundUnSelected;
    Ref<SlicedSprite> m_inputGround; // the background of `m_inputField`
    Ref<Transform> m_inputField;     // the strip at the lower edge, with the text field and the send button
    Ref<ClickableItem> m_uiTextInputUIItem;
    Ref<TextInputTW> m_uiTextInput;
    Ref<ScrollRectWithBounce> m_scrollView;
    Ref<Mask> m_mask;
    Ref<BoxCollider> m_area; // where the messages can be scrolled
    Ref<ButtonStateDisplay> m_sendButton;
    Ref<ChatView> m_chatView;
    float m_headHeight = 143;                    // of the chat's header
    float m_animationDurationMoveContent = 0.3f; // seconds
    float m_animationDurationScaleField = 0.1f;

    float m_keyboardSize = 0; // the height of the on-screen keyboard; stays 0 on a desktop
    // The resting positions, without an on-screen keyboard.
    float originalTextFieldPosY = 0;
    float originalScrollViewPosY = 0;
    float m_inputGroundHeight = 0;    // of `m_inputGround`, with a single line of text
    float m_minHeightInputField = 64; // of the text field, with a single line
    float m_newInputFieldHeight = 0;  // of the text field, with the current text
    bool m_textFieldClicked = false;  // the player is typing
    PUBLISH(ChatViewAnimations, ScreenFitter, m_inputBackgroundSelected, m_inputBackgroundUnSelected, m_inputGround,
            m_inputField, m_uiTextInputUIItem, m_uiTextInput, m_scrollView, m_mask, m_area, m_sendButton, m_chatView,
            m_headHeight, m_animationDurationMoveContent, m_animationDurationScaleField)
};
