#include "ui/input/TextInputTW.h"

#include "platform/drawing/TextMesh.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Keyboard.h"
#include "platform/touch/Touch.h"

#include <algorithm>

REGISTER_COMPONENT(TextInputTW)

namespace {

constexpr float CaretGap = 3;
constexpr int MinKeyboardHeight = 100; // pixels; a lower one was still sliding in when it was measured

// Returns the width of `part`, with the spaces at its end, which the label's bounds leave out.
float WidthOf(const TextMesh& label, std::string_view part)
{
    const size_t end = part.find_last_not_of(' ') + 1;
    const float width = label.GetEstimatedBounds(part.substr(0, end)).Width();
    if (end == part.size()) return width;
    const float space = label.GetEstimatedBounds("| |").Width() - label.GetEstimatedBounds("||").Width();
    return width + space * static_cast<float>(part.size() - end);
}

// Converts an offset in `text` to one in `lines`, which is the text with the label's line breaks. These replace spaces,
// but are additional characters within words that are too long.
size_t OffsetInLines(std::string_view lines, std::string_view text, size_t offset)
{
    size_t inLines = 0;
    for (size_t i = 0; i < offset && inLines < lines.size(); ++i, ++inLines)
        if (lines[inLines] == '\n' && text[i] != ' ' && text[i] != '\n') ++inLines;
    return inLines;
}

} // namespace

void TextInputTW::OnEnable()
{
    ShowState();
    Draw();
    Touch::OnPress().Add(this, &TextInputTW::OnPress);
    if (selectionBtn) selectionBtn->OnClick.Add(this, &TextInputTW::Select);
}

void TextInputTW::OnDisable()
{
    Touch::OnPress().Remove(this, &TextInputTW::OnPress);
    if (selectionBtn) selectionBtn->OnClick.Remove(this, &TextInputTW::Select);
    CloseKeyboard();
    isSelected = false; // a hidden field gets no text
    m_caret = text.size();
}

void TextInputTW::SetFocus(bool focus)
{
    if (focus == isSelected) return;
    if (focus)
        Select();
    else
        Deselect();
}

void TextInputTW::Select()
{
    isSelected = true;
    ShowState();
    OpenKeyboard();
    Draw();
}

void TextInputTW::Deselect()
{
    Debug::Log("-----> Deselect");
    isSelected = false;
    CloseKeyboard();
    m_caret = text.size();
    ShowState();
    Draw();
    Debug::Log("Send event");
    OnTextFinishedEditing(*this);
}

void TextInputTW::ShowState()
{
    if (unSelectedStateGO) unSelectedStateGO->SetActive(!isSelected);
    if (selectedStateGO) selectedStateGO->SetActive(isSelected);
    cursor->SetActive(isSelected);
}

// Called for each press on the screen; `item` is null if nothing was hit.
void TextInputTW::OnPress(ClickableItem* item)
{
    if (!isSelected || (item && selectionBtn == item)) return;
    if (item && sendBtn == item) OnSendButtonPressed();
    if (isSelected) Deselect(); // the event may have done so already
}

void TextInputTW::OpenKeyboard()
{
    if (m_ownsKeyboard) return;
    Keyboard::Open(text, isMultiLineAllowed); // deselects the field that has the keyboard now
    m_ownsKeyboard = true;
    Keyboard::OnChange().Add(this, &TextInputTW::OnTyped);
    Keyboard::OnDone().Add(this, &TextInputTW::Deselect);
    Keyboard::OnDismissed().Add(this, &TextInputTW::Deselect);
    if (keyboardHeight <= MinKeyboardHeight && !m_keyboardMeasuring.IsRunning())
        m_keyboardMeasuring = StartSequence(MeasureKeyboard());
}

void TextInputTW::CloseKeyboard()
{
    if (!m_ownsKeyboard) return;
    m_ownsKeyboard = false;
    Keyboard::OnChange().Remove(this, &TextInputTW::OnTyped);
    Keyboard::OnDone().Remove(this, &TextInputTW::Deselect);
    Keyboard::OnDismissed().Remove(this, &TextInputTW::Deselect);
    Keyboard::Close();
}

Sequence TextInputTW::MeasureKeyboard()
{
    co_await Seconds(0.5f); // the keyboard slides in
    int previous = 0;
    // Waits until the keyboard has a height that is the same in two frames.
    for (int height = 0; height < 1 || height != previous; height = static_cast<int>(Keyboard::GetHeight())) {
        previous = height;
        co_await NextFrame();
    }
    keyboardHeight = previous;
    recievedTouchKeyboardSize = true;
}

void TextInputTW::ResetKeyboardText()
{
    if (m_ownsKeyboard) Keyboard::SetText("");
}

void TextInputTW::OnTyped(const std::string& typed)
{
    const size_t caret = Keyboard::GetCaret(); // `SetText` moves it to the end if it has to cut the text off
    SetText(typed);
    Keyboard::SetCaret(caret);
    SendTextChange();
}

void TextInputTW::SendTextChange()
{
    OnTextChange(*this);
    if (!m_sendMessageTarget || SendMessageOnTextChangeMethodName.empty()) return;
    for (const auto& component : m_sendMessageTarget->Components())
        if (component->CallOperation(SendMessageOnTextChangeMethodName)) return;
    Debug::LogError("nothing on " + m_sendMessageTarget->GetName() + " has the operation " +
                    SendMessageOnTextChangeMethodName);
}

void TextInputTW::SetText(std::string_view value)
{
    if (value == text) return;
    size_t end = 0; // of the characters that are allowed
    for (int i = 0; i < maxCharacterLength && end < value.size(); ++i)
        end = NextCharacter(value, end);
    text = std::string(value.substr(0, end));
    if (m_ownsKeyboard && Keyboard::GetText() != text) Keyboard::SetText(text);
    m_caret = m_ownsKeyboard ? Keyboard::GetCaret() : text.size();
    Draw();
}

void TextInputTW::OnUpdate()
{
    if (!m_ownsKeyboard || m_caret == Keyboard::GetCaret()) return;
    m_caret = Keyboard::GetCaret();
    Draw();
}

void TextInputTW::Draw()
{
    std::string shown = text;
    size_t caret = std::min(m_caret, text.size());
    if (isPasswordField) {
        const std::string mask = passwordChar.empty() ? "*" : passwordChar.substr(0, NextCharacter(passwordChar, 0));
        caret = CountCharacters(std::string_view(text).substr(0, caret)) * mask.size();
        shown.clear();
        for (size_t i = CountCharacters(text); i > 0; --i)
            shown += mask;
    }
    const std::string_view part = FindVisiblePart(shown, caret);
    inputLabel->SetText(part);
    const auto hiddenBefore = static_cast<size_t>(part.data() - shown.data());
    PositionCursor(caret - hiddenBefore);
    if (text.empty() && !isSelected)
        ShowDisplayText(); // the placeholder
    else
        HideDisplayText();
}

// Returns the part of the text that fits the field: its end or, if the caret is before that, the part after the caret.
std::string_view TextInputTW::FindVisiblePart(std::string_view shown, size_t caret) const
{
    const auto fits = [&](std::string_view part) { return WidthOf(*inputLabel, part) <= fieldLength; };
    while (caret > 0 && !fits(shown)) {
        const size_t first = NextCharacter(shown, 0);
        shown.remove_prefix(first);
        caret -= first;
    }
    while (!shown.empty() && !fits(shown))
        shown = shown.substr(0, PreviousCharacter(shown, shown.size()));
    return shown;
}

// `caret` is the offset in the label's text.
void TextInputTW::PositionCursor(size_t caret)
{
    const std::string_view lines = inputLabel->GetLines();
    const std::string_view before = lines.substr(0, OffsetInLines(lines, inputLabel->GetText(), caret));
    const Rect bounds = inputLabel->GetEstimatedBounds();
    const float lineHeight = bounds.Height() / static_cast<float>(inputLabel->GetLineCount());
    const auto line = static_cast<float>(std::ranges::count(before, '\n'));
    const float width = WidthOf(*inputLabel, before.substr(before.rfind('\n') + 1));

    const Transform& label = inputLabel->GetTransform();
    const Vector3 inLabel(bounds.left + std::min(width, fieldLength) + CaretGap,
                          bounds.top - lineHeight * (line + 0.5f), 0);
    Transform& transform = cursor->GetTransform();
    const Vector3 inField = label.GetLocalPosition() + label.GetLocalScale() * inLabel;
    transform.SetLocalPosition({Vector2(inField), transform.GetLocalPosition().z});
}

void TextInputTW::SetAlignment(Anchor alignment)
{
    // A direction is -1, 0 or 1: the left, the middle or the right of the field.
    const float change = AnchorDirection(alignment).x - AnchorDirection(inputLabel->GetAnchor()).x;
    for (const Ref<TextMesh>& label : {inputLabel, emptyDisplayLabel}) {
        if (!label) continue;
        label->SetAnchor(alignment);
        Transform& transform = label->GetTransform();
        transform.SetLocalPosition(transform.GetLocalPosition() + Vector3(change * fieldLength / 2, 0, 0));
    }
    Draw();
}

void TextInputTW::SetEmptyDisplayText(std::string_view value)
{
    emptyDisplayText = value;
    if (isDisplayTextShown && emptyDisplayLabel) emptyDisplayLabel->SetText(value);
}

void TextInputTW::ShowDisplayText()
{
    if (isDisplayTextShown) return;
    isDisplayTextShown = true;
    inputLabel->SetEnabled(false);
    if (!emptyDisplayLabel) return;
    if (!emptyDisplayText.empty()) emptyDisplayLabel->SetText(emptyDisplayText);
    emptyDisplayLabel->SetEnabled(true);
}

void TextInputTW::HideDisplayText()
{
    isDisplayTextShown = false;
    inputLabel->SetEnabled(true);
    if (emptyDisplayLabel) emptyDisplayLabel->SetEnabled(false);
}
