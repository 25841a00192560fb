/*
 * Opens windows on SDL's offscreen driver and feeds them through SDL's event queue. Tests that
 * need the event loop push their events first and then call Run, which passes them on to the world
 * and returns after a quit event. What arrived is then read from the static state of Touch and
 * Keyboard, or from the calls that a component noted. The queue and the environment variable
 * belong to the whole process, so these tests flush the one after opening a window and set the
 * other before it.
 */
#include "platform/drawing/Camera.h"
#include "platform/drawing/Gpu.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/World.h"
#include "platform/touch/Keyboard.h"
#include "platform/touch/Touch.h"
#include "platform/window/Window.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <cstdlib>

namespace {

// Notes which events reach the game, and closes the window after a few frames.
class EventRecorder : public Component {
public:
    std::vector<std::string> calls;

private:
    void OnUpdate() override
    {
        if (Touch::WasPressed()) calls.push_back("press");
        if (Touch::WasReleased()) calls.push_back("release");
        if (Touch::WasBackPressed()) calls.push_back("back");
        // The quit is sent from the fourth frame instead of being queued with the other events,
        // because a release waits for the frame after its press. The recorder must still be
        // updated then to note it.
        if (++m_frames == 4) SDL_PushEvent(&m_quit);
    }
    void OnFocus(bool hasFocus) override { calls.push_back(hasFocus ? "focus" : "blur"); }
    void OnPause(bool paused) override
    {
        calls.push_back(paused ? "pause" : "resume");
        // The order matters here: when the game hears of a pause, the screen saver must already be
        // allowed, and when it hears of the resume, forbidden again.
        EXPECT_EQ(SDL_IsScreenSaverEnabled(), paused)
            << "the screen may go dark while the game is visible, or stays on while it is hidden";
    }

    int m_frames = 0;
    SDL_Event m_quit{.type = SDL_QUIT};
    PUBLISH(EventRecorder, Component)
};
REGISTER_COMPONENT(EventRecorder)

void Push(SDL_Event event) { SDL_PushEvent(&event); }
void PushWindowEvent(Uint8 what)
{
    SDL_Event event{.type = SDL_WINDOWEVENT};
    event.window.event = what;
    Push(event);
}

} // namespace

TEST(Window, PassesEventsOnToTheGame)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 1); // opens a window that nobody sees
    World world;
    Window window("test");
    Window::KeepScreenOn();
    // Opening a window makes SDL queue events of its own. Left in the queue, they could add calls
    // that the expected list doesn't have.
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    EventRecorder& recorder = SceneObject::Create("recorder").AddComponent<EventRecorder>();

    PushWindowEvent(SDL_WINDOWEVENT_FOCUS_LOST);
    PushWindowEvent(SDL_WINDOWEVENT_MINIMIZED);
    PushWindowEvent(SDL_WINDOWEVENT_RESTORED);
    SDL_Event press{.type = SDL_MOUSEBUTTONDOWN};
    press.button.button = SDL_BUTTON_LEFT;
    press.button.x = static_cast<int>(Screen::GetSize().x) / 4;
    press.button.y = static_cast<int>(Screen::GetSize().y) / 4;
    Push(press);
    // Only the type changes, so the release has the same button and position as the press.
    press.type = SDL_MOUSEBUTTONUP;
    Push(press);
    SDL_Event key{.type = SDL_KEYDOWN};
    key.key.keysym.sym = SDLK_ESCAPE;
    Push(key);
    window.Run(world);

    EXPECT_EQ(recorder.calls, (std::vector<std::string>{"blur", "pause", "resume", "press", "release", "back"}));
    EXPECT_NEAR(Touch::GetPosition().x, Screen::GetSize().x / 4, 1);
    EXPECT_NEAR(Touch::GetPosition().y, Screen::GetSize().y * 3 / 4, 1); // the game counts y from the bottom
    EXPECT_FALSE(SDL_IsTextInputActive()) << "an on-screen keyboard may cover the game, though nobody types";
}

TEST(Window, NeedsADisplay)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    SDL_Init(SDL_INIT_VIDEO); // without a display, SDL chooses the driver "offscreen" by itself: this imitates that
    // SDL has chosen its driver by now, so the constructor finds "offscreen" in use although no
    // variable asks for it, and must throw.
    unsetenv("SDL_VIDEODRIVER");
    EXPECT_THROW(Window("test"), std::runtime_error);
}

TEST(Window, PastesWhatWasCopied)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const std::string longText(5'000'000, 'x');
    const struct {
        SDL_Keycode key;
        int modifiers; // keys that are held meanwhile
        // The text starts as "a " in each case, and a paste is appended to it. Within the text
        // "\r\n" gives one space, at its end nothing. Each invalid byte gives a replacement
        // character of its own: "\xFF", "\x80\x80" and "\xC3" make four.
        std::string copied, expected;
    } cases[] = {
        {SDLK_v, KMOD_LCTRL, "grüß", "a grüß"},
        {SDLK_INSERT, KMOD_RSHIFT, "otter#4821\r\n", "a otter#4821"},
        {SDLK_v, KMOD_NONE, "typed", "a "},
        {SDLK_v, KMOD_RCTRL, "", "a "},
        // Line breaks within the text become spaces, and control characters are left out.
        {SDLK_v, KMOD_RCTRL, "one\r\ntwo\x7F\x1B", "a one two"},
        // What isn't valid UTF-8 is replaced by U+FFFD.
        {SDLK_v, KMOD_RCTRL, "no\xFF \x80\x80text\xC3", "a no� ��text�"},
        {SDLK_v, KMOD_RCTRL, longText, "a " + longText},
    };
    for (const auto& [pressed, modifiers, copied, expected] : cases) {
        World world;
        Window window("test");
        SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
        SDL_SetClipboardText(copied.c_str());
        Keyboard::Open("a ");
        SDL_Event key{.type = SDL_KEYDOWN};
        key.key.keysym = {.sym = pressed, .mod = static_cast<Uint16>(modifiers)};
        Push(key);
        Push({.type = SDL_QUIT});
        window.Run(world);
        // A failure prints at most 20 bytes of the copied text. EXPECT_EQ would print both
        // strings, which in the last case have five million characters.
        EXPECT_TRUE(Keyboard::GetText() == expected) << "after copying: " << copied.substr(0, 20);
        EXPECT_TRUE(SDL_IsTextInputActive()) << "an on-screen keyboard wouldn't appear";
    }
}

TEST(Window, EndsAllTouchesWhenItIsHidden)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    for (const Uint32 kind : {SDL_MOUSEBUTTONDOWN, SDL_FINGERDOWN}) {
        World world;
        Window window("test");
        SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
        SDL_Event press{.type = kind};
        // SDL_Event is a union, and a finger event has no button: setting one would write into the
        // finger's data.
        if (kind == SDL_MOUSEBUTTONDOWN) press.button.button = SDL_BUTTON_LEFT;
        Push(press);
        PushWindowEvent(SDL_WINDOWEVENT_MINIMIZED);
        Push({.type = SDL_QUIT});
        window.Run(world);
        EXPECT_TRUE(Touch::IsHeld()); // a release waits for the frame after its press
        world.Step();
        EXPECT_FALSE(Touch::IsHeld()) << "the touch goes on, though the window is hidden";
    }
}

TEST(Window, IsPaintedOnlyWhenItsPictureChangesOrMayBeLost)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    World world;
    Window window("test");
    Sprite& tile = SceneObject::Create("tile").AddComponent<Sprite>();
    tile.SetSprite("tile_own");
    SceneObject::Create("camera").AddComponent<Camera>();
    world.Step();

    Gpu& gpu = *Screen::GetGpu();
    const auto expectOnePainting = [&](int width, const char* reason) {
        // DrawWindow's result is above 0 if it painted and 0 if it had no need to. The second call
        // has the same size, so it shows that one painting settles the reason to paint.
        EXPECT_GT(gpu.DrawWindow(width, 500), 0) << "not painted after " << reason;
        EXPECT_EQ(gpu.DrawWindow(width, 500), 0) << "painted twice after " << reason;
    };
    expectOnePainting(300, "the start");
    tile.SetColor(Color::Hex(0x808080));
    expectOnePainting(300, "a change");
    gpu.InvalidateWindow();
    expectOnePainting(300, "the window was covered");
    expectOnePainting(310, "a new size");

    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    PushWindowEvent(SDL_WINDOWEVENT_MINIMIZED);
    Push({.type = SDL_QUIT});
    window.Run(world);
    // The width is still 310, so that a new size can't be what causes this painting.
    expectOnePainting(310, "the window was hidden");
}
