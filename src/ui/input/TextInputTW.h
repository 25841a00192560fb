#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"

#include <string>
#include <string_view>

class ClickableItem;
class TextMesh;
enum class Anchor;

// A text field: a tap selects it, typed text appears at the caret, and a press anywhere else ends the typing. Of a long
// text, it shows the part around the caret; if the label has a wrap width, the text gets more lines instead.
// `assets/templates/ui/text_field.json` is a template to start from.
class TextInputTW : public Component {
public:
    // Raised when the player has changed the text.
    Event<TextInputTW&> OnTextChange;
    Event<TextInputTW&> OnTextFinishedEditing;
    // Raised before the button deselects the field.
    Event<> OnSendButtonPressed;

    const std::string& GetText() const { return text; }
    // Cuts off what is beyond the maximum length.
    void SetText(std::string_view value);
    bool IsFocus() const { return isSelected; }
    void SetFocus(bool focus = true);

    void SetMaxCharacterLength(int characters) { maxCharacterLength = characters; }

    // The text to show while the field is empty. If `value` is empty, the label keeps its own.
    void SetEmptyDisplayText(std::string_view value);
    void ShowDisplayText(); // shows that text now
    TextMesh& GetInputLabel() const { return *inputLabel; }
    // Aligns the text to the left, the middle or the right of the field. Templates place it on the left.
    void SetAlignment(Anchor alignment);
    // Empties the keyboard's text, but not the field: the next character typed replaces the whole text.
    void ResetKeyboardText();

    // The height of the on-screen keyboard, in the screen's pixels. 0 until the keyboard has first been shown, and on
    // devices with a real keyboard.
    int GetKeyboardHeight() const { return keyboardHeight; }
    // Whether `GetKeyboardHeight` has been measured.
    bool RecievedTochKeyboardSize() const { return recievedTouchKeyboardSize; }

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    void Select();
    void Deselect();
    void OnPress(ClickableItem* item);
    void OnTyped(const std::string& typed);
    void SendTextChange();
    void OpenKeyboard();
    void CloseKeyboard();
    Sequence MeasureKeyboard();

    void Draw();
    std::string_view FindVisiblePart(std::string_view shown, size_t caret) const;
    void PositionCursor(size_t caret);
    void HideDisplayText();
    void ShowState();

    Ref<ClickableItem> selectionBtn; // the field's area
    Ref<ClickableItem> sendBtn;
    Ref<TextMesh> inputLabel;
    Ref<TextMesh> emptyDisplayLabel; // shown while the field is empty
    Ref<SceneObject> unSelectedStateGO;
    Ref<SceneObject> selectedStateGO;
    Ref<SceneObject> cursor; // drawn at the caret; has the same parent as the label
    float fieldLength = 1;   // in the label's units
    int maxCharacterLength = 30;
    std::string emptyDisplayText;
    bool isPasswordField = false;
    bool isMultiLineAllowed = false;
    std::string passwordChar = "*";
    Ref<SceneObject> m_sendMessageTarget; // after each change by the player, this object's operation is called
    std::string SendMessageOnTextChangeMethodName;

    std::string text;
    size_t m_caret = 0; // the offset in the text
    bool isSelected = false;
    bool m_ownsKeyboard = false; // the keyboard is open for this field
    bool isDisplayTextShown = false;
    int keyboardHeight = 0;
    bool recievedTouchKeyboardSize = false;
    RunningSequence m_keyboardMeasuring;
    PUBLISH(TextInputTW, Component, selectionBtn, sendBtn, inputLabel, emptyDisplayLabel, unSelectedStateGO,
            selectedStateGO, cursor, fieldLength, maxCharacterLength, emptyDisplayText, isPasswordField,
            isMultiLineAllowed, passwordChar, m_sendMessageTarget, SendMessageOnTextChangeMethodName)
};
