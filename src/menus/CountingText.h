#pragma once

#include "platform/objects/Ref.h"
#include "platform/objects/Sequence.h"

#include <cstdint>

class TextMesh;

// Counts from the number that a text shows up or down to `amount`, in even steps of whole numbers. `duration` is in
// seconds.
Sequence CountTo(Ref<TextMesh> text, int64_t amount, float duration = 0.5f, int steps = 5);
// The number that the text shows now; 0 if it isn't a number.
int64_t NumberIn(const TextMesh& text);
