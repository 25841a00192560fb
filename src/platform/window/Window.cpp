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
constexpr float OutsideScreen = 10 * DesignHeight; // a y where nothing can be touched
// The seconds between two steps of a game that is hidden. Without any steps, its match would lose the connection.
constexpr double HiddenInterval = 0.1;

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

// Converts a position from SDL's fractions of the window's size, counted from the upper left corner, to the design
// units from the middle that `Touch` expects.
Vector2 ToTouchPosition(float x, float y)
{
    const Vector2 size = Screen::GetSize();
    return Vector2(x - 0.5f, 0.5f - y) * size * (DesignHeight / size.y);
}

// Lets the system accept text only while the player types in a text field. At other times, a desktop might show its
// on-screen keyboard, which covers half of the game.
void UpdateTextInput()
{
    const bool isTyping = Keyboard::IsOpen();
    if (isTyping == (SDL_IsTextInputActive() == SDL_TRUE)) return;
    isTyping ? SDL_StartTextInput() : SDL_StopTextInput();
}

void Paste()
{
    if (!Keyboard::IsOpen()) return; // asking for the copied text can take a while
    const std::unique_ptr<char, decltype(&SDL_free)> copied(SDL_GetClipboardText(), &SDL_free);
    if (copied) Keyboard::Paste(copied.get());
}

} // namespace

Window::Window(const std::string& title)
{
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");       // reports no mouse events for fingers
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"); // the click that gives the window the focus counts, too
    // Some systems replace SDL 2 by SDL 3, which would open a tiny window on a scaled screen without this.
    SDL_SetHintWithPriority("SDL_VIDEO_WAYLAND_SCALE_TO_DISPLAY", "0", SDL_HINT_OVERRIDE);
    if (SDL_Init(SDL_INIT_VIDEO) != 0) Fail("no window can be opened");
    // If there is no display, SDL chooses its driver "offscreen", whose window nobody sees. Tests ask for that driver.
    if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen") && !SDL_GetHint(SDL_HINT_VIDEODRIVER))
        throw std::runtime_error("no window can be opened: there is no display");
    // Keeps the driver loaded when the window closes: each time it is unloaded, it leaks memory.
    SDL_GL_LoadLibrary(nullptr);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0); // isn't needed: finished pictures are only copied into the window

    // The window is as tall as the desktop allows, with some room for its frame, but no taller than the design.
    SDL_Rect desktop{0, 0, DesignWidth, DesignHeight};
    SDL_GetDisplayUsableBounds(/*displayIndex=*/0, &desktop);
    const int height = std::min(DesignHeight, desktop.h * 9 / 10);
    m_window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                height * DesignWidth / DesignHeight, height,
                                SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!m_window) Fail("no window can be opened");
    m_context = SDL_GL_CreateContext(m_window);
    if (!m_context) Fail("this machine has no OpenGL ES 3");
    SDL_GL_SetSwapInterval(1); // shows pictures in step with the screen
    UpdateScreenSize();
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
    *s_keepsScreenOn = true;
    SDL_DisableScreenSaver();
}

void Window::Run(World& world)
{
    FrameClock clock(Now());
    // The objects of a new scene start one frame after it is loaded. Until then the window keeps showing the last
    // picture.
    const Object subscriber;
    bool hasNewScene = false;
    Scenes::OnLoaded().Add(&subscriber, [&hasNewScene](const std::string&) { hasNewScene = true; });
    while (!m_isClosed && !world.WantsToQuit()) {
        const double interval = m_isVisible ? 1.0 / Time::GetTargetFrameRate() : HiddenInterval;
        WaitUntil(clock.NextFrame(interval));
        HandleEvents();
        hasNewScene = false; // `Step` may set it
        const double seconds = clock.Begin(Now(), interval);
        if (m_hasFocus || *s_runsInBackground) world.Step(seconds);
        UpdateTextInput();
        if (m_isVisible && !hasNewScene) Draw();
    }
}

void Window::Draw()
{
    // On Wayland, SDL 2.26 crashes in SDL_GL_SwapWindow while all screens are switched off or unplugged. All that
    // changes in this time is drawn once a screen is back.
    if (SDL_GetNumVideoDisplays() < 1) return;
    const Vector2 size = Screen::GetSize();
    const float paintedPart = Screen::GetGpu()->DrawWindow(static_cast<int>(size.x), static_cast<int>(size.y));
    if (paintedPart > 0) SDL_GL_SwapWindow(m_window);
}

void Window::UpdateScreenSize()
{
    int width = 0;
    int height = 0;
    SDL_GL_GetDrawableSize(m_window, &width, &height);
    Screen::SetSize({width, height});
}

void Window::HandleEvents()
{
    for (SDL_Event event; SDL_PollEvent(&event);)
        Handle(event);
    UpdateScreenSize(); // no event tells that the window is now on a screen with finer pixels
}

void Window::Handle(const SDL_Event& event)
{
    const auto mousePosition = [&](int x, int y) { // of the pixel's middle
        int width = 1;
        int height = 1;
        SDL_GetWindowSize(m_window, &width, &height);
        return ToTouchPosition((static_cast<float>(x) + 0.5f) / static_cast<float>(width),
                               (static_cast<float>(y) + 0.5f) / static_cast<float>(height));
    };
    switch (event.type) {
    case SDL_QUIT:
        m_isClosed = true;
        break;
    case SDL_WINDOWEVENT:
        HandleWindowEvent(event);
        break;
    case SDL_MOUSEMOTION: {
        const Vector2 position = mousePosition(event.motion.x, event.motion.y);
        Touch::Move(position.x, position.y);
        break;
    }
    case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT) {
            const Vector2 position = mousePosition(event.button.x, event.button.y);
            Touch::Press(position.x, position.y);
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
        const Vector2 position = ToTouchPosition(event.tfinger.x, event.tfinger.y);
        const int finger = FindOrAddFinger(event.tfinger.fingerId);
        event.type == SDL_FINGERDOWN ? Touch::Press(position.x, position.y, finger)
                                     : Touch::Move(position.x, position.y, finger);
        break;
    }
    case SDL_FINGERUP: {
        const int finger = FindOrAddFinger(event.tfinger.fingerId);
        Touch::Release(finger);
        m_fingers[static_cast<size_t>(finger - 1)] = NoFinger; // the first finger has the number 1
        break;
    }
    case SDL_KEYDOWN:
        HandleKey(event);
        break;
    case SDL_TEXTINPUT:
        Keyboard::Type(event.text.text);
        break;
    default:
        break;
    }
}

void Window::HandleWindowEvent(const SDL_Event& event)
{
    Screen::GetGpu()->InvalidateWindow(); // the window may have been covered, hidden or moved to another screen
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
        if (!Touch::IsHeld()) Touch::Move(0, OutsideScreen); // the mouse isn't over anything any more
        break;
    default:
        break;
    }
}

void Window::HandleKey(const SDL_Event& event)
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

// Ends all touches when the window is hidden: from then on, the system no longer reports that a finger is lifted. Moves
// the fingers off the screen first, so that they click nothing.
void Window::EndTouches()
{
    for (int finger = Touch::Mouse; finger <= static_cast<int>(m_fingers.size()); ++finger) {
        Touch::Move(0, OutsideScreen, finger);
        Touch::Release(finger);
    }
    std::ranges::fill(m_fingers, NoFinger);
}

int Window::FindOrAddFinger(long long id)
{
    auto found = std::ranges::find(m_fingers, id);
    if (found == m_fingers.end()) found = std::ranges::find(m_fingers, NoFinger); // a number that is free again
    if (found == m_fingers.end()) found = m_fingers.insert(m_fingers.end(), id);
    *found = id;
    return static_cast<int>(found - m_fingers.begin()) + 1; // 0 is the mouse
}
