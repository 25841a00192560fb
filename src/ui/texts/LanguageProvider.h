#pragma once

#include "platform/json/JsonValue.h"
#include "platform/objects/Singleton.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

// `text` is null if the selected language lacks it.
using LanguageCallback = std::function<void(const std::string* text)>;

// The texts of the selected language, by key. Texts stand in assets/texts/LANGUAGE/ROOM.json: {"alert.ok": "OK"}.
class LanguageProvider : public Singleton<LanguageProvider> {
public:
    // Raised when the texts of a language have been loaded.
    Event<> OnLanguageChanged;

    // Returns the text, or the key in asterisks, "*alert.ok*", if there is none or no language has been loaded yet.
    static std::string GetNamedTextImmediate(std::string_view key);
    // Returns the text and passes it to `callback`, which is called again whenever a language is loaded, until `asker`
    // is destroyed or the scene changes. Only the first callback of each scene object is called again. Before the first
    // load, the result is empty and nothing is called yet.
    static std::string GetNamedText(std::string_view key, LanguageCallback callback, Component& asker);
    static void RemoveCallback(int32_t instanceId); // of the asker's scene object
    static bool NamedTextKeyExists(std::string_view key);

    // Replaces all texts by those of a language file: {"group": [{"key": "alert.ok", "value": "OK"}]}. Stops at an
    // entry without key or value, and returns false; the texts before that entry are kept.
    bool SetUpFromJSON(const JsonValue& root);

protected:
    void OnStart() override;

private:
    struct TextHash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    struct RegisteredCallback {
        std::string key;
        LanguageCallback callback;
        Ref<Component> asker;
    };

    const std::string* Find(std::string_view key) const;
    void CallCallbacks();
    void RenewCallbacks(const std::string& scene);

    // Shows keys in place of texts. A text that follows the language is replaced only if it is empty.
    bool m_languageTesting = false;
    std::unordered_map<std::string, std::string, TextHash, std::equal_to<>> m_languageDb;
    bool m_isLoaded = false;
    std::map<int32_t, RegisteredCallback> m_callbackList; // by the asking scene object's instance id
    PUBLISH(LanguageProvider, Singleton<LanguageProvider>, m_languageTesting)
};
