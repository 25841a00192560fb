#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "platform/objects/Ref.h"

class ClickableItem;

// The fingers, the mouse and the back key of the current world. The window or a test reports what the player does with
// them, which takes effect at the start of the next frame. A press and its release never take effect in the same frame,
// so code that checks once a frame misses no tap.
//
//     Touch::Press(0, -461);
//     world.Step();
namespace Touch {

constexpr int Mouse = 0; // the mouse counts as a finger; real fingers have other numbers, and can't hover

// Positions are in units from the middle of the screen, y up: the same in a window of any size.
void Press(float x, float y, int finger = Mouse);
void Move(float x, float y, int finger = Mouse);
void Release(int finger = Mouse);
void Tap(float x, float y, int finger = Mouse); // presses and releases
// The back key of a phone, Escape on a keyboard.
void PressBack();
// Turns the mouse wheel; up is positive. A touchpad turns it by fractions of a notch.
void TurnWheel(float notches);

// What the mouse does, or the finger that went down first. The position is in pixels from the lower left corner of the
// screen, as `Camera` takes it.
bool IsHeld();
bool WasPressed();  // in this frame
bool WasReleased(); // in this frame
Vector2 GetPosition();

bool WasBackPressed(); // in this frame
bool WasWheelTurned(); // in this frame

// A finger went down on the item, or on none (null).
Event<ClickableItem*>& OnPress();
// Raised in every frame, after all touches of the frame have taken effect.
Event<>& OnInputUpdate();

// Returns the item that a finger at that position, in pixels of the screen, would touch now, or null.
ClickableItem* FindItem(Vector2 position);

} // namespace Touch
