/*
 * Holds the text being typed in a world and edits it at the caret. `Type` and `Press` change the
 * text only while the keyboard is open, then hand the whole new text to `OnChange`; `Paste` tidies
 * its text and passes it to `Type`. `SetText` and `SetCaret` work on the same state, open or
 * closed, and raise no event.
 */
#include "platform/touch/Keyboard.h"

#include "platform/objects/WorldValue.h"
#include "platform/text/Text.h"

#include <algorithm>
#include <cctype>
#include <utility>

namespace {

struct KeyboardState {
    bool open = false;
    bool multiLine = false;
    std::string text;
    size_t caret = 0; // the offset in `text`, in bytes
    float height = 0; // of the on-screen keyboard, even while it is closed
    Event<const std::string&> onChange;
    Event<> onDone;
    Event<> onDismissed;
};

const WorldValue<KeyboardState> s_keyboard;

// Removes the bytes from `from` up to, but not including, `to`. In "aé", Backspace at caret 3
// erases bytes 1 and 2 and leaves the caret at 1.
void Erase(KeyboardState& keyboard, size_t from, size_t to)
{
    if (from == to) return;
    keyboard.text.erase(from, to - from);
    keyboard.caret = from;
    keyboard.onChange(std::string(keyboard.text)); // a copy: a handler may change the text
}

} // namespace

namespace Keyboard {

void Open(std::string_view text, bool multiLine)
{
    // Comes before the new text is set, so handlers of `OnDismissed` still read the old one.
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
    // The search below starts one byte further on, so an offset that already begins a character
    // stays: in "ab", 1 remains 1.
    const std::string& text = s_keyboard->text;
    // An offset within a character becomes that of its first byte.
    s_keyboard->caret = caret < text.size() ? PreviousCharacter(text, caret + 1) : text.size();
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
    // The cast is needed because `iscntrl` is undefined for negative values, which bytes of UTF-8
    // can have as `char`.
    std::erase_if(typed, [&](char byte) {
        return std::iscntrl(static_cast<unsigned char>(byte)) && !(byte == '\n' && keyboard.multiLine);
    });
    if (!keyboard.open || typed.empty()) return;
    keyboard.text.insert(keyboard.caret, typed);
    keyboard.caret += typed.size();
    keyboard.onChange(std::string(keyboard.text));
}

void Paste(std::string_view text)
{
    // Leaves out line ends behind the text, and replaces bytes that aren't UTF-8.
    std::string copied = ReplaceBadBytes(text.substr(0, text.find_last_not_of("\r\n") + 1));
    // `Type` would drop these line ends and join the words: "a\nb" must become "a b", not "ab".
    if (!s_keyboard->multiLine) std::ranges::replace(copied, '\n', ' ');
    Type(copied);
}

void Press(EditKey key)
{
    KeyboardState& keyboard = *s_keyboard;
    if (!keyboard.open) return;
    const size_t caret = keyboard.caret;
    switch (key) {
    case EditKey::Backspace:
        Erase(keyboard, PreviousCharacter(keyboard.text, caret), caret);
        break;
    case EditKey::Delete:
        Erase(keyboard, caret, NextCharacter(keyboard.text, caret));
        break;
    case EditKey::Left:
        keyboard.caret = PreviousCharacter(keyboard.text, caret);
        break;
    case EditKey::Right:
        keyboard.caret = NextCharacter(keyboard.text, caret);
        break;
    case EditKey::Home:
        keyboard.caret = 0;
        break;
    case EditKey::End:
        keyboard.caret = keyboard.text.size();
        break;
    case EditKey::Done:
        if (keyboard.multiLine) return Type("\n");
        // Closes first, so a handler can open the keyboard again without dismissing it.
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
