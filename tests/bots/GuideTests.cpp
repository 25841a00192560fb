/*
 * Shows the guide of the menus in a small world and checks his speech, his highlights and the
 * phrases that bots say. The fixture makes the guide and the services for texts and languages. The
 * tests then call the guide directly, and read the results from the scene by the paths of its
 * objects.
 */
#include "platform/drawing/TextMesh.h"
#include "platform/objects/World.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinHost.h"
#include "services/bots/AIBehaviour.h"
#include "tests/support/AuthoredFiles.h"
#include "ui/shades/TutorialTiler.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/texts/LanguageSelection.h"

#include <gtest/gtest.h>

namespace {

// The guide who welcomes new players to the menus. His class and his object call him the tiler.
class Guide : public testing::Test {
protected:
    // The members are initialised before this body runs, so the guide already exists when the
    // services are added.
    Guide()
    {
        SceneObject& systems = SceneObject::Create("systems");
        systems.AddComponent<KestrinHost>();
        systems.AddComponent<LanguageProvider>();
        systems.AddComponent<LanguageSelection>();
        SetLanguage(Language::en);
        AuthoredFiles::Make("menu_cameras");
        AuthoredFiles::Make("dimmer_menu");
        // Lets one frame pass with all objects in place before a test begins.
        world.Step();
    }
    static void SetLanguage(Language language)
    {
        // The language must be set first, because the second call chooses the file of texts by it.
        LanguageSelection::SetAppLanguage(language);
        LanguageSelection::SetLocaliseFileFromLanguage();
    }
    std::string GetSpeech() const
    {
        return Scenes::Find("tutorial_guide/tiler/all/speech/text")->GetComponent<TextMesh>()->GetText();
    }
    static bool IsShown(std::string_view part)
    {
        return Scenes::Find("tutorial_guide/" + std::string(part))->IsActive();
    }

    // Declared before `guide`, so that the world exists when the guide is made and outlives the
    // reference to him.
    World world;
    TutorialTiler& guide = *AuthoredFiles::Make("tutorial_guide").GetComponent<TutorialTiler>();
};

} // namespace

TEST_F(Guide, WelcomesInTheLanguageThatThePlayerChooses)
{
    EXPECT_FALSE(IsShown("tiler"));
    guide.ShowTiler("tutorial.main_menu", /*position=*/{-90, 430, 0});
    EXPECT_TRUE(IsShown("tiler"));
    EXPECT_TRUE(IsShown("languages"));
    EXPECT_TRUE(GetSpeech().starts_with("Welcome"));
    // `ShowTiler` isn't called again: the text that is already shown must change by itself.
    SetLanguage(Language::fr);
    EXPECT_TRUE(GetSpeech().starts_with("Bienvenue"));
}

TEST_F(Guide, HighlightsObjectsUntilTheShadeIsTapped)
{
    SceneObject& quest = SceneObject::Create("quest");
    TutorialTiler::Objects highlighted{quest}; // the guide will add himself
    constexpr int ClosableAfterTime = 2;       // seconds
    // The first tap comes after 1 second and must be ignored. The second comes after 2.1 seconds,
    // just past the limit, and must close the guide.
    guide.ShowTilerWithDimmer(highlighted, "Look!", /*closeWithShade=*/true, /*position=*/{0, 0, 0}, ClosableAfterTime);
    EXPECT_EQ(highlighted.size(), 2u) << "the guide isn't highlighted, too";
    EXPECT_EQ(quest.GetLayer(), "_MaskedUI");
    auto& shade = *Scenes::Find("dimmer_menu/ui")->GetComponent<ClickableItem>();
    world.Run(1);
    shade.OnClick();
    EXPECT_TRUE(IsShown("tiler")) << "the guide has closed before anybody could read the text";
    world.Run(1.1);
    shade.OnClick();
    // Leaves time for closing, after which the highlighted object must be back on its former
    // layer.
    world.Run(1);
    EXPECT_FALSE(IsShown("tiler"));
    EXPECT_EQ(quest.GetLayer(), "Default");
}

TEST_F(Guide, PhrasesOfBotsExistAndFitTheirBubble)
{
    constexpr Vector2 LargestText(565, 80); // a larger bubble would cover the board
    // Measures with the text of the real bubble, so that its own settings apply to the estimate.
    auto& bubble = SceneObject::Instantiate("emote_bubble_below").GetComponentInChildren<TextMesh>()->GetObject();
    auto& text = *bubble.GetComponent<TextMesh>();
    for (const Language language :
         {Language::en, Language::sv, Language::fr, Language::de, Language::it, Language::es}) {
        // Must come before the texts are looked up, as they depend on the current language.
        SetLanguage(language);
        // Reads the folder instead of a list of names, so a new bot is checked without a change
        // here. The file's name without its extension is the bot's name.
        for (const auto& entry : std::filesystem::directory_iterator(Resources::Folder() / "bots")) {
            if (!entry.is_regular_file()) continue;
            const auto bot = AIBehaviour::Load(entry.path().stem().string());
            for (const AIEvent& event : bot->m_AiEvents)
                for (const AIAction& action : event.m_actions) {
                    // Only for emotes is the string value taken as the key of a text.
                    if (action.m_actionType != AIScript::Actions::SendEmote) continue;
                    EXPECT_TRUE(LanguageProvider::NamedTextKeyExists(action.m_stringValue))
                        << "there is no text " << action.m_stringValue;
                    text.SetText(LanguageProvider::GetNamedTextImmediate(action.m_stringValue));
                    const Vector2 size = text.GetEstimatedBounds().Size();
                    // Both sides must be strictly smaller: a text exactly 565 wide fails.
                    EXPECT_TRUE(size.x < LargestText.x && size.y < LargestText.y)
                        << "too long in " << NameOf(language) << ": " << text.GetText();
                }
        }
    }
}
