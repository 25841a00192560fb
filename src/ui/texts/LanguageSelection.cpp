/*
 * Stores the app's language by name and loads the matching texts into `LanguageProvider`. On
 * waking, the component chooses a language from the device if none is stored, lets a test language
 * replace it, and then loads the texts. Storing a language doesn't load its texts: that is a
 * second call, which the language picker makes too.
 */
#include "ui/texts/LanguageSelection.h"

#include "platform/device/Device.h"
#include "platform/files/Preferences.h"
#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "ui/texts/LanguageProvider.h"

#include <algorithm>
#include <cctype>
#include <string>

REGISTER_COMPONENT(LanguageSelection)

namespace {

constexpr std::string_view PreferenceKey = "appLanguage";

std::string Upper(std::string_view text)
{
    std::string result(text);
    std::ranges::transform(result, result.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return result;
}

} // namespace

Language LanguageSelection::GetAppLanguage()
{
    const std::string name = Preferences::Current().Get(PreferenceKey, "en");
    // `LanguageNames` must have the order of the enum, since a name's position becomes the value.
    const auto found = std::ranges::find(LanguageNames, name);
    return found == LanguageNames.end() ? Language::en : static_cast<Language>(found - LanguageNames.begin());
}

void LanguageSelection::SetAppLanguage(Language language)
{
    Preferences::Current().Set(PreferenceKey, NameOf(language));
    Preferences::Current().Save();
}

Language LanguageSelection::GetLanguageFromString(std::string_view locale)
{
    // "sv_SE" splits into "SV" and "SE"; without an underscore, the whole text is the language.
    // The order of the table settles conflicts: "de_FR" and "fr_DE" both give French, which stands
    // before German.
    const size_t separator = locale.rfind('_');
    const std::string language = Upper(locale.substr(0, separator));
    const std::string country = separator == locale.npos ? "" : Upper(locale.substr(separator + 1));
    const std::pair<Language, std::string_view> countries[] = {
        {Language::sv, "SE"}, {Language::fr, "FR"}, {Language::de, "DE"}, {Language::it, "IT"}, {Language::es, "ES"}};
    // Either is enough: "en_SE" gives Swedish.
    for (const auto& [result, code] : countries)
        if (country == code || language == Upper(NameOf(result))) return result;
    return Language::en;
}

std::string_view LanguageSelection::GetCultureInfoString()
{
    return GetAppLanguage() == Language::sv ? "sv-SE" : "en-US";
}

void LanguageSelection::OnWake()
{
    Singleton::OnWake();
    if (!Preferences::Current().Has(PreferenceKey))
        SetAppLanguage(GetLanguageFromString(Device::Current().GetLocale()));
    // This is saved like a player's choice, so the test language remains after the flag is
    // cleared.
    if (m_useDebugTesting && Debug::ShowLogs()) SetAppLanguage(m_debugTesting);
    SetLocaliseFileFromLanguage();
}

void LanguageSelection::SetLocaliseFileFromLanguage()
{
    const std::string path = "texts/" + std::string(NameOf(GetAppLanguage())) + ".json";
    const auto file = Resources::Load(path);
    std::string fault = "missing";
    const auto json = file ? JsonValue::Parse(file->Text(), &fault) : std::nullopt;
    // The earlier texts stay in use, since only `SetUpFromJSON` clears them.
    if (!json) return Debug::LogError(path + ": " + fault);
    if (LanguageProvider* provider = LanguageProvider::Instance()) provider->SetUpFromJSON(*json);
}
