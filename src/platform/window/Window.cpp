#include "platform/window/Window.h"

#include "platform/drawing/Gpu.h"
#include "platform/drawing/Screen.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Time.h"
#include "platform/objects/World.h"
#include "platform/objects/WorldValue.h"
#include "platform/sound/Audio.h"
#include "platform/touch/Keyboard.h"
#include "platform/touch/Touch.h"
#include "platform/window/FrameClock.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <string_view>

namespace {

constexpr int DesignWidth = static_cast<int>(Screen::DesignSize.x);
constexpr int DesignHeight = static_cast<int>(Screen::DesignSize.y);
constexpr double UnseenInterval = 0.1; // seconds between two steps while the window is hidden: a match stays connected

const WorldValue<bool> s_runsInBackground(true);
const WorldValue<bool> s_keepsScreenOn(false);

double Now()
{
    return static_cast<double>(SDL_GetPerformanceCounter()) / static_cast<double>(SDL_GetPerformanceFrequency());
}

void WaitUntil(double time)
{
    const double left = time - Now();
    if (left > 0) SDL_Delay(static_cast<Uint32>(left * 1000));
}

[[noreturn]] void Fail(const std::string& what) { throw std::runtime_error(what + ": " + SDL_GetError()); }

// Converts fractions of the window, from its upper left corner, into design pixels from its middle.
Vector2 ToDesign(float x, float y)
{
    const Vector2 size = Screen::GetSize();
    return Vector2(x - 0.5f, 0.5f - y) * size * (DesignHeight / size.y);
}

// A desktop's on-screen keyboard covers half of the game: it may be there only while the player types.
void FollowKeyboard()
{
    const bool isTyping = Keyboard::IsOpen();
    if (isTyping == (SDL_IsTextInputActive() == SDL_TRUE)) return;
    isTyping ? SDL_StartTextInput() : SDL_StopTextInput();
}

// The program that holds the text may take a while to answer.
void Paste()
{
    if (!Keyboard::IsOpen()) return;
    const std::unique_ptr<char, decltype(&SDL_free)> copied(SDL_GetClipboardText(), &SDL_free);
    if (copied) Keyboard::Paste(copied.get());
}

} // namespace

Window::Window(const std::string& title)
{
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");       // fingers come as fingers only
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"); // the click that brings the focus counts, too
    // Where SDL 3 stands in for SDL 2, it would else open a tiny window on a scaled screen.
    SDL_SetHintWithPriority("SDL_VIDEO_WAYLAND_SCALE_TO_DISPLAY", "0", SDL_HINT_OVERRIDE);
    if (SDL_Init(SDL_INIT_VIDEO) != 0) Fail("no window can be opened");
    // Without a display SDL draws into one that nobody sees. Tests ask for that by name.
    if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen") && !SDL_GetHint(SDL_HINT_VIDEODRIVER))
        throw std::runtime_error("no window can be opened: there is no display");
    SDL_GL_LoadLibrary(nullptr); // stays loaded: the driver keeps memory for the life of the program
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0); // only finished pictures come here

    // As tall as the desktop allows, up to the design's own size.
    SDL_Rect desktop{0, 0, DesignWidth, DesignHeight};
    SDL_GetDisplayUsableBounds(0, &desktop);
    const int height = std::min(DesignHeight, desktop.h * 9 / 10);
    m_window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                height * DesignWidth / DesignHeight, height,
                                SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!m_window) Fail("no window can be opened");
    m_context = SDL_GL_CreateContext(m_window);
    if (!m_context) Fail("this machine has no OpenGL ES 3");
    SDL_GL_SetSwapInterval(1);
    Measure();
    Screen::SetGpu(std::make_shared<Gpu>());
}

Window::~Window()
{
    Screen::SetGpu(nullptr);
    SDL_GL_DeleteContext(m_context);
    SDL_DestroyWindow(m_window);
}

void Window::ShowMessage(const std::string& title, const std::string& text)
{
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

void Window::SetRunsInBackground(bool runs) { *s_runsInBackground = runs; }
void Window::KeepScreenOn()
{
    s_keepsScreenOn = true;
    SDL_DisableScreenSaver();
}

void Window::Run(World& world)
{
    FrameClock clock(Now());
    // The objects of a new scene start in the frame after; until then the last picture stays.
    const Object subscriber;
    bool hasNewScene = false;
    Scenes::OnLoaded().Add(&subscriber, [&hasNewScene](const std::string&) { hasNewScene = true; });
    while (!m_isClosed && !world.WantsToQuit()) {
        const double interval = m_isVisible ? 1.0 / Time::GetTargetFrameRate() : UnseenInterval;
        WaitUntil(clock.NextFrame(interval));
        TakeEvents();
        hasNewScene = false;
        const double seconds = clock.Begin(Now(), interval);
        if (m_hasFocus || *s_runsInBackground) world.Step(seconds);
        FollowKeyboard();
        if (m_isVisible && !hasNewScene) Draw();
    }
}

void Window::Draw()
{
    const Vector2 size = Screen::GetSize();
    const float painted = Screen::GetGpu()->DrawWindow(static_cast<int>(size.x), static_cast<int>(size.y));
    // SDL 2.26 crashes on Wayland where no screen is left to swap for: all may be off or unplugged.
    if (painted > 0 && SDL_GetNumVideoDisplays() > 0) SDL_GL_SwapWindow(m_window);
}

void Window::Measure()
{
    int width = 0;
    int height = 0;
    SDL_GL_GetDrawableSize(m_window, &width, &height);
    Screen::SetSize({width, height});
}

void Window::TakeEvents()
{
    for (SDL_Event event; SDL_PollEvent(&event);)
        Take(event);
    Measure(); // another screen may have finer pixels, which no event tells
}

void Window::Take(const SDL_Event& event)
{
    const auto mouse = [&](int x, int y) {
        int width = 1;
        int height = 1;
        SDL_GetWindowSize(m_window, &width, &height);
        return ToDesign((static_cast<float>(x) + 0.5f) / static_cast<float>(width),
                        (static_cast<float>(y) + 0.5f) / static_cast<float>(height));
    };
    switch (event.type) {
    case SDL_QUIT:
        m_isClosed = true;
        break;
    case SDL_WINDOWEVENT:
        TakeWindowEvent(event);
        break;
    case SDL_MOUSEMOTION: {
        const Vector2 place = mouse(event.motion.x, event.motion.y);
        Touch::Move(place.x, place.y);
        break;
    }
    case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT) {
            const Vector2 place = mouse(event.button.x, event.button.y);
            Touch::Press(place.x, place.y);
        }
        break;
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) Touch::Release();
        break;
    case SDL_MOUSEWHEEL:
        Touch::TurnWheel(event.wheel.preciseY);
        break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION: {
        const Vector2 place = ToDesign(event.tfinger.x, event.tfinger.y);
        const int finger = FingerOf(event.tfinger.fingerId);
        event.type == SDL_FINGERDOWN ? Touch::Press(place.x, place.y, finger) : Touch::Move(place.x, place.y, finger);
        break;
    }
    case SDL_FINGERUP: {
        const int finger = FingerOf(event.tfinger.fingerId);
        Touch::Release(finger);
        m_fingers[static_cast<size_t>(finger - 1)] = NoFinger;
        break;
    }
    case SDL_KEYDOWN:
        TakeKey(event);
        break;
    case SDL_TEXTINPUT:
        Keyboard::Type(event.text.text);
        break;
    default:
        break;
    }
}

void Window::TakeWindowEvent(const SDL_Event& event)
{
    Screen::GetGpu()->ForgetWindow(); // it may have been covered, hidden or moved to another screen
    switch (event.window.event) {
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        Scenes::SetFocus(m_hasFocus = true);
        break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        Scenes::SetFocus(m_hasFocus = false);
        break;
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
        SetVisible(false);
        break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_SHOWN:
        SetVisible(true);
        break;
    case SDL_WINDOWEVENT_LEAVE:
        if (!Touch::IsHeld()) Touch::Move(0, 10 * DesignHeight); // hovers over nothing
        break;
    default:
        break;
    }
}

void Window::TakeKey(const SDL_Event& event)
{
    switch (event.key.keysym.sym) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
        if (!event.key.repeat) Touch::PressBack();
        break;
    case SDLK_BACKSPACE:
        Keyboard::Press(EditKey::Backspace);
        break;
    case SDLK_DELETE:
        Keyboard::Press(EditKey::Delete);
        break;
    case SDLK_LEFT:
        Keyboard::Press(EditKey::Left);
        break;
    case SDLK_RIGHT:
        Keyboard::Press(EditKey::Right);
        break;
    case SDLK_HOME:
        Keyboard::Press(EditKey::Home);
        break;
    case SDLK_END:
        Keyboard::Press(EditKey::End);
        break;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        Keyboard::Press(EditKey::Done);
        break;
    case SDLK_v:
        if (event.key.keysym.mod & KMOD_CTRL) Paste();
        break;
    case SDLK_INSERT:
        if (event.key.keysym.mod & KMOD_SHIFT) Paste();
        break;
    default:
        break;
    }
}

void Window::SetVisible(bool visible)
{
    if (m_isVisible == visible) return;
    m_isVisible = visible;
    if (!visible) EndTouches();
    if (visible && *s_keepsScreenOn)
        SDL_DisableScreenSaver();
    else
        SDL_EnableScreenSaver();
    Audio::SetPaused(!visible);
    Scenes::SetPaused(!visible);
}

// A hidden window isn't told when a finger is lifted. So all touches end here, beside everything, and click nothing.
void Window::EndTouches()
{
    for (int finger = Touch::Mouse; finger <= static_cast<int>(m_fingers.size()); ++finger) {
        Touch::Move(0, 10 * DesignHeight, finger);
        Touch::Release(finger);
    }
    std::ranges::fill(m_fingers, NoFinger);
}

int Window::FingerOf(long long id)
{
    auto found = std::ranges::find(m_fingers, id);
    if (found == m_fingers.end()) found = std::ranges::find(m_fingers, NoFinger);
    if (found == m_fingers.end()) found = m_fingers.insert(m_fingers.end(), id);
    *found = id;
    return static_cast<int>(found - m_fingers.begin()) + 1;
}
