#include "platform/drawing/TextLayout.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

TextLayout MakeLayout(std::string_view text, float wrapWidth = 0)
{
    return {text, {.size = 40, .wrapWidth = wrapWidth}};
}

} // namespace

TEST(TextLayout, BreaksLines)
{
    const float twoWords = MakeLayout("one two").lastLineWidth;
    const struct {
        std::string_view text;
        float wrapWidth;
        std::string_view lines;
    } cases[] = {
        {"", 0, ""},
        {"one two three", 0, "one two three"},
        {"one\ntwo\n", 0, "one\ntwo\n"},
        {"one two three", twoWords + 1, "one two\nthree"},
        {"one two three", twoWords - 1, "one\ntwo\nthree"},
        {"one two three", 1, "o\nn\ne\nt\nw\no\nt\nh\nr\ne\ne"},
        {"^CFF0000FFone ^C00FF00FFtwo three", twoWords + 1, "one two\nthree"},
        {"^C12 is no colour, ^CGGGGGGGG neither", 0, "^C12 is no colour, ^CGGGGGGGG neither"},
        {"Öl Öl", MakeLayout("Öl").lastLineWidth + 1, "Öl\nÖl"},
        {"i MMMM", MakeLayout("MMM").lastLineWidth - 1, "i\nMM\nMM"}, // only a word longer than a line is broken
        {"10\u202F000\u00A0€", 1000, "10\u202F000\u00A0€"},           // spaces at which no line may end
        {"a\u200D\uFE0F\r\nb", 0, "a\nb"},                            // invisible characters are left out
    };
    for (const auto& [text, wrapWidth, lines] : cases) {
        const TextLayout layout = MakeLayout(text, wrapWidth);
        EXPECT_EQ(layout.lines, lines) << text << " in " << wrapWidth;
        EXPECT_EQ(layout.lineCount, 1 + std::ranges::count(lines, '\n')) << text;
        // A width of 1 is less than any letter has, and 0 means that lines aren't wrapped.
        if (wrapWidth > 1) EXPECT_LE(layout.bounds.Width(), wrapWidth) << text;
    }
}

TEST(TextLayout, HasTheSizeOfItsLinesAndItsAnchorAtTheOrigin)
{
    const TextLayout two = MakeLayout("wide line\nab");
    EXPECT_FLOAT_EQ(two.lastLineWidth, MakeLayout("ab").bounds.Width());
    EXPECT_FLOAT_EQ(two.bounds.Width(), MakeLayout("wide line").bounds.Width());
    EXPECT_FLOAT_EQ(two.bounds.Height(), 2 * 1.2f * 40); // a line is 1.2 times as high as the font size

    const TextLayout corner("ab", {.size = 40, .anchor = Anchor::LowerRight});
    EXPECT_FLOAT_EQ(corner.bounds.right, 0);
    EXPECT_FLOAT_EQ(corner.bounds.bottom, 0);
    EXPECT_LT(corner.letters[1].position.x, 0);
    // A capital, 0.73 of the font size high, is in the middle of its line. Its position is that of its lower edge.
    EXPECT_NEAR(MakeLayout("H").letters[0].position.y, -0.73f / 2 * 40, 0.01f);
}

TEST(TextLayout, ShowsEmojisAndABoxForUnknownCharacters)
{
    const auto glyph = [](std::string_view text) { return MakeLayout(text).letters.at(0).glyph; };
    EXPECT_NE(glyph("👍"), glyph("□"));
    EXPECT_EQ(glyph("ꙮ"), glyph("□"));
    EXPECT_EQ(MakeLayout("👍🏽❤️").letters.size(), 2u) << "a skin tone or a variant is shown as a letter of its own";
}

TEST(TextLayout, ShowsColoursAndDigitsOfEqualWidth)
{
    const TextLayout colored = MakeLayout("a^CFF000080b");
    EXPECT_EQ(colored.letters[0].color, Color());
    EXPECT_EQ(colored.letters[1].color, Color::Hex(0xFF0000).WithAlpha(128 / 255.0f));

    const TextStyle equalWidths{.size = 40, .evenDigits = true};
    EXPECT_FLOAT_EQ(TextLayout("111", equalWidths).lastLineWidth, TextLayout("888", equalWidths).lastLineWidth);
    EXPECT_LT(MakeLayout("111").lastLineWidth, MakeLayout("888").lastLineWidth);
}

TEST(TextMesh, RaisesOnRefreshWhenItsLayoutChanges)
{
    World world;
    TextMesh& text = SceneObject::Create("text").AddComponent<TextMesh>();
    std::vector<int> lineCounts; // at each event
    text.OnRefresh.Add(&text, [&](TextMesh& mesh) { lineCounts.push_back(mesh.GetLineCount()); });
    text.SetText("one two");
    text.SetText("one two");
    EXPECT_EQ(lineCounts, std::vector<int>{1});

    const float width = text.GetEstimatedBounds().Width();
    text.SetWrapWidth(width * 0.9f);
    EXPECT_EQ(lineCounts, (std::vector<int>{1, 2}));
    text.SetScale({0.8f, 0.8f, 1}); // makes the letters smaller, but not the wrap width
    EXPECT_EQ(text.GetLines(), "one two");
    EXPECT_FLOAT_EQ(text.GetEstimatedBounds().Width(), width * 0.8f);
    EXPECT_GT(text.GetEstimatedBounds("a longer text").Height(), text.GetEstimatedBounds().Height());
}
