#pragma once

#include <string>
#include <vector>

struct SDL_Window;
union SDL_Event;
class World;

// The game's window: shows the current world, and brings it the player's touches and keys.
class Window {
public:
    // Throws if there is no display.
    explicit Window(const std::string& title);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Shows the text in a window of its own until the player closes it, for when the game can't begin.
    static void ShowMessage(const std::string& title, const std::string& text);

    // Whether the current world goes on while the player uses another program. By default it does.
    static void SetRunsInBackground(bool runs);
    // Keeps the screen from switching off while the game can be seen.
    static void KeepScreenOn();

    // Frames of the world, at its target frame rate, until the player closes the window or the game asks to quit.
    void Run(World& world);

private:
    void TakeEvents();
    void Take(const SDL_Event& event);
    void TakeWindowEvent(const SDL_Event& event);
    void TakeKey(const SDL_Event& event);
    void SetVisible(bool visible);
    void EndTouches();
    void Measure();
    void Draw();
    // The game's own number, from 1 on, for the finger that the system calls `id`.
    int FingerOf(long long id);

    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    bool m_isVisible = true;
    bool m_hasFocus = true;
    bool m_isClosed = false;
    static constexpr long long NoFinger = -1;
    std::vector<long long> m_fingers; // the system's ids; the game's number is the index + 1
};
