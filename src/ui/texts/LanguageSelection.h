#pragma once

#include "platform/objects/Singleton.h"
#include "words/Language.h"

#include <string_view>

// The language that the player reads and plays in: a preference, kept by its name. The component chooses it from the
// device's locale at the first start, and loads its texts.
class LanguageSelection : public Singleton<LanguageSelection> {
public:
    static Language GetAppLanguage(); // English if the stored name is unknown
    static void SetAppLanguage(Language language);
    // Chooses a language for a device's locale, such as "sv_SE": Swedish if the locale's language or its country is
    // Swedish (so also for "en_SE"), and so on. Returns English if neither is known.
    static Language GetLanguageFromString(std::string_view locale);
    // For dates, times and the help centre: "sv-SE" in Swedish, else "en-US".
    static std::string_view GetCultureInfoString();
    // Loads the texts of the app's language; every text on the screen follows.
    static void SetLocaliseFileFromLanguage();

protected:
    void OnWake() override;

private:
    // These replace the player's choice, to try a language out; without effect in production.
    bool m_useDebugTesting = false;
    Language m_debugTesting = Language::en;
    PUBLISH(LanguageSelection, Singleton<LanguageSelection>, m_useDebugTesting, m_debugTesting)
};
