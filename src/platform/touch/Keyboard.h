#pragma once

#include "platform/objects/Event.h"

#include <cstddef>
#include <string>
#include <string_view>

enum class EditKey { Backspace, Delete, Left, Right, Home, End, Done, Dismiss };

// Typing into one text at a time: opened for a text field, it takes what the player types until it is closed. On a
// phone the on-screen keyboard stands behind it, on a desktop the real one. The back key closes it first.
namespace Keyboard {

// Takes the place of one that is open, which is dismissed.
void Open(std::string_view text, bool multiLine = false);
void Close();
bool IsOpen();

const std::string& GetText();
// Also moves the caret to its end. Raises no event.
void SetText(std::string_view text);
// In bytes of the text, always between two characters.
size_t GetCaret();
void SetCaret(size_t caret);

// What the on-screen keyboard covers, in the screen's pixels from below; 0 where there is none.
float GetHeight();

Event<const std::string&>& OnChange(); // the whole text, after every change by the player
Event<>& OnDone();                     // confirmed; the keyboard is closed by then
Event<>& OnDismissed();                // closed by the player without confirming

// Called by the window, or by a test; these do nothing while it is closed.
void Type(std::string_view text);
void Paste(std::string_view text); // from any program; a field of one line gets spaces for line ends
void Press(EditKey key);
void SetHeight(float height);

} // namespace Keyboard
