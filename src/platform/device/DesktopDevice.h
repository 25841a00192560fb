#pragma once

#include "platform/device/Device.h"

#include <vector>

// A Linux desktop: addresses, pictures and notifications go through the desktop's own programs, started by argument
// list and never through a shell. What a desktop lacks does nothing: it doesn't vibrate, and asks for no permissions.
class DesktopDevice : public Device {
public:
    struct Options {
        bool playsWithoutNetwork = false; // the server runs on this machine
    };
    explicit DesktopDevice(Options options) : m_options(options) {}

    std::string GetId() override;
    std::string GetAdvertisingId() override { return ""; }
    std::string GetLocale() override;
    std::string GetModel() override;
    std::string GetPlatform() override { return "linux"; }
    bool IsNetworkReachable() override;
    // Opens a new mail with the text.
    void Share(std::string_view title, std::string_view text, std::function<void(bool)> whenShown) override;
    bool CopyText(std::string_view text) override;
    void PickPicture(std::function<void(const PickedPicture&)> whenPicked) override;
    bool HasPermission(std::string_view) override { return true; }
    void RequestPermission(std::string_view, std::function<void(bool)> whenAnswered) override { whenAnswered(true); }
    void Vibrate(float) override {}
    // Notifications are only shown while the game runs, in the background too.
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
    std::string m_id; // kept here too, in case the disk refuses it
    std::vector<DueNotification> m_notifications;
};
