/*
 * Animates a number by reading it back from the text and rewriting it in steps.
 */
#include "menus/CountingText.h"

#include "platform/drawing/TextMesh.h"

#include <cstdlib>
#include <string>

int64_t NumberIn(const TextMesh& text) { return std::strtoll(text.GetText().c_str(), nullptr, 10); }

Sequence CountTo(Ref<TextMesh> text, int64_t amount, float duration, int steps)
{
    int64_t shown = NumberIn(*text);
    // From 10 to 22 in 5 steps, this is 2: the text shows 12 to 20, then 22.
    const int64_t step = (amount - shown) / steps;
    for (int i = 0; i < steps; ++i) {
        text->SetText(std::to_string(shown += step));
        co_await Seconds(duration / static_cast<float>(steps));
        if (!text) co_return; // destroyed meanwhile
    }
    text->SetText(std::to_string(amount)); // exactly; the steps were rounded
}
