#pragma once

#include "platform/device/Device.h"

#include <set>
#include <string>
#include <utility>
#include <vector>

// A device that touches nothing: it records what the game asks it to do, and gives the answers that are set here. Every
// world has one until it is given a real device.
//
//     RecordingDevice& device = RecordingDevice::Current();
//     device.locale = "sv_SE";
class RecordingDevice : public Device {
public:
    // The current world's recording device. If the world has a device of another kind, a new one replaces it.
    static RecordingDevice& Current();

    std::string id = "recording-device";
    std::string advertisingId;
    std::string locale = "en_US";
    std::string model = "Recording";
    std::string platform = "linux";
    bool networkReachable = true;
    std::set<std::string, std::less<>> permissions; // granted so far
    bool grantsPermissions = true;
    PickedPicture picture; // what the player picks
    bool hasAppsToShare = true;

    std::vector<std::string> openedAddresses;
    std::vector<std::pair<std::string, std::string>> shared; // title, text
    std::vector<float> vibrations;                           // seconds
    std::vector<LocalNotification> notifications;            // scheduled and not cancelled
    std::string copiedText;
    int movesToBackground = 0; // calls of `MoveToBackground`

    std::string GetId() override { return id; }
    std::string GetAdvertisingId() override { return advertisingId; }
    std::string GetLocale() override { return locale; }
    std::string GetModel() override { return model; }
    std::string GetPlatform() override { return platform; }
    bool IsNetworkReachable() override { return networkReachable; }
    void Share(std::string_view title, std::string_view text, std::function<void(bool)> whenShown) override;
    bool CopyText(std::string_view text) override;
    void PickPicture(std::function<void(const PickedPicture&)> whenPicked) override;
    bool HasPermission(std::string_view permission) override { return permissions.contains(permission); }
    void RequestPermission(std::string_view permission, std::function<void(bool)> whenAnswered) override;
    void Vibrate(float seconds) override { vibrations.push_back(seconds); }
    void ScheduleNotification(const LocalNotification& notification) override { notifications.push_back(notification); }
    void CancelNotifications() override { notifications.clear(); }
    void MoveToBackground() override { ++movesToBackground; }

protected:
    bool Open(const std::string& address) override;
};
