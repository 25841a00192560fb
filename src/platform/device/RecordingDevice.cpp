/*
 * Answers every request before the call returns, from fields set beforehand, and keeps what was
 * asked in other fields to be looked up afterwards.
 */
#include "platform/device/RecordingDevice.h"

RecordingDevice& RecordingDevice::Current()
{
    if (auto* device = dynamic_cast<RecordingDevice*>(&Device::Current())) return *device;
    auto device = std::make_shared<RecordingDevice>();
    Use(device); // replaces the device of another kind
    return *device;
}

void RecordingDevice::Share(std::string_view title, std::string_view text, std::function<void(bool)> whenShown)
{
    // Without apps to share with, nothing is recorded and the callback gets false.
    if (hasAppsToShare) shared.emplace_back(title, text);
    if (whenShown) whenShown(hasAppsToShare);
}

bool RecordingDevice::CopyText(std::string_view text)
{
    copiedText = text;
    return true;
}

void RecordingDevice::PickPicture(std::function<void(const PickedPicture&)> whenPicked) { whenPicked(picture); }

void RecordingDevice::RequestPermission(std::string_view permission, std::function<void(bool)> whenAnswered)
{
    // The set is filled before the answer, so the callback already finds the permission granted. A
    // refusal doesn't take back an earlier grant.
    if (grantsPermissions) permissions.emplace(permission);
    whenAnswered(grantsPermissions);
}

bool RecordingDevice::Open(const std::string& address)
{
    openedAddresses.push_back(address);
    return true;
}
