#include "ui/navigation/ViewController.h"

#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/NavigationManager.h"

REGISTER_COMPONENT(ViewController)

namespace {

constexpr float ShadeFadeSeconds = 0.3f;
constexpr float DoubleClickSeconds = 0.5f; // the longest time that desktops allow for a double click

} // namespace

void ViewController::Push(bool animated)
{
    m_delayedHide.Stop(); // of an earlier `Pop`, or it would hide the view again
    Time::SetTargetFrameRate(static_cast<int>(targetFramerate));
    // Subscribers of `OnWillShow` may read positions, so the view must already be where its animation ends.
    if (auto* activator = GetComponent<CustomActivator>()) activator->SnapToShown();
    TriggerOnWillShow();
    if (animated) {
        SceneObjectExtensions::CustomActivate(GetObject(), /*active=*/true, /*delay=*/{}, [this] { TriggerOnShown(); });
        WatchForDoubleClick();
        return;
    }
    GetObject().SetActive(true);
    TriggerOnShown();
}

void ViewController::WatchForDoubleClick()
{
    m_doubleClickWatch = StartSequence([]() -> Sequence {
        co_await NextFrame(); // when the focus has returned, the first frame includes the time without focus
        co_await Seconds(DoubleClickSeconds);
        co_await NextFrame(); // a click during a long frame is handled in the two frames after it
    });
}

void ViewController::Pop(bool animated)
{
    TriggerOnWillHide();
    // An inactive object doesn't animate, so the end of an animation would never be reported.
    if (!GetObject().IsActive()) return EndHide();
    if (animated && GetComponent<CustomActivator>()) {
        SceneObjectExtensions::CustomActivate(GetObject(), /*active=*/false, /*delay=*/{},
                                              [this] { TriggerOnHidden(); });
    } else if (useModalShade) {
        m_delayedHide.Stop();
        m_delayedHide = StartSequence(HideAfterShade());
    } else {
        EndHide();
    }
}

void ViewController::OnBackButtonPressed()
{
    if (closeWithAndroidBackButton) NavigationManager::Instance()->Pop();
    OnBackPressed();
}

// The view stays visible until the shade behind it has faded out.
Sequence ViewController::HideAfterShade()
{
    co_await Seconds(ShadeFadeSeconds);
    EndHide();
}

void ViewController::EndHide()
{
    GetObject().SetActive(false);
    TriggerOnHidden();
}
