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

// Keeps list and text field of a chat between the head and the lower edge, above the keyboard while it is there, and
// lets the field grow with its text.
class ChatViewAnimations : public ScreenFitter {
public:
    // Empties the field for the next message.
    void ResetInputField();
    void AnimateContentUp() { Arrange(m_animationDurationMoveContent); }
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
    void Arrange(float duration);

    Ref<SlicedSprite> m_inputBackgroundSelected;
    Ref<SlicedSprite> m_inputBackgroundUnSelected;
    Ref<SlicedSprite> m_inputGround; // the strip on which the field lies
    Ref<Transform> m_inputField;     // strip, field and button
    Ref<ClickableItem> m_uiTextInputUIItem;
    Ref<TextInputTW> m_uiTextInput;
    Ref<ScrollRectWithBounce> m_scrollView;
    Ref<Mask> m_mask;
    Ref<BoxCollider> m_area;
    Ref<ButtonStateDisplay> m_sendButton;
    Ref<ChatView> m_chatView;
    float m_headHeight = 143;
    float m_animationDurationMoveContent = 0.3f;
    float m_animationDurationScaleField = 0.1f;

    float m_keyboardSize = 0; // of the on-screen one; a desktop has none
    float originalTextFieldPosY = 0;
    float originalScrollViewPosY = 0;
    float m_groundHeight = 0;
    float m_minHeightInputField = 64;
    float m_newInputFieldHeight = 0;
    bool m_textFieldClicked = false;
    PUBLISH(ChatViewAnimations, ScreenFitter, m_inputBackgroundSelected, m_inputBackgroundUnSelected, m_inputGround,
            m_inputField, m_uiTextInputUIItem, m_uiTextInput, m_scrollView, m_mask, m_area, m_sendButton, m_chatView,
            m_headHeight, m_animationDurationMoveContent, m_animationDurationScaleField)
};
