#pragma once

#include "platform/drawing/Texture.h"
#include "platform/objects/Event.h"

#include <filesystem>
#include <memory>
#include <string_view>

class Gpu;
class Material;

// The screen of the current world. Without a window it has a size and shows nothing: no GPU is touched and no draw list
// made until a picture is asked for.
namespace Screen {

inline constexpr Vector2 DesignSize{750, 1334}; // of the screen on which everything is authored

Vector2 GetSize(); // in pixels; the design's at first
void SetSize(Vector2 pixels);
Event<>& OnResized();
// Raised before `OnResized`, for code that fits the cameras: the subscribers of `OnResized` measure by them.
Event<>& OnResizing();

// The picture of all cameras, as a player would see it now. Works without a display.
std::shared_ptr<Texture> Capture();
// Saves that picture as build/screens/NAME.png, and returns the file.
std::filesystem::path Save(std::string_view name);

// One full-screen pass from one texture into another: "_MainTex" of the material is the source. Targets keep what was
// drawn into them on the GPU; `Texture::ReadBack` fetches it. Does nothing without a GPU.
void Blit(const std::shared_ptr<const Texture>& source, Texture& target, const Material& material);

// The GPU that this world draws with; null while it is headless.
Gpu* GetGpu();
void SetGpu(std::shared_ptr<Gpu> gpu);
// From now on cameras draw into textures and passes run also without a window. `Capture` alone needs no such call.
void DrawOffscreen();

} // namespace Screen
