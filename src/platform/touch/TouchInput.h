#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "platform/objects/Ref.h"
#include "platform/touch/InputCamera.h"

#include <vector>

class BoxCollider;
class Camera;
class ClickableItem;

// Turns the touches of one world into the events of its items. The game uses `Touch`.
class TouchInput {
public:
    static TouchInput& Current();

    struct Action {
        enum Kind { Press, Move, Release, Back } kind;
        int finger;
        Vector2 position; // design pixels from the middle of the screen
    };
    void Add(Action action) { m_waiting.push_back(action); }
    void Step();

    struct Target {
        ClickableItem* item = nullptr;
        Camera* camera = nullptr;
    };
    Target Find(Vector2 position) const;

    std::vector<InputCamera*> cameras; // in the order in which they were enabled
    Event<ClickableItem*> onPress;
    Event<> onInputUpdate;
    Vector2 position{0, 0}; // of the first pointer, in the screen's pixels
    bool held = false;
    bool pressed = false;
    bool released = false;
    bool backPressed = false;
    bool wheelTurned = false;
    float wheel = 0; // notches since the last frame

private:
    struct Finger {
        int id = 0;
        Vector2 position{0, 0};
        Vector2 start{0, 0};
        bool isDown = false;
        bool wentDownNow = false;
        Ref<Camera> camera;
        std::vector<Ref<ClickableItem>> items; // the touched one, then those above it that hear their children
    };

    Finger& FindFinger(int id);
    bool IsFirst(const Finger& finger) const;
    void Handle(const Action& action);
    void Press(int id);
    void Move(int id);
    void Release(int id);
    void Hover();
    void TurnWheel();
    void UpdateItems(const Finger& finger);
    bool IsOn(const Finger& finger, const ClickableItem& item) const;

    std::vector<Action> m_waiting;
    std::vector<Action> m_handled;
    std::vector<Finger> m_fingers;
    int m_firstFinger = -1;
    // True from the mouse's last move until a press: a touch screen may pass for a mouse, and must leave nothing lit.
    bool m_mouseHovers = false;
    std::vector<Ref<ClickableItem>> m_hovered; // like `Finger::items`
};
