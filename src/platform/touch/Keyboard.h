#pragma once

#include "platform/objects/Event.h"

#include <cstddef>
#include <string>
#include <string_view>

enum class EditKey { Backspace, Delete, Left, Right, Home, End, Done, Dismiss };

// Lets the player type a text, with the on-screen keyboard of a phone or the real one of a desktop. A text field opens
// the keyboard with its text. Until the keyboard is closed, all that the player types changes this text. The back key
// closes an open keyboard, and then does nothing else.
namespace Keyboard {

// If the keyboard is already open, dismisses it first, with the event `OnDismissed`.
void Open(std::string_view text, bool multiLine = false);
void Close(); // raises no event
bool IsOpen();

const std::string& GetText();
// Replaces the text, and moves the caret to its end. Raises no event.
void SetText(std::string_view text);
// The caret's offset in the text, in bytes. It is always between two characters.
size_t GetCaret();
void SetCaret(size_t caret); // an offset within a character is moved to its beginning

// How much the open on-screen keyboard covers of the screen's lower part, in pixels; 0 if there is none.
float GetHeight();

Event<const std::string&>& OnChange(); // the whole text, after every change by the player
Event<>& OnDone();                     // the player has confirmed the text; the keyboard is closed already
Event<>& OnDismissed();                // the player has closed the keyboard without confirming

// The window or a test calls these for what the player does. While the keyboard is closed, they change no text.
void Type(std::string_view text);
void Paste(std::string_view text); // in a text of one line, line ends become spaces
void Press(EditKey key);           // in a text of several lines, `Done` begins a new line
void SetHeight(float height);

} // namespace Keyboard
