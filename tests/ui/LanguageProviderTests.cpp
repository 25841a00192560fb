/*
 * Checks how texts are looked up by key and how callbacks learn of a change of the language. The
 * fixture makes a provider and an `asker`, the object that callbacks belong to; `Load` feeds JSON
 * to the provider, and `RecordText` notes in `received` what each callback gets. The tests compare
 * that list and the log after one or several loads, and the last one tries the real language
 * files.
 */
#include "platform/files/Resources.h"
#include "platform/log/Log.h"
#include "ui/texts/LanguageProvider.h"

#include <gtest/gtest.h>

namespace {

struct LanguageProviderTest : testing::Test {
    World world;
    LanguageProvider& provider = SceneObject::Create("texts").AddComponent<LanguageProvider>();
    Component& asker = SceneObject::Create("asker").GetTransform();
    std::vector<std::string> received;

    LanguageProviderTest() { world.Step(); }
    // The result of `Parse` is used without a check, so the text must be valid JSON. Whether the
    // provider accepted it isn't reported.
    void Load(const char* json) { provider.SetUpFromJSON(*JsonValue::Parse(json)); }
    // Returns a callback that records the text that it gets, behind the name.
    LanguageCallback RecordText(std::string name = {})
    {
        // A callback gets a null pointer when its text is missing, which is recorded as "null" to
        // tell it from an empty text.
        return [this, name](const std::string* text) { received.push_back(name + (text ? *text : "null")); };
    }
    using Texts = std::vector<std::string>;
};

} // namespace

TEST_F(LanguageProviderTest, ReturnsTheKeyForAMissingText)
{
    Log::Capture log;
    EXPECT_EQ(LanguageProvider::GetNamedTextImmediate("a.b"), "*a.b*");
    // No language is loaded yet, so the callback is kept for the first load. Until then a missing
    // text isn't worth a message either; the log stays empty.
    EXPECT_EQ(LanguageProvider::GetNamedText("a.b", RecordText(), asker), "");
    EXPECT_EQ(received, Texts{}) << "the callback was called before any language was loaded";
    EXPECT_EQ(log.Lines(), Texts{});

    Load(
        R"({"one": [{"key": "a.b", "value": "old"}, {"key": "empty", "value": ""}], "two": [{"key": "a.b", "value": "new"}]})");
    EXPECT_EQ(received, Texts{"new"}) << "the last of two entries with the same key doesn't count";
    EXPECT_EQ(LanguageProvider::GetNamedTextImmediate("a.b"), "new");
    // An empty value is a text like any other: it is returned as it is, without asterisks or a
    // message.
    EXPECT_EQ(LanguageProvider::GetNamedTextImmediate("empty"), "");
    EXPECT_EQ(log.Lines(), Texts{});
    EXPECT_EQ(LanguageProvider::GetNamedTextImmediate("c"), "*c*");
    EXPECT_TRUE(log.Contains("[LanguageProvider] Could not find named text for key: c"));
    EXPECT_TRUE(LanguageProvider::NamedTextKeyExists("empty"));
    EXPECT_FALSE(LanguageProvider::NamedTextKeyExists("c"));
}

TEST_F(LanguageProviderTest, LaterLoadsCallTheFirstCallbackOfEachObject)
{
    Load(R"({"g": [{"key": "a", "value": "A"}, {"key": "b", "value": "B"}]})");
    Ref<SceneObject> other = SceneObject::Create("other");
    // A language is loaded now, so each callback is called at once, even the second one of the
    // same object.
    LanguageProvider::GetNamedText("a", RecordText("1:"), asker);
    LanguageProvider::GetNamedText("b", RecordText("2:"), asker);
    LanguageProvider::GetNamedText("b", RecordText("3:"), other->GetTransform());
    EXPECT_EQ(received, (Texts{"1:A", "2:B", "3:B"}));

    received.clear();
    Load(R"({"g": [{"key": "b", "value": "BB"}]})");
    EXPECT_EQ(received, (Texts{"1:null", "3:BB"})); // "a" is gone, and "2:" was the second callback of its object

    received.clear();
    other->Destroy();
    Load(R"({"g": []})");
    EXPECT_EQ(received, Texts{"1:null"}) << "the callback of a destroyed object was called";

    received.clear();
    // Both objects must outlive the change of the scene. Otherwise the silence checked below could
    // come from a destroyed object instead of a dropped callback.
    provider.GetObject().KeepAcrossScenes();
    asker.GetObject().KeepAcrossScenes();
    Scenes::OnLoaded()("Main"); // as after a change of the scene
    Load(R"({"g": []})");
    EXPECT_EQ(received, Texts{}) << "a callback of the previous scene was called";
}

TEST_F(LanguageProviderTest, StopsLoadingAtABadEntry)
{
    Load(R"({"g": [{"key": "a", "value": "A"}]})");
    int changes = 0;
    // Added after the first load, so `changes` counts only the damaged one.
    provider.OnLanguageChanged.Add(&provider, [&] { ++changes; });
    Log::Capture log;
    // Entries are taken in order up to the one without a value, g[1] counted from 0: "b" stays,
    // "d" is never reached, and no change is announced.
    Load(R"({"g": [{"key": "b", "value": "B"}, {"key": "c"}, {"key": "d", "value": "D"}]})");
    EXPECT_EQ(changes, 0) << "the damaged file counts as loaded";
    EXPECT_EQ(LanguageProvider::GetNamedTextImmediate("b"), "B");
    EXPECT_FALSE(LanguageProvider::NamedTextKeyExists("d"));
    EXPECT_TRUE(log.Contains("g[1]")) << "the error doesn't name the entry without a value";
}

TEST_F(LanguageProviderTest, EveryLanguageFileLoads)
{
    for (const char* language : {"en", "sv", "fr", "de", "it", "es"}) {
        const auto file = Resources::Load(std::string("texts/") + language + ".json");
        // Ends the test, since the next line would use a null pointer if the file were missing.
        ASSERT_TRUE(file) << language;
        const auto json = JsonValue::Parse(file->Text());
        ASSERT_TRUE(json && provider.SetUpFromJSON(*json)) << language;
        // Each language is named in its own words, so this text is the same in all six files.
        EXPECT_EQ(LanguageProvider::GetNamedTextImmediate("ui.language.sv"), "Svenska") << language;
    }
}
