#pragma once

#include "platform/drawing/Gpu.h"
#include "platform/drawing/Screen.h"
#include "platform/window/Window.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <string>

// A hidden window. As in the game, only those parts are painted in which something has changed; `FindStaleSpot` finds
// changes that the window has missed.
class ScreenWatch {
public:
    explicit ScreenWatch(Vector2 size) { Screen::SetSize(size); }

    // Paints what has changed, and returns how much of the window that was, 0 … 1.
    float Update() { return Screen::GetGpu()->DrawWindow(Width(), Height()); }

    // Paints the whole window again. Returns "" if that changes nothing, or else where it does.
    std::string FindStaleSpot()
    {
        const auto shown = Read();
        Screen::GetGpu()->InvalidateWindow();
        Update();
        return Compare(*shown, *Read());
    }

    // Returns "" if both pictures are the same. Each colour may differ by one step of 256.
    static std::string Compare(const Texture& one, const Texture& other)
    {
        int count = 0, worst = 0;
        size_t worstPixel = 0;
        for (size_t i = 0; i < one.Pixels().size(); ++i) {
            const Pixel a = one.Pixels()[i], b = other.Pixels()[i];
            const int gap = std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)});
            if (gap <= 1) continue;
            ++count;
            if (gap > worst) {
                worst = gap;
                worstPixel = i;
            }
        }
        if (count == 0) return "";
        const auto width = static_cast<size_t>(one.GetWidth());
        return std::to_string(count) + " pixels differ, by up to " + std::to_string(worst) + " at " +
               std::to_string(worstPixel % width) + ", " + std::to_string(worstPixel / width);
    }

    // Returns what the window shows.
    std::shared_ptr<Texture> Read() const
    {
        auto shown = std::make_shared<Texture>(Width(), Height());
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glReadPixels(0, 0, Width(), Height(), GL_RGBA, GL_UNSIGNED_BYTE, shown->Pixels().data());
        return shown;
    }

private:
    static int Width() { return static_cast<int>(Screen::GetSize().x); }
    static int Height() { return static_cast<int>(Screen::GetSize().y); }
    // SDL reads the variable that hides the window when `m_window` opens. The window needs its title before that, so
    // the function that returns the title also sets the variable.
    static const char* HideAndGetTitle()
    {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        return "test";
    }

    Window m_window{HideAndGetTitle()};
};
