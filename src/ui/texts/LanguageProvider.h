#pragma once

#include "platform/json/JsonValue.h"
#include "platform/objects/Singleton.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

// Null when the language that was loaded lacks the text.
using LanguageCallback = std::function<void(const std::string* text)>;

// The texts of the selected language, by key. Texts stand in assets/texts/LANGUAGE/ROOM.json: {"alert.ok": "OK"}.
class LanguageProvider : public Singleton<LanguageProvider> {
public:
    // At the end of every load.
    Event<> OnLanguageChanged;

    // The text now. "*alert.ok*" for a key without a text, and before the first load.
    static std::string GetNamedTextImmediate(std::string_view key);
    // Calls back with the text now, and again after every later load until the next scene, while `asker` lives. One
    // registration for each scene object: the first wins. Empty before the first load, which then calls back.
    static std::string GetNamedText(std::string_view key, LanguageCallback callback, Component& asker);
    static void RemoveCallback(int32_t instanceId);
    static bool NamedTextKeyExists(std::string_view key);

    // Replaces the table by a language file: {"group": [{"key": "alert.ok", "value": "OK"}]}. An entry without key or
    // value ends the load with an error; what stood before it counts.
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
    void CallRegistered();
    void ForgetCallbacks(const std::string& scene);

    bool m_languageTesting = false; // shows keys in place of texts
    std::unordered_map<std::string, std::string, TextHash, std::equal_to<>> m_languageDb;
    bool m_isLoaded = false;
    std::map<int32_t, RegisteredCallback> m_callbackList; // by the asking scene object's instance id
    PUBLISH(LanguageProvider, Singleton<LanguageProvider>, m_languageTesting)
};
