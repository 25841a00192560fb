/*
 * Checks upper-casing beyond ASCII and how placeholders are filled with values or plural forms.
 */
#include "platform/text/Text.h"

#include <gtest/gtest.h>

TEST(Text, ConvertsToUpperCaseAndFillsPlaceholders)
{
    EXPECT_EQ(ToUpperCase("größe, déjà vu, åäö"), "GRÖSSE, DÉJÀ VU, ÅÄÖ");
    // Only two values are given, so {2} stays as it is, like the malformed {x} and {.
    EXPECT_EQ(FillText("{1} of {0}, {2} {x}{", {"5", "2"}), "2 of 5, {2} {x}{");
    constexpr std::string_view Plural = "{1}: {0:day;days}";
    EXPECT_EQ(FillText(Plural, {"1", "Ends in"}), "Ends in: 1 day");
    EXPECT_EQ(FillText(Plural, {"-1", "Lost"}), "Lost: -1 day");
    EXPECT_EQ(FillText(Plural, {"0", "Ends in"}), "Ends in: 0 days");
    constexpr const char* Invalid = "{0:day} {1:day;days} {:a;b} {0";
    EXPECT_EQ(FillText(Invalid, {"1"}), Invalid) << "an invalid placeholder was filled";
}
