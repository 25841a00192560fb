#include "platform/text/Text.h"

#include <gtest/gtest.h>

TEST(Text, UpperCaseAndFormats)
{
    EXPECT_EQ(ToUpperCase("größe, déjà vu, åäö"), "GRÖSSE, DÉJÀ VU, ÅÄÖ");
    EXPECT_EQ(FillText("{1} of {0}, {2} {x}{", {"5", "2"}), "2 of 5, {2} {x}{");
}
