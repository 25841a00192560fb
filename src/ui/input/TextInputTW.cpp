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
constexpr int LeastKeyboardHeight = 100; // pixels; a lower one was caught on its way up

// With the spaces at its end, which a text's bounds leave out.
float WidthOf(const TextMesh& label, std::string_view part)
{
    const size_t end = part.find_last_not_of(' ') + 1;
    const float width = label.GetEstimatedBounds(part.substr(0, end)).Width();
    if (end == part.size()) return width;
    const float space = label.GetEstimatedBounds("| |").Width() - label.GetEstimatedBounds("||").Width();
    return width + space * static_cast<float>(part.size() - end);
}

// The label breaks its lines at spaces, and within words that are too long.
size_t PlaceInLines(std::string_view lines, std::string_view text, size_t place)
{
    size_t at = 0;
    for (size_t i = 0; i < place && at < lines.size(); ++i, ++at)
        if (lines[at] == '\n' && text[i] != ' ' && text[i] != '\n') ++at;
    return at;
}

} // namespace

void TextInputTW::OnEnable()
{
    ShowState();
    Draw();
    Touch::OnPress().Add(this, &TextInputTW::TakePress);
    if (selectionBtn) selectionBtn->OnClick.Add(this, &TextInputTW::Select);
}

void TextInputTW::OnDisable()
{
    Touch::OnPress().Remove(this, &TextInputTW::TakePress);
    if (selectionBtn) selectionBtn->OnClick.Remove(this, &TextInputTW::Select);
    CloseKeyboard();
    isSelected = false; // a hidden field takes no text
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

void TextInputTW::TakePress(ClickableItem* item)
{
    if (!isSelected || (item && selectionBtn == item)) return;
    if (item && sendBtn == item) OnSendButtonPressed();
    if (isSelected) Deselect();
}

void TextInputTW::OpenKeyboard()
{
    if (m_ownsKeyboard) return;
    Keyboard::Open(text, isMultiLineAllowed); // deselects the field that has it now
    m_ownsKeyboard = true;
    Keyboard::OnChange().Add(this, &TextInputTW::TakeTyped);
    Keyboard::OnDone().Add(this, &TextInputTW::Deselect);
    Keyboard::OnDismissed().Add(this, &TextInputTW::Deselect);
    if (keyboardHeight <= LeastKeyboardHeight && !m_measuring.IsRunning())
        m_measuring = StartSequence(MeasureKeyboard());
}

void TextInputTW::CloseKeyboard()
{
    if (!m_ownsKeyboard) return;
    m_ownsKeyboard = false;
    Keyboard::OnChange().Remove(this, &TextInputTW::TakeTyped);
    Keyboard::OnDone().Remove(this, &TextInputTW::Deselect);
    Keyboard::OnDismissed().Remove(this, &TextInputTW::Deselect);
    Keyboard::Close();
}

Sequence TextInputTW::MeasureKeyboard()
{
    co_await Seconds(0.5f); // it slides in
    int previous = 0;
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

void TextInputTW::TakeTyped(const std::string& typed)
{
    const size_t caret = Keyboard::GetCaret();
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
    size_t end = 0;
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
    const std::string_view part = PartInSight(shown, caret);
    inputLabel->SetText(part);
    PlaceCursor(caret - static_cast<size_t>(part.data() - shown.data()));
    if (text.empty() && !isSelected)
        ShowDisplayText();
    else
        HideDisplayText();
}

// The part of the text that fits the field: its end or, if the caret is farther to the left, what begins at the caret.
std::string_view TextInputTW::PartInSight(std::string_view shown, size_t caret) const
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

void TextInputTW::PlaceCursor(size_t caret)
{
    const std::string_view lines = inputLabel->GetLines();
    const std::string_view before = lines.substr(0, PlaceInLines(lines, inputLabel->GetText(), caret));
    const Rect bounds = inputLabel->GetEstimatedBounds();
    const float lineHeight = bounds.Height() / static_cast<float>(inputLabel->GetLineCount());
    const auto line = static_cast<float>(std::ranges::count(before, '\n'));
    const float width = WidthOf(*inputLabel, before.substr(before.rfind('\n') + 1));

    const Transform& label = inputLabel->GetTransform();
    const Vector3 place(bounds.left + std::min(width, fieldLength) + CaretGap, bounds.top - lineHeight * (line + 0.5f),
                        0);
    Transform& transform = cursor->GetTransform();
    const Vector3 inField = label.GetLocalPosition() + label.GetLocalScale() * place;
    transform.SetLocalPosition({Vector2(inField), transform.GetLocalPosition().z});
}

void TextInputTW::SetAlignment(Anchor alignment)
{
    const float change = AnchorDirection(alignment).x - AnchorDirection(inputLabel->GetAnchor()).x;
    for (const Ref<TextMesh>& label : {inputLabel, emptyDisplayLabel}) {
        if (!label) continue;
        label->SetAnchor(alignment);
        Transform& place = label->GetTransform();
        place.SetLocalPosition(place.GetLocalPosition() + Vector3(change * fieldLength / 2, 0, 0));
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
