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

// Notes what reaches the game, and closes the window after a few frames.
class Player : public Component {
public:
    std::vector<std::string> calls;

private:
    void OnUpdate() override
    {
        if (Touch::WasPressed()) calls.push_back("press");
        if (Touch::WasReleased()) calls.push_back("release");
        if (Touch::WasBackPressed()) calls.push_back("back");
        if (++m_frames == 4) SDL_PushEvent(&m_quit);
    }
    void OnFocus(bool hasFocus) override { calls.push_back(hasFocus ? "focus" : "blur"); }
    void OnPause(bool paused) override
    {
        calls.push_back(paused ? "pause" : "resume");
        EXPECT_EQ(SDL_IsScreenSaverEnabled(), paused) << "a game that nobody sees keeps the desktop awake";
    }

    int m_frames = 0;
    SDL_Event m_quit{.type = SDL_QUIT};
    PUBLISH(Player, Component)
};
REGISTER_COMPONENT(Player)

void Push(SDL_Event event) { SDL_PushEvent(&event); }
void PushWindowEvent(Uint8 what)
{
    SDL_Event event{.type = SDL_WINDOWEVENT};
    event.window.event = what;
    Push(event);
}

} // namespace

// In a window that nobody sees.
TEST(Window, BringsWhatThePlayerDoes)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    World world;
    Window window("test");
    Window::KeepScreenOn();
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    Player& player = SceneObject::Create("player").AddComponent<Player>();

    PushWindowEvent(SDL_WINDOWEVENT_FOCUS_LOST);
    PushWindowEvent(SDL_WINDOWEVENT_MINIMIZED);
    PushWindowEvent(SDL_WINDOWEVENT_RESTORED);
    SDL_Event press{.type = SDL_MOUSEBUTTONDOWN};
    press.button.button = SDL_BUTTON_LEFT;
    press.button.x = static_cast<int>(Screen::GetSize().x) / 4;
    press.button.y = static_cast<int>(Screen::GetSize().y) / 4;
    Push(press);
    press.type = SDL_MOUSEBUTTONUP;
    Push(press);
    SDL_Event key{.type = SDL_KEYDOWN};
    key.key.keysym.sym = SDLK_ESCAPE;
    Push(key);
    window.Run(world);

    EXPECT_EQ(player.calls, (std::vector<std::string>{"blur", "pause", "resume", "press", "release", "back"}));
    EXPECT_NEAR(Touch::GetPosition().x, Screen::GetSize().x / 4, 1);
    EXPECT_NEAR(Touch::GetPosition().y, Screen::GetSize().y * 3 / 4, 1);
    EXPECT_FALSE(SDL_IsTextInputActive()) << "an on-screen keyboard covers the game, though nobody types";
}

TEST(Window, NeedsADisplay)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    SDL_Init(SDL_INIT_VIDEO); // which takes that one by itself where there is no display
    unsetenv("SDL_VIDEODRIVER");
    EXPECT_THROW(Window("test"), std::runtime_error);
}

TEST(Window, PastesWhatWasCopied)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const std::string book(5'000'000, 'x');
    const struct {
        SDL_Keycode key;
        int held;
        std::string copied, shown;
    } cases[] = {
        {SDLK_v, KMOD_LCTRL, "grüß", "a grüß"},
        {SDLK_INSERT, KMOD_RSHIFT, "otter#4821\r\n", "a otter#4821"},
        {SDLK_v, KMOD_NONE, "typed", "a "},
        {SDLK_v, KMOD_RCTRL, "", "a "},
        {SDLK_v, KMOD_RCTRL, "one\r\ntwo\x7F\x1B", "a one two"},
        {SDLK_v, KMOD_RCTRL, "no\xFF \x80\x80text\xC3", "a no� ��text�"},
        {SDLK_v, KMOD_RCTRL, book, "a " + book},
    };
    for (const auto& [pressed, held, copied, shown] : cases) {
        World world;
        Window window("test");
        SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
        SDL_SetClipboardText(copied.c_str());
        Keyboard::Open("a ");
        SDL_Event key{.type = SDL_KEYDOWN};
        key.key.keysym = {.sym = pressed, .mod = static_cast<Uint16>(held)};
        Push(key);
        Push({.type = SDL_QUIT});
        window.Run(world);
        EXPECT_TRUE(Keyboard::GetText() == shown) << copied.substr(0, 20);
        EXPECT_TRUE(SDL_IsTextInputActive()) << "no on-screen keyboard comes";
    }
}

TEST(Window, HoldsNoTouchWhoseEndItCannotSee)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    for (const Uint32 kind : {SDL_MOUSEBUTTONDOWN, SDL_FINGERDOWN}) {
        World world;
        Window window("test");
        SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
        SDL_Event press{.type = kind};
        if (kind == SDL_MOUSEBUTTONDOWN) press.button.button = SDL_BUTTON_LEFT;
        Push(press);
        PushWindowEvent(SDL_WINDOWEVENT_MINIMIZED);
        Push({.type = SDL_QUIT});
        window.Run(world);
        EXPECT_TRUE(Touch::IsHeld());
        world.Step();
        EXPECT_FALSE(Touch::IsHeld());
    }
}

TEST(Window, IsPaintedOnlyWhenItMustShowSomethingElse)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    World world;
    Window window("test");
    Sprite& tile = SceneObject::Create("tile").AddComponent<Sprite>();
    tile.SetSprite("tile_own");
    SceneObject::Create("camera").AddComponent<Camera>();
    world.Step();

    Gpu& gpu = *Screen::GetGpu();
    const auto expectOnce = [&](int width, const char* why) {
        EXPECT_GT(gpu.DrawWindow(width, 500), 0) << why;
        EXPECT_EQ(gpu.DrawWindow(width, 500), 0) << "after " << why;
    };
    expectOnce(300, "the first frame");
    tile.SetColor(Color::Hex(0x808080));
    expectOnce(300, "a change");
    gpu.ForgetWindow();
    expectOnce(300, "being covered");
    expectOnce(310, "another size");

    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    PushWindowEvent(SDL_WINDOWEVENT_MINIMIZED);
    Push({.type = SDL_QUIT});
    window.Run(world);
    expectOnce(310, "being out of sight");
}
