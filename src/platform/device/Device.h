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
    std::function<void()> whenOpened = {}; // called if the player clicks on the notification
};

struct PickedPicture {
    enum class Outcome { Chosen, Cancelled, Failed };
    Outcome outcome = Outcome::Cancelled;
    std::string file;
    // How the camera was held: 0 upright, 1 upside down, 2 rotated left, 3 rotated right, 4 to 7 the same four
    // mirrored.
    int orientation = 0;
    std::string error;
    std::string missingProgram = {}; // one that the player could install to pick pictures
};

// The device that the game runs on. A world has a `RecordingDevice`, which touches nothing, until the program gives it
// the real one with `Use`. All callbacks are called on the main thread.
class Device {
public:
    static Device& Current();
    static void Use(std::shared_ptr<Device> device);
    virtual ~Device() = default;

    virtual std::string GetId() = 0;            // stays the same on this device
    virtual std::string GetAdvertisingId() = 0; // empty if there is none
    virtual std::string GetLocale() = 0;        // such as "sv_SE"
    virtual std::string GetModel() = 0;
    virtual std::string GetPlatform() = 0; // such as "linux"
    virtual bool IsNetworkReachable() = 0;

    // Opens a web page or a new e-mail outside the game. Refuses and logs addresses that aren't http, https or mailto.
    bool OpenAddress(std::string_view address);
    // Lets the player send a text with another app. `whenShown` is told whether there is one.
    virtual void Share(std::string_view title, std::string_view text, std::function<void(bool shown)> whenShown) = 0;
    // Copies the text to the clipboard. Returns false if that has failed.
    virtual bool CopyText(std::string_view text) = 0;
    virtual void PickPicture(std::function<void(const PickedPicture&)> whenPicked) = 0;

    // A permission is given by its name on the platform, such as "android.permission.WRITE_EXTERNAL_STORAGE".
    virtual bool HasPermission(std::string_view permission) = 0;
    virtual void RequestPermission(std::string_view permission, std::function<void(bool granted)> whenAnswered) = 0;

    virtual void Vibrate(float seconds) = 0;
    virtual void ScheduleNotification(const LocalNotification& notification) = 0;
    virtual void CancelNotifications() = 0;
    // Hides the game, which goes on running, as the home key does.
    virtual void MoveToBackground() = 0;

    // Called once a frame.
    virtual void Step() {}

protected:
    virtual bool Open(const std::string& address) = 0;
};
