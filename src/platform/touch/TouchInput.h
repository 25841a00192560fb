#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "platform/objects/Ref.h"
#include "platform/touch/InputCamera.h"

#include <vector>

class BoxCollider;
class Camera;
class ClickableItem;

// Turns the touches of one world into events of its `ClickableItem`s. Other rooms use the functions in `Touch.h`.
class TouchInput {
public:
    static TouchInput& Current();

    struct Action {
        enum Kind { Press, Move, Release, Back } kind;
        int finger;       // its id in `Touch`, such as `Touch::Mouse`
        Vector2 position; // in units from the middle of the screen
    };
    // Queues the action for the next frame.
    void Add(Action action) { m_waiting.push_back(action); }
    void Step();

    struct Target {
        ClickableItem* item = nullptr;
        Camera* camera = nullptr;
    };
    // Finds the item at a position, in pixels of the screen, and the camera that shows it.
    Target Find(Vector2 position) const;

    std::vector<InputCamera*> cameras; // the enabled ones, in the order in which they were enabled
    Event<ClickableItem*> onPress;
    Event<> onInputUpdate;
    // What the mouse does, or the finger that went down first; see `Touch.h`.
    Vector2 position{0, 0}; // in pixels of the screen
    bool held = false;
    bool pressed = false;     // in this frame
    bool released = false;    // in this frame
    bool backPressed = false; // in this frame
    bool wheelTurned = false; // in this frame
    float wheel = 0;          // the notches by which the mouse wheel was turned since the last frame

private:
    struct Finger {
        int id = 0;
        Vector2 position{0, 0}; // in pixels of the screen
        Vector2 start{0, 0};    // where the finger went down
        bool isDown = false;
        bool wentDownNow = false;              // in this frame
        Ref<Camera> camera;                    // shows the item that the finger touched
        std::vector<Ref<ClickableItem>> items; // the touched item, then those above it that also get its touches
    };

    Finger& FindOrAddFinger(int id); // the reference is valid until the next finger is added
    bool IsFirst(const Finger& finger) const;
    void Handle(const Action& action);
    void Press(int id);
    void Move(int id);
    void Release(int id);
    void UpdateHover();
    void SendWheel();
    void UpdatePositions(const Finger& finger);                       // tells the finger's items where the finger is
    bool IsOn(const Finger& finger, const ClickableItem& item) const; // whether lifting the finger clicks the item

    std::vector<Action> m_waiting; // for the next frame
    std::vector<Action> m_current; // being handled in this frame
    std::vector<Finger> m_fingers;
    int m_firstFinger = -1; // the id of the finger that `position` and `held` follow; -1: none
    // Whether the last action was a mouse's move without a pressed button. A touch screen may report its touches as a
    // mouse: after a tap, nothing must stay highlighted as if a mouse were over it.
    bool m_mouseHovers = false;
    std::vector<Ref<ClickableItem>> m_hovered; // the items under the mouse, like `Finger::items`
};
