#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

struct LocalNotification {
    int64_t delay = 0; // seconds from now
    std::string title;
    std::string body;
    bool vibrate = true;
    bool sound = false;
    std::function<void()> whenOpened = {}; // the player has clicked on it
};

struct PickedPicture {
    enum class Outcome { Chosen, Cancelled, Failed };
    Outcome outcome = Outcome::Cancelled;
    std::string file;
    // How the camera was held: 0 upright, 1 upside down, 2 rotated left, 3 rotated right, 4 to 7 the same four
    // mirrored.
    int orientation = 0;
    std::string error;
    std::string missingProgram = {}; // which the player could install
};

// What the game asks of the device that it runs on. A world has a `RecordingDevice`, which touches nothing, until the
// program gives it the real one. Callbacks come on the main thread.
class Device {
public:
    static Device& Current();
    static void Use(std::shared_ptr<Device> device);
    virtual ~Device() = default;

    virtual std::string GetId() = 0;            // stays the same on this device
    virtual std::string GetAdvertisingId() = 0; // empty if there is none
    virtual std::string GetLocale() = 0;        // "sv_SE"
    virtual std::string GetModel() = 0;
    virtual std::string GetPlatform() = 0; // "linux"
    virtual bool IsNetworkReachable() = 0;

    // Opens a web page or a new mail outside the game. Only http, https and mailto: anything else is refused and
    // logged.
    bool OpenAddress(std::string_view address);
    // Lets the player send a text with the apps of the device; says whether there were any, once that is known.
    virtual void Share(std::string_view title, std::string_view text, std::function<void(bool shown)> whenShown) = 0;
    // For the player to paste elsewhere; says whether that worked.
    virtual bool CopyText(std::string_view text) = 0;
    virtual void PickPicture(std::function<void(const PickedPicture&)> whenPicked) = 0;

    // By the platform's name: "android.permission.WRITE_EXTERNAL_STORAGE".
    virtual bool HasPermission(std::string_view permission) = 0;
    virtual void RequestPermission(std::string_view permission, std::function<void(bool granted)> whenAnswered) = 0;

    virtual void Vibrate(float seconds) = 0;
    virtual void ScheduleNotification(const LocalNotification& notification) = 0;
    virtual void CancelNotifications() = 0;
    // The game goes on running unseen, as after the home key.
    virtual void MoveToBackground() = 0;

    // Once a frame.
    virtual void Step() {}

protected:
    virtual bool Open(const std::string& address) = 0;
};
