#pragma once

#include "platform/drawing/Anchor.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

enum class FontWeight { SemiBold, Bold, ExtraBold };
ENUMERATORS(FontWeight, SemiBold, Bold, ExtraBold)

struct TextStyle {
    FontWeight weight = FontWeight::Bold;
    float size = 32;     // the font size, in units; a capital is 0.73 of that high
    Vector2 scale{1, 1}; // of the letters, but not of the wrap width
    Anchor anchor = Anchor::MiddleCenter;
    float wrapWidth = 0;     // 0: lines end only at "\n"
    float lineHeight = 1.2f; // times the size
    float letterSpacing = 0; // in units
    bool evenDigits = false; // all digits take up the same width, so that a counting number doesn't tremble

    bool operator==(const TextStyle&) const = default;
};

// The positions of a text's letters. A colour code in the text, "^C" and eight hex digits (red, green, blue, alpha),
// colours all that follows.
struct TextLayout {
    struct Letter {
        uint32_t glyph = 0; // its index in `Font`
        Vector2 position;   // of the pen: at the letter's left, on the baseline
        Color color;
        bool hasOwnColor = false; // from a colour code
    };

    std::vector<Letter> letters; // without spaces
    std::string lines; // the text as it is shown, without colour codes, and with "\n" after each line but the last
    int lineCount = 0;
    bool cutsWord = false; // a word is too long for one line, and goes on in the next
    float lastLineWidth = 0;
    Rect bounds; // width of the widest line, height of all lines

    TextLayout() = default;
    TextLayout(std::string_view text, const TextStyle& style);
};
