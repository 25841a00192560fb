/*
 * Keeps the texts of one language in a map, and tells those who show them when it is replaced.
 * `SetUpFromJSON` fills the map, runs the registered callbacks and then raises
 * `OnLanguageChanged`. `GetNamedText` registers a callback under the asker's scene object, while
 * `GetNamedTextImmediate` only looks a text up. A new scene empties the registrations, and the
 * texts below the provider register again.
 */
#include "ui/texts/LanguageProvider.h"

#include "platform/log/Debug.h"
#include "ui/texts/LocalisedTextMesh.h"

#include <vector>

REGISTER_COMPONENT(LanguageProvider)

namespace {

std::string MarkKey(std::string_view key) { return "*" + std::string(key) + "*"; }

void WarnOfMissingText(std::string_view key)
{
    DebugLog::LogWarning("[LanguageProvider] Could not find named text for key: " + std::string(key));
}

} // namespace

std::string LanguageProvider::GetNamedTextImmediate(std::string_view key)
{
    const LanguageProvider* provider = Instance();
    if (!provider || !provider->m_isLoaded || provider->m_languageTesting) return MarkKey(key);
    if (const std::string* text = provider->Find(key)) return *text;
    WarnOfMissingText(key);
    return MarkKey(key);
}

std::string LanguageProvider::GetNamedText(std::string_view key, LanguageCallback callback, Component& asker)
{
    LanguageProvider* provider = Instance();
    if (!provider) return {};
    std::string result;
    if (provider->m_isLoaded) {
        const std::string* text = provider->Find(key);
        // While the language is tested, an empty text counts as missing.
        if (text && !(provider->m_languageTesting && text->empty())) {
            result = *text;
        } else {
            WarnOfMissingText(key);
            result = MarkKey(key);
        }
        // Comes before the registration, which moves `callback` away. This call is made even if
        // the object has another callback already.
        callback(&result);
    }
    // Changes nothing if the object has a callback already.
    provider->m_callbackList.try_emplace(asker.GetObject().GetInstanceId(),
                                         RegisteredCallback{std::string(key), std::move(callback), asker});
    return result;
}

void LanguageProvider::RemoveCallback(int32_t instanceId)
{
    if (LanguageProvider* provider = Instance()) provider->m_callbackList.erase(instanceId);
}

bool LanguageProvider::NamedTextKeyExists(std::string_view key)
{
    const LanguageProvider* provider = Instance();
    return provider && provider->m_isLoaded && provider->Find(key);
}

bool LanguageProvider::SetUpFromJSON(const JsonValue& root)
{
    m_languageDb.clear();
    for (size_t group = 0; group < root.Size(); ++group)
        for (size_t i = 0; i < root[group].Size(); ++i) {
            const JsonValue entry = root[group][i];
            if (!entry["key"].IsText() || !entry["value"].Exists()) {
                Debug::LogError("A language file has an entry without key or value: " + entry.Path());
                return false;
            }
            // The names of the groups are dropped, so a key that occurs in two groups keeps the
            // later value.
            m_languageDb.insert_or_assign(std::string(entry["key"].AsText()), entry["value"].AsText());
        }
    // On the first load `m_isLoaded` is still false here, so a callback must use the text that it
    // is given: `GetNamedTextImmediate` would return the marked key.
    CallCallbacks();
    m_isLoaded = true;
    // Listeners look texts up themselves, as the language picker does for its label, so the map
    // and `m_isLoaded` must be ready by now.
    OnLanguageChanged();
    return true;
}

void LanguageProvider::OnStart()
{
    Singleton::OnStart();
    Scenes::OnLoaded().Add(this, &LanguageProvider::RenewCallbacks);
}

// Called when the objects of a new scene have woken; their texts register later, when they start. Of the earlier texts,
// only those below the provider, such as the help centre's, have outlived the old scene: they register again.
void LanguageProvider::RenewCallbacks(const std::string&)
{
    // An entry left here would keep its object from registering a new callback.
    m_callbackList.clear();
    for (LocalisedTextMesh* text : GetObject().GetComponentsInChildren<LocalisedTextMesh>(IncludeInactive))
        text->FollowLanguage();
}

// The pointer is valid until the next load clears the map.
const std::string* LanguageProvider::Find(std::string_view key) const
{
    const auto found = m_languageDb.find(key);
    return found == m_languageDb.end() ? nullptr : &found->second;
}

void LanguageProvider::CallCallbacks()
{
    std::vector<int32_t> askers; // a copy, since callbacks may add and remove registrations
    for (const auto& [id, registered] : m_callbackList)
        askers.push_back(id);
    for (const int32_t id : askers)
        if (const auto found = m_callbackList.find(id); found != m_callbackList.end() && found->second.asker) {
            // A copy, since the callback may remove its own registration and would otherwise be
            // destroyed while it runs.
            const RegisteredCallback registered = found->second;
            registered.callback(Find(registered.key));
        }
}
