#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "platform/objects/Ref.h"

class ClickableItem;

// Fingers, the mouse and the back key of the current world. The window feeds them, and so do tests; what came since the
// last frame takes effect at the start of the next one. A press and its release never fall into one frame, so code that
// checks once a frame misses no tap.
//
//     Touch::Press(0, -461);
//     world.Step();
namespace Touch {

constexpr int Mouse = 0; // fingers have other numbers; only the mouse can hover

// Where on the screen, in design pixels from its middle, y up, whatever the size of the window.
void Press(float x, float y, int finger = Mouse);
void Move(float x, float y, int finger = Mouse);
void Release(int finger = Mouse);
// Press and release.
void Tap(float x, float y, int finger = Mouse);
// The back key of a phone, Escape on a keyboard.
void PressBack();
// The mouse's wheel, by so many notches; up is positive. A touchpad sends parts of them.
void TurnWheel(float notches);

// The mouse or the finger that came first. Its position is in the screen's pixels from the lower left corner, as the
// cameras take it.
bool IsHeld();
bool WasPressed();  // in this frame
bool WasReleased(); // in this frame
Vector2 GetPosition();
bool WasBackPressed(); // in this frame
bool WasWheelTurned(); // in this frame

// Any finger went down, on that item or on none.
Event<ClickableItem*>& OnPress();
// Once a frame, after all touches of the frame.
Event<>& OnInputUpdate();

// What a finger at that position touches now; null for nothing.
ClickableItem* FindItem(Vector2 position);

} // namespace Touch
