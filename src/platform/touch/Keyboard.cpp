#include "platform/touch/Keyboard.h"

#include "platform/objects/WorldValue.h"

#include <algorithm>
#include <utility>

namespace {

struct KeyboardState {
    bool open = false;
    bool multiLine = false;
    std::string text;
    size_t caret = 0;
    float height = 0;
    Event<const std::string&> onChange;
    Event<> onDone;
    Event<> onDismissed;
};

const WorldValue<KeyboardState> s_keyboard;

bool IsInsideCharacter(char byte) { return (byte & 0xC0) == 0x80; }

size_t CharacterBefore(const std::string& text, size_t place)
{
    if (place == 0) return 0;
    do
        --place;
    while (place > 0 && IsInsideCharacter(text[place]));
    return place;
}

size_t CharacterAfter(const std::string& text, size_t place)
{
    if (place >= text.size()) return text.size();
    do
        ++place;
    while (place < text.size() && IsInsideCharacter(text[place]));
    return place;
}

void Erase(KeyboardState& keyboard, size_t from, size_t to)
{
    if (from == to) return;
    keyboard.text.erase(from, to - from);
    keyboard.caret = from;
    keyboard.onChange(std::string(keyboard.text)); // a handler may write another text
}

} // namespace

namespace Keyboard {

void Open(std::string_view text, bool multiLine)
{
    if (IsOpen()) Press(EditKey::Dismiss);
    s_keyboard->open = true;
    s_keyboard->multiLine = multiLine;
    SetText(text);
}

void Close() { s_keyboard->open = false; }
bool IsOpen() { return s_keyboard->open; }

const std::string& GetText() { return s_keyboard->text; }
void SetText(std::string_view text)
{
    s_keyboard->text = text;
    s_keyboard->caret = text.size();
}

size_t GetCaret() { return s_keyboard->caret; }
void SetCaret(size_t caret)
{
    const std::string& text = s_keyboard->text;
    caret = std::min(caret, text.size());
    while (caret > 0 && caret < text.size() && IsInsideCharacter(text[caret]))
        --caret;
    s_keyboard->caret = caret;
}

float GetHeight() { return s_keyboard->open ? s_keyboard->height : 0; }
void SetHeight(float height) { s_keyboard->height = height; }

Event<const std::string&>& OnChange() { return s_keyboard->onChange; }
Event<>& OnDone() { return s_keyboard->onDone; }
Event<>& OnDismissed() { return s_keyboard->onDismissed; }

void Type(std::string_view text)
{
    KeyboardState& keyboard = *s_keyboard;
    std::string typed(text);
    std::erase_if(typed, [&](char byte) {
        return static_cast<unsigned char>(byte) < 32 && !(byte == '\n' && keyboard.multiLine);
    });
    if (!keyboard.open || typed.empty()) return;
    keyboard.text.insert(keyboard.caret, typed);
    keyboard.caret += typed.size();
    keyboard.onChange(std::string(keyboard.text));
}

void Press(EditKey key)
{
    KeyboardState& keyboard = *s_keyboard;
    if (!keyboard.open) return;
    const size_t caret = keyboard.caret;
    switch (key) {
    case EditKey::Backspace:
        Erase(keyboard, CharacterBefore(keyboard.text, caret), caret);
        break;
    case EditKey::Delete:
        Erase(keyboard, caret, CharacterAfter(keyboard.text, caret));
        break;
    case EditKey::Left:
        keyboard.caret = CharacterBefore(keyboard.text, caret);
        break;
    case EditKey::Right:
        keyboard.caret = CharacterAfter(keyboard.text, caret);
        break;
    case EditKey::Home:
        keyboard.caret = 0;
        break;
    case EditKey::End:
        keyboard.caret = keyboard.text.size();
        break;
    case EditKey::Done:
        if (keyboard.multiLine) return Type("\n");
        Close();
        keyboard.onDone();
        break;
    case EditKey::Dismiss:
        Close();
        keyboard.onDismissed();
        break;
    }
}

} // namespace Keyboard
