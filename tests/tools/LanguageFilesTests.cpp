#include "platform/objects/Scenes.h"
#include "platform/text/Guid.h"
#include "tools/texts/LanguageFiles.h"

#include <gtest/gtest.h>

TEST(LanguageFiles, AreJoinedAndReportMissingTextsAndFaults)
{
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    const auto write = [&](const char* path, const char* text) {
        std::filesystem::create_directories((folder / path).parent_path());
        std::ofstream(folder / path) << text;
    };
    write("en/alert.json", R"({"alert.ok": "It\u2019s\\nOK"})");
    write("en/match.json", R"({"match.turn": "Your turn"})");
    write("sv/alert.json", R"({"alert.ok": "OK"})");
    write("sv/match.json", R"({"match.turn": "Din tur"})");
    LanguageFiles languages(folder);
    EXPECT_EQ(languages.faults, std::vector<std::string>{});
    EXPECT_EQ(languages.untranslated, std::vector<std::string>{});
    // The curly apostrophe has become a straight one. The backslash and the "n" behind it have become a line end, which
    // JSON writes as \n.
    EXPECT_EQ(languages.files["en"], R"({"alert":[{"key":"alert.ok","value":"It's\nOK"}],)"
                                     R"("match":[{"key":"match.turn","value":"Your turn"}]})");

    // Now "match.turn" is missing in Swedish, and there is a fault in each of three files.
    write("en/cut.json", "{");
    write("en/menu.json", R"({"menu.left": "{1} of {0:day;days}"})");
    write("sv/match.json", R"({"alert.ok": "OK"})");
    write("sv/menu.json", R"({"menu.left": "{0:dag;dagar}"})");
    languages = LanguageFiles(folder);
    EXPECT_EQ(languages.untranslated, std::vector<std::string>{"sv/match.json lacks the text \"match.turn\""});
    const std::vector<std::string>& faults = languages.faults;
    ASSERT_EQ(faults.size(), 3u);
    EXPECT_TRUE(faults[0].starts_with("en/cut.json: "));
    EXPECT_EQ(faults[1], "sv/match.json: \"alert.ok\" is in alert.json, too");
    EXPECT_EQ(faults[2], "sv/menu.json: \"menu.left\" lacks the {1} that other languages have");
    std::filesystem::remove_all(folder);
}

TEST(LanguageFiles, ReportTooLongLinesAndReplacedWords)
{
    const TextRules rules(*JsonValue::Parse(R"({"replaced": {"es": {"cog(er|e)\\b": "tomar", "árbol": "planta"}},
        "places": [{"place": "a button", "holds": 7, "keys": ["*.button"]}, {"holds": 1, "keys": ["*"]}]})"));
    using Faults = std::vector<std::string>;
    // "cogen" is another word than "coge", and "10 días" has just the 7 characters that a button holds.
    // The second place, which holds only 1, doesn't count, as the first one fits the key already.
    EXPECT_EQ(rules.FaultsOf("es", "ui.button", "cogen\n{0:día;días}"), Faults{});
    EXPECT_EQ(rules.FaultsOf("es", "ui.button", "Los Árboles").size(), 2u); // too long, and a replaced word
    EXPECT_EQ(rules.FaultsOf("es", "ui.button", "¿Coge?"), Faults{R"(says "Coge": the game's word is "tomar")"});
}
