/*
 * Goes once through `LanguageNames` and looks up each name in several separately kept lists, from
 * the string conversion to the tutorial's tiles. The templates and the tutorial are loaded before
 * the loop. A failed expectation doesn't stop the loop, so one run reports the gaps of several
 * languages.
 */
#include "helpcentre/CultureName.h"
#include "services/bots/AIBehaviour.h"
#include "tests/support/MatchOfTest.h"
#include "ui/texts/LanguageSelection.h"
#include "ui/toolbox/LanguageSelectionTable.h"
#include "words/LoadBoardLanguage.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace CultureName = ZelCenterTool::CultureName;

// The game reports no error if one of these lists lacks a language: it then speaks English there, or the guide has no
// letters.
TEST(Languages, AreCompleteInAllListsOfLanguages)
{
    World world;
    const MatchOfTest match;
    const auto& boards = *match.table.GetComponent<LoadBoardLanguage>();
    const auto& firstLine = *SceneObject::Instantiate("preload_line").GetComponent<LanguageSelectionTable>();
    const auto guide = AIBehaviour::Load("tutorial");
    for (const std::string_view name : LanguageNames) {
        // Serves both the tile bag and the actions, since the entries of both carry `m_language`.
        const auto isOf = [name](const auto& entry) { return NameOf(entry.m_language) == name; };
        // A lookup may answer with a different language instead of failing, so the name that comes
        // back is compared with the one asked for.
        EXPECT_EQ(NameOf(LanguageSelection::GetLanguageFromString(name)), name) << "in LanguageSelection.cpp";
        EXPECT_EQ(firstLine.GetLanguageFor(name, name), name) << "in the template preload_line";
        EXPECT_TRUE(CultureName::GetCultureName(CultureName::GetLanguage(name)).starts_with(name))
            << name << " in helpcentre/CultureName.cpp";
        EXPECT_EQ(NameOf(boards.GetBoardLanguageSettings(name)->GetLanguage()), name)
            << "in m_languageSettings of the template match_table";
        EXPECT_TRUE(std::ranges::any_of(guide->m_tileBag, isOf)) << name << " in m_tileBag of bots/tutorial.json";
        // An action with no localised tiles passes for any language, but one that has some needs
        // an entry for each name.
        for (const AIEvent& event : guide->m_AiEvents)
            for (const AIAction& action : event.m_actions)
                EXPECT_TRUE(action.m_localicedTiles.empty() || std::ranges::any_of(action.m_localicedTiles, isOf))
                    << name << " in \"" << event.m_description << "\" of bots/tutorial.json";
    }
}
