#include "platform/touch/TouchInput.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/Mask.h"
#include "platform/drawing/Screen.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WorldValue.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Colliders.h"
#include "platform/touch/Keyboard.h"
#include "platform/touch/Touch.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <utility>

namespace {

// A finger that moves no farther than this, in units, still counts as being on its button: some buttons shrink while
// they are pressed.
constexpr float TapTolerance = 12;
constexpr int NoFinger = -1;

const WorldValue<TouchInput> s_input;

[[maybe_unused]] const bool s_hooked =
    World::AddStepHook(StepPhase::Input, [](World&, double) { TouchInput::Current().Step(); });

// Whether a mask hides the object at this point, such as a cell that a list has scrolled out of sight.
bool IsHidden(const SceneObject& object, Vector3 point)
{
    return std::ranges::any_of(
        Mask::Active(), [&](const Mask* mask) { return !mask->Shows(point) && object.IsWithin(mask->GetTarget()); });
}

// Returns the touched item, then those above it in the tree that also get the touches of items below them.
std::vector<Ref<ClickableItem>> FindItemsToNotify(ClickableItem* touched)
{
    std::vector<Ref<ClickableItem>> items;
    for (SceneObject* object = touched ? &touched->GetObject() : nullptr; object; object = object->GetParent())
        if (auto* item = object->GetComponent<ClickableItem>())
            if (item == touched || (item->HearsChildren() && item->IsActiveAndEnabled())) items.emplace_back(item);
    return items;
}

float PixelsPerUnit() { return Screen::GetSize().y / Screen::DesignSize.y; }
Vector2 ToPixels(Vector2 design) { return Screen::GetSize() * 0.5f + design * PixelsPerUnit(); }

} // namespace

TouchInput& TouchInput::Current() { return *s_input; }

void TouchInput::Step()
{
    pressed = released = backPressed = false;
    for (Finger& finger : m_fingers)
        finger.wentDownNow = false;

    std::swap(m_waiting, m_current); // `m_current` was empty: what handlers add now waits for the next frame
    for (size_t i = 0; i < m_current.size(); ++i) {
        const Action action = m_current[i];
        if (action.kind == Action::Release && FindOrAddFinger(action.finger).wentDownNow) {
            // A release waits for the frame after its press, and so do all actions behind it. These go before the
            // actions that handlers have added meanwhile.
            m_waiting.insert(m_waiting.begin(), m_current.begin() + static_cast<ptrdiff_t>(i), m_current.end());
            break;
        }
        Handle(action);
    }
    m_current.clear();

    for (size_t i = 0; i < m_fingers.size(); ++i)
        UpdatePositions(m_fingers[i]);
    UpdateHover();
    SendWheel();
    onInputUpdate();
}

void TouchInput::Handle(const Action& action)
{
    m_mouseHovers = action.kind == Action::Move && action.finger == Touch::Mouse && !held;
    if (action.kind == Action::Back) {
        if (Keyboard::IsOpen())
            Keyboard::Press(EditKey::Dismiss);
        else
            backPressed = true;
        return;
    }
    Finger& finger = FindOrAddFinger(action.finger);
    if (action.kind != Action::Release) {
        finger.position = ToPixels(action.position);
        if (!held || IsFirst(finger)) position = finger.position; // follows the finger that went down first
    }
    switch (action.kind) {
    case Action::Press:
        Press(action.finger);
        break;
    case Action::Move:
        Move(action.finger);
        break;
    default: // `Release`; `Back` has returned above
        Release(action.finger);
        break;
    }
}

// `Press`, `Move` and `Release` look the finger up again after each event: a handler may add fingers, which moves them
// in memory.

void TouchInput::Press(int id)
{
    if (FindOrAddFinger(id).isDown) Release(id); // the release was never reported
    Finger& finger = FindOrAddFinger(id);
    finger.isDown = finger.wentDownNow = true;
    finger.start = finger.position;
    if (!std::exchange(held, true)) {
        m_firstFinger = id;
        position = finger.position;
        pressed = true;
    }

    const Target target = Find(finger.position);
    finger.camera = target.camera;
    finger.items = FindItemsToNotify(target.item);
    // An item that another finger holds stays with that finger.
    std::erase_if(finger.items, [](const Ref<ClickableItem>& item) { return item->IsHeld(); });
    for (const Ref<ClickableItem>& item : finger.items) {
        item->m_finger = id;
        item->m_slidOff = false;
    }
    UpdatePositions(finger);

    const Ref<ClickableItem> touched = target.item;
    const std::vector<Ref<ClickableItem>> items = finger.items; // a copy: handlers may change the list
    for (const Ref<ClickableItem>& item : items)
        if (item) item->OnDown();
    onPress(touched.Get());
}

void TouchInput::Move(int id)
{
    if (!FindOrAddFinger(id).isDown) return;
    UpdatePositions(FindOrAddFinger(id));
    for (size_t i = 0; i < FindOrAddFinger(id).items.size(); ++i) { // handlers may change the lists
        const Ref<ClickableItem> item = FindOrAddFinger(id).items[i];
        if (item && !item->m_slidOff && !IsOn(FindOrAddFinger(id), *item)) item->SlideOff();
    }
}

void TouchInput::Release(int id)
{
    if (!std::exchange(FindOrAddFinger(id).isDown, false)) return;
    if (IsFirst(FindOrAddFinger(id))) {
        held = false;
        released = true;
        m_firstFinger = NoFinger;
    }
    const Finger finger = FindOrAddFinger(id);
    FindOrAddFinger(id).items.clear();
    for (const Ref<ClickableItem>& item : finger.items) {
        if (!item) continue;
        item->m_finger = NoFinger;
        if (!item->m_slidOff && IsOn(finger, *item)) item->OnClick();
        if (item) item->OnRelease();
    }
}

bool TouchInput::IsOn(const Finger& finger, const ClickableItem& item) const
{
    if (glm::distance(finger.position, finger.start) <= TapTolerance * PixelsPerUnit()) {
        // The camera must still accept touches: then it is in `cameras`.
        const auto isTouchedCamera = [&](const InputCamera* camera) { return finger.camera == camera->GetCamera(); };
        return item.IsActiveAndEnabled() && std::ranges::any_of(cameras, isTouchedCamera);
    }
    const ClickableItem* under = Find(finger.position).item;
    return under == &item || (under && item.HearsChildren() && under->GetObject().IsWithin(item.GetObject()));
}

void TouchInput::UpdateHover()
{
    ClickableItem* under = m_mouseHovers ? Find(FindOrAddFinger(Touch::Mouse).position).item : nullptr;
    const std::vector<Ref<ClickableItem>> previous = std::exchange(m_hovered, FindItemsToNotify(under));
    if (previous == m_hovered) return;
    for (const Ref<ClickableItem>& item : previous)
        if (item) item->OnHoverOut();
    for (const Ref<ClickableItem>& item : m_hovered)
        if (item) item->OnHoverOver();
}

void TouchInput::SendWheel()
{
    const float notches = std::exchange(wheel, 0.0f);
    wheelTurned = notches != 0;
    if (!wheelTurned) return;
    for (const Ref<ClickableItem>& item : FindItemsToNotify(Find(FindOrAddFinger(Touch::Mouse).position).item))
        if (item) item->OnWheel(notches);
}

void TouchInput::UpdatePositions(const Finger& finger)
{
    if (finger.items.empty()) return;
    for (const Ref<ClickableItem>& item : finger.items) {
        if (!item) continue;
        item->m_touchPosition = finger.position;
        if (finger.camera) item->m_touchPoint = finger.camera->ScreenToRay(finger.position).AtZ(0);
    }
}

TouchInput::Finger& TouchInput::FindOrAddFinger(int id)
{
    const auto found = std::ranges::find(m_fingers, id, &Finger::id);
    if (found != m_fingers.end()) return *found;
    m_fingers.push_back({.id = id});
    return m_fingers.back();
}

bool TouchInput::IsFirst(const Finger& finger) const { return finger.id == m_firstFinger; }

TouchInput::Target TouchInput::Find(Vector2 point) const
{
    // Tries the cameras from the top down. There are few, so instead of sorting them, each round of the outer loop
    // searches all of them for the next one: the topmost camera below `lastTried`.
    const InputCamera* lastTried = nullptr;
    const auto isBelow = [&](const InputCamera* a, const InputCamera* b) {
        const float depthA = a->GetCamera()->GetDepth();
        const float depthB = b->GetCamera()->GetDepth();
        return depthA != depthB ? depthA < depthB : std::ranges::find(cameras, a) < std::ranges::find(cameras, b);
    };
    while (true) {
        const InputCamera* next = nullptr;
        for (const InputCamera* camera : cameras)
            if (camera->GetCamera() && camera->GetCamera()->IsActiveAndEnabled() &&
                (!lastTried || isBelow(camera, lastTried)) && (!next || isBelow(next, camera)))
                next = camera;
        if (!next) return {};
        lastTried = next;

        Camera& camera = *next->GetCamera();
        const Ray ray = camera.ScreenToRay(point);
        ClickableItem* nearest = nullptr;
        ColliderHit nearestHit{};
        for (const BoxCollider* collider : EnabledColliders()) {
            if (!camera.Draws(collider->GetObject().GetLayer())) continue;
            auto* item = collider->GetComponent<ClickableItem>();
            if (!item || !item->IsActiveAndEnabled()) continue;
            const auto hit = collider->Hit(ray);
            if (!hit || (nearest && !IsNearer(*hit, nearestHit)) || IsHidden(collider->GetObject(), hit->point))
                continue;
            nearest = item;
            nearestHit = *hit;
        }
        if (nearest) return {nearest, &camera};
    }
}

Camera* InputCamera::GetCamera() const { return m_camera ? m_camera.Get() : GetComponent<Camera>(); }
void InputCamera::OnEnable() { TouchInput::Current().cameras.push_back(this); }
void InputCamera::OnDisable() { std::erase(TouchInput::Current().cameras, this); }

namespace Touch {

void Press(float x, float y, int finger) { s_input->Add({TouchInput::Action::Press, finger, {x, y}}); }
void Move(float x, float y, int finger) { s_input->Add({TouchInput::Action::Move, finger, {x, y}}); }
void Release(int finger) { s_input->Add({TouchInput::Action::Release, finger, {0, 0}}); }
void Tap(float x, float y, int finger)
{
    Press(x, y, finger);
    Release(finger);
}
void PressBack() { s_input->Add({TouchInput::Action::Back, Mouse, {0, 0}}); }
void TurnWheel(float notches) { s_input->wheel += notches; }

bool IsHeld() { return s_input->held; }
bool WasPressed() { return s_input->pressed; }
bool WasReleased() { return s_input->released; }
Vector2 GetPosition() { return s_input->position; }
bool WasBackPressed() { return s_input->backPressed; }
bool WasWheelTurned() { return s_input->wheelTurned; }

Event<ClickableItem*>& OnPress() { return s_input->onPress; }
Event<>& OnInputUpdate() { return s_input->onInputUpdate; }

ClickableItem* FindItem(Vector2 position) { return s_input->Find(position).item; }

} // namespace Touch
