#pragma once

#include <string>
#include <vector>

struct SDL_Window;
union SDL_Event;
class World;

// The game's window: shows the current world, and brings it the player's touches and keys.
class Window {
public:
    // Throws where there is no display.
    explicit Window(const std::string& title);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // In a window of its own, until the player closes it. For when the game can't begin.
    static void ShowMessage(const std::string& title, const std::string& text);

    // Whether the current world goes on while the player uses another program. It does until somebody says otherwise.
    static void SetRunsInBackground(bool runs);
    // For as long as the game can be seen.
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
    // A small number for the machine's finger, from 1 on.
    int FingerOf(long long id);

    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    bool m_isVisible = true;
    bool m_hasFocus = true;
    bool m_isClosed = false;
    static constexpr long long NoFinger = -1;
    std::vector<long long> m_fingers; // which of the machine's fingers has which number
};
