/*
 * Holds the device of a world, passes it the world's steps, and checks addresses before the
 * device's own `Open` sees them.
 */
#include "platform/device/Device.h"

#include "platform/device/RecordingDevice.h"
#include "platform/log/Debug.h"
#include "platform/objects/WorldValue.h"

#include <algorithm>

namespace {

const WorldValue<std::shared_ptr<Device>> s_device;

// A world without a device is skipped, so stepping alone never creates one.
[[maybe_unused]] const bool s_hooked = World::AddStepHook(StepPhase::BackgroundResults, [](World&, double) {
    if (*s_device) (*s_device)->Step();
});

// Whether the address consists of ASCII characters without spaces, double quotes, backslashes and control characters.
bool IsPlain(std::string_view address)
{
    // Bytes beyond ASCII fail whether `char` is signed (negative) or not (above 127).
    return std::ranges::all_of(address, [](char c) { return c > ' ' && c < 127 && c != '"' && c != '\\'; });
}

} // namespace

Device& Device::Current()
{
    if (!*s_device) *s_device = std::make_shared<RecordingDevice>(); // records what the game asks for, and does nothing
    return **s_device;
}

// After a null pointer, `Current` makes a new `RecordingDevice`.
void Device::Use(std::shared_ptr<Device> device) { *s_device = std::move(device); }

bool Device::OpenAddress(std::string_view address)
{
    // Without a colon, `npos` + 1 is 0, so the scheme is empty and refused. Only this copy becomes
    // lower case; `Open` gets the address unchanged.
    std::string scheme(address.substr(0, address.find(':') + 1));
    std::ranges::transform(scheme, scheme.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : c; });
    if ((scheme != "http:" && scheme != "https:" && scheme != "mailto:") || !IsPlain(address)) {
        Debug::LogError("refused to open an address that isn't plain http, https or mailto: " + std::string(address));
        return false;
    }
    return Open(std::string(address));
}
