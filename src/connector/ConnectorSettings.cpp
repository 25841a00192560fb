/*
 * Reads the backend settings from a JSON resource and checks the lengths of the key and the iv
 * before anything can use them. `Current` goes through a value kept for each world, so a missing
 * or broken resource throws at the first use, not at the start of the program.
 */
#include "connector/ConnectorSettings.h"

#include "platform/crypto/Encoding.h"
#include "platform/files/Resources.h"
#include "platform/objects/WorldValue.h"

#include <stdexcept>

namespace OstrelConnector {

namespace {

constexpr std::string_view Path = "settings/backend.json";

ConnectorSettings Load()
{
    const auto resource = Resources::Load(Path);
    // Holds if there is no resource; otherwise `ReadJson` puts its own reason here.
    std::string error = "it is missing";
    const auto settings = resource ? ReadJson<ConnectorSettings>(resource->Text(), &error) : std::nullopt;
    if (!settings) throw std::runtime_error(std::string(Path) + ": " + error);
    // A text that isn't hex counts as empty and so fails as well. 32 bytes take 64 digits.
    const auto hasBytes = [](const std::string& hex, size_t count) {
        return FromHex(hex).value_or("").size() == count;
    };
    if (!hasBytes(settings->sharedKey, 32) || !hasBytes(settings->fileIv, 16))
        throw std::runtime_error(std::string(Path) + ": sharedKey must be 32 bytes as hex digits, and fileIv 16");
    return *settings;
}

// The settings are loaded when a world first needs them.
struct Loaded {
    // The initializer does the loading, so making a `Loaded` is what can throw.
    ConnectorSettings settings = Load();
};
const WorldValue<Loaded> s_loaded;

} // namespace

const ConnectorSettings& ConnectorSettings::Current() { return s_loaded->settings; }

} // namespace OstrelConnector
