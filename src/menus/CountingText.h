#pragma once

#include "platform/objects/Ref.h"
#include "platform/objects/Sequence.h"

#include <cstdint>

class TextMesh;

// Lets the number that a text shows run to another one, in even steps of whole numbers.
Sequence CountTo(Ref<TextMesh> text, int64_t amount, float duration = 0.5f, int steps = 5);
// What it shows now; 0 for a text that is no number.
int64_t NumberIn(const TextMesh& text);
