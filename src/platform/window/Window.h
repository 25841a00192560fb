#pragma once

#include <string>
#include <vector>

struct SDL_Window;
union SDL_Event;
class World;

// The game's window. It shows the current world, and passes the player's touches and keys on to it.
class Window {
public:
    // Throws if there is no display.
    explicit Window(const std::string& title);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Shows an error message and waits until the player closes it. Needs no `Window`, for when the game can't start.
    static void ShowMessage(const std::string& title, const std::string& text);

    // Says whether the current world goes on while the player uses another program. By default it does.
    static void SetRunsInBackground(bool runs);
    // Keeps the screen from switching off while the game can be seen.
    static void KeepScreenOn();

    // Steps and draws the world, at its target frame rate, until the player closes the window or the game asks to quit.
    void Run(World& world);

private:
    void HandleEvents();
    void Handle(const SDL_Event& event);
    void HandleWindowEvent(const SDL_Event& event);
    void HandleKey(const SDL_Event& event);
    void SetVisible(bool visible); // also pauses or resumes the game and its sounds
    void EndTouches();
    void UpdateScreenSize();
    void Draw();
    // Returns the finger's number for `Touch`, from 1 on, since 0 is the mouse. `id` is the system's. A new finger gets
    // the first number that is free.
    int FindOrAddFinger(long long id);

    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    bool m_isVisible = true;
    bool m_hasFocus = true;
    bool m_isClosed = false;
    static constexpr long long NoFinger = -1;
    std::vector<long long> m_fingers; // the system's id of finger 1, 2 and so on; `NoFinger`: the number is free
};
