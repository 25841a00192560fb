/*
 * Checks how the game chooses, shows and changes its language: from the device's locale, from the
 * picker in the settings, and from the preferences. The fixture writes a small scene and its
 * templates as files, loads them through `Scenes`, and reads the outcome from the picker's label
 * and from `LanguageSelection`. Where a test needs a certain device locale, it sets it before it
 * loads the scene or makes the object. `LanguageSelectionTable`, which finds language names by
 * rules of its own, is tested alone first and then compared with `LanguageSelection`.
 */
#include "platform/device/RecordingDevice.h"
#include "platform/drawing/TextMesh.h"
#include "platform/files/Preferences.h"
#include "platform/objects/World.h"
#include "tests/support/AuthoredFiles.h"
#include "ui/navigation/ViewController.h"
#include "ui/texts/LanguagePicker.h"
#include "ui/texts/LanguageSelection.h"
#include "ui/toolbox/LanguageButtonMenu.h"
#include "ui/toolbox/LanguageSelectionTable.h"

namespace {

struct LanguageTest : testing::Test {
    // The picker steps in the order of `m_localeList`. In the table, the loose entry for "en"
    // stands before the specific one on purpose: this shows that a specific match wins whatever
    // the order.
    AuthoredFiles files{
        {"scenes/Menu.json", R"({"templates": ["texts", "settings"]})"},
        {"templates/texts.json", R"({"components": [{"type": "LanguageProvider"}, {"type": "LanguageSelection"}]})"},
        {"templates/settings.json",
         R"({"components": [{"type": "ViewController"}, {"type": "LanguagePicker", "m_localeList": ["en", "sv", "de"],
            "m_nextButton": "next", "m_previousButton": "previous", "m_localeLabel": "name", "m_settings": ".",
            "m_spinner": "spinner"}],
            "children": [{"name": "next", "components": [{"type": "ClickableItem"}]},
            {"name": "previous", "components": [{"type": "ClickableItem"}]},
            {"name": "name", "components": [{"type": "TextMesh"}]}, {"name": "spinner"},
            {"name": "german", "components": [{"type": "LanguageButtonMenu", "m_language": "de"}]}]})"},
        {"templates/table.json",
         R"({"components": [{"type": "LanguageSelectionTable", "m_languageSelections": [
            {"m_systemLanguage": "en", "m_languagePostfix": "loose"},
            {"m_systemLanguage": "en", "m_localeString": "engb", "m_languagePostfix": "british"},
            {"m_systemLanguage": "da", "m_localeString": "dadk", "m_languagePostfix": "danish", "m_specificOnly": true}
            ]}]})"},
    };
    World world;

    // Runs the world after the load, so that the scene's objects are there when a test looks them
    // up.
    void LoadMenu()
    {
        Scenes::Load("Menu");
        world.Run(0.1);
    }
    static std::string ShownLanguage() { return Scenes::Find("settings/name")->GetComponent<TextMesh>()->GetText(); }
};

} // namespace

// The list is circular: from en, the first of en, sv and de, a step back gives de, and a step
// forward from there gives en again.
TEST_F(LanguageTest, ThePickerStepsThroughTheLanguagesAndReloadsTheScene)
{
    LoadMenu();
    Ref<LanguagePicker> picker = Scenes::FindComponent<LanguagePicker>();
    const Ref<ViewController> settings = picker->GetComponent<ViewController>();
    EXPECT_EQ(ShownLanguage(), "English");
    picker->PreviousClicked();
    EXPECT_EQ(ShownLanguage(), "Deutsch");
    EXPECT_EQ(LanguageSelection::GetAppLanguage(), Language::de);
    picker->NextClicked();
    EXPECT_EQ(ShownLanguage(), "English");
    settings->TriggerOnWillHide(); // the scene is reloaded only when the settings close
    world.Step();
    // A `Ref` turns false once its object is destroyed, which is how a reload is noticed here. The
    // clicks went from en to de and back to en, so there was nothing to reload for.
    EXPECT_TRUE(picker) << "the scene was reloaded for the same language";

    // The language is changed elsewhere, as by a tap on the button "german".
    LanguageSelection::SetAppLanguage(Scenes::FindComponent<LanguageButtonMenu>()->GetLocale());
    LanguageSelection::SetLocaliseFileFromLanguage();
    EXPECT_EQ(ShownLanguage(), "Deutsch") << "the picker doesn't follow";
    picker->NextClicked(); // back to English

    // The settings now open with en and close with sv, so this time the language differs and a
    // reload must follow.
    settings->TriggerOnWillShow();
    picker->NextClicked();
    settings->TriggerOnWillHide();
    // This must be checked before the world runs on, because the reload replaces the spinner with
    // the rest of the scene.
    EXPECT_TRUE(Scenes::Find("settings/spinner")->IsActive());
    world.Run(0.1);
    EXPECT_FALSE(picker) << "the scene wasn't reloaded for the new language";
    EXPECT_EQ(ShownLanguage(), "Svenska");
}

TEST_F(LanguageTest, TextsThatOutliveTheirSceneStillFollowTheLanguage)
{
    files.Write("scenes/Other.json", R"({"templates": []})");
    files.Write("templates/yes.json", R"({"components": [{"type": "TextMesh"},
        {"type": "LocalisedTextMesh", "m_key": "alert.yes"}]})");
    LoadMenu();
    SceneObject& texts = *Scenes::Find("texts");
    // The components that provide the texts are on this object. Keeping it also keeps its child
    // `yes`, while the rest of the menu goes with its scene.
    texts.KeepAcrossScenes();
    SceneObject& yes = AuthoredFiles::Make("yes");
    yes.SetParent(&texts);
    world.Step();
    Scenes::Load("Other");
    world.Run(0.1);
    LanguageSelection::SetAppLanguage(Language::fr);
    LanguageSelection::SetLocaliseFileFromLanguage();
    EXPECT_EQ(yes.GetComponent<TextMesh>()->GetText(), "Oui");
}

TEST_F(LanguageTest, ThePickerKeepsALanguageThatItDoesntOffer)
{
    // The picker offers only en, sv and de. For fr its label shows English, but that must not
    // overwrite the language in use.
    RecordingDevice::Current().locale = "fr_CA";
    LoadMenu();
    EXPECT_EQ(ShownLanguage(), "English");
    EXPECT_EQ(LanguageSelection::GetAppLanguage(), Language::fr);
}

TEST_F(LanguageTest, FindsTheLanguageForALocale)
{
    // Neither case nor separator counts, so en_GB and en-GB both match "engb". No specific entry
    // fits en_US, so the one without `m_localeString` is taken.
    const auto& table = *AuthoredFiles::Make("table").GetComponent<LanguageSelectionTable>();
    EXPECT_EQ(table.GetLanguageFor("en", "en_GB"), "british");
    EXPECT_EQ(table.GetLanguageFor("en", "en-GB"), "british");
    EXPECT_EQ(table.GetLanguageFor("en", "en_US"), "loose");
    EXPECT_EQ(table.GetLanguageFor("da", "da_GL"), ""); // the table has Danish for Denmark only
    EXPECT_EQ(table.GetLanguageFor("da", ""), "");

    // Either the language or the country is enough. If they differ, the first of sv, fr, de, it and es counts.
    for (const auto& [locale, language] :
         {std::pair{"fi_SE", Language::sv}, {"sv_FI", Language::sv}, {"pt_BR", Language::en}, {"de_FR", Language::fr}})
        EXPECT_EQ(LanguageSelection::GetLanguageFromString(locale), language) << locale;
    // A stored value that isn't a known code gives en. Codes are case-sensitive, so "SV" isn't
    // read as sv.
    for (const char* damaged : {"Swedish", "1", "SV"}) {
        Preferences::Current().Set("appLanguage", damaged);
        EXPECT_EQ(LanguageSelection::GetAppLanguage(), Language::en) << damaged;
    }
}

// The text on the very first screen must be in the language in which the game then starts.
TEST(PreLoadLanguageText, HasTheLanguageInWhichTheGameStarts)
{
    for (const char* locale :
         {"en_US", "sv_SE", "sv_FI", "en_SE", "fr_CA", "de_AT", "it_CH", "es_MX", "ca_ES", "pt_BR"}) {
        // Each locale gets its own world, so that no language chosen for one is carried over to
        // the next.
        World world;
        RecordingDevice::Current().locale = locale;
        const SceneObject& line = SceneObject::Instantiate("preload_line");
        world.Step();
        const auto& table = *line.GetComponent<LanguageSelectionTable>();
        const std::string language = table.GetLanguageForCurrentSystemLocale();
        // The table returns an empty name when nothing in it fits the locale, which counts as
        // English here. So for pt_BR both sides must come to "en".
        EXPECT_EQ(language.empty() ? "en" : language, NameOf(LanguageSelection::GetLanguageFromString(locale)))
            << locale;
        EXPECT_NE(line.GetComponent<TextMesh>()->GetText(), "") << locale;
    }
}
