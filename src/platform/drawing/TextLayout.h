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
    float size = 32;     // capitals are 0.73 of it high
    Vector2 scale{1, 1}; // of the letters; the wrap width stays
    Anchor anchor = Anchor::MiddleCenter;
    float wrapWidth = 0;     // 0: lines end only at "\n"
    float lineHeight = 1.2f; // of the size
    float letterSpacing = 0; // in units
    bool evenDigits = false; // every digit in a cell of one width, for counting numbers

    bool operator==(const TextStyle&) const = default;
};

// Where the letters of a text stand. "^C" and eight hex digits (red, green, blue, alpha) inside the text colour what
// follows, to the end of the text.
struct TextLayout {
    struct Letter {
        uint32_t glyph = 0; // in `Font`
        Vector2 position;   // on the baseline
        Color color;
        bool hasOwnColor = false; // from a colour code
    };

    std::vector<Letter> letters; // without spaces
    std::string lines;           // the text as it is shown: no colour codes, "\n" between lines
    int lineCount = 0;
    bool cutsWord = false; // a word is too long for a line
    float lastLineWidth = 0;
    Rect bounds; // width of the widest line, height of all lines

    TextLayout() = default;
    TextLayout(std::string_view text, const TextStyle& style);
};
