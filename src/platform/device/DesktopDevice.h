#pragma once

#include "platform/device/Device.h"

#include <vector>

// A Linux desktop. Addresses, pictures and notifications are handled by the desktop's own programs, which are started
// with an argument list and never through a shell. `Vibrate` does nothing, and all permissions are granted.
class DesktopDevice : public Device {
public:
    struct Options {
        bool playsWithoutNetwork = false; // true if the server runs on this machine
    };
    explicit DesktopDevice(Options options) : m_options(options) {}

    std::string GetId() override;
    std::string GetAdvertisingId() override { return ""; }
    std::string GetLocale() override;
    std::string GetModel() override;
    std::string GetPlatform() override { return "linux"; }
    bool IsNetworkReachable() override;
    // Opens a new e-mail with the text.
    void Share(std::string_view title, std::string_view text, std::function<void(bool)> whenShown) override;
    bool CopyText(std::string_view text) override;
    void PickPicture(std::function<void(const PickedPicture&)> whenPicked) override;
    bool HasPermission(std::string_view) override { return true; }
    void RequestPermission(std::string_view, std::function<void(bool)> whenAnswered) override { whenAnswered(true); }
    void Vibrate(float) override {}
    // Notifications are only shown while the game runs, be it in the background.
    void ScheduleNotification(const LocalNotification& notification) override;
    void CancelNotifications() override { m_notifications.clear(); }
    void MoveToBackground() override;
    void Step() override;

protected:
    bool Open(const std::string& address) override;

private:
    struct DueNotification {
        int64_t time; // wall clock, milliseconds
        LocalNotification notification;
    };

    Options m_options;
    std::string m_id; // also kept here, as its file may fail to be written
    std::vector<DueNotification> m_notifications;
};
