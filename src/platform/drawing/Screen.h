#pragma once

#include "platform/drawing/Texture.h"
#include "platform/objects/Event.h"

#include <filesystem>
#include <memory>
#include <string_view>

class Gpu;
class Material;

// The screen of the current world. Without a window it has only a size: nothing is drawn unless a picture is asked for.
namespace Screen {

inline constexpr Vector2 DesignSize{750, 1334}; // of the screen on which everything is authored

Vector2 GetSize(); // in pixels; at first `DesignSize`
void SetSize(Vector2 pixels);
Event<>& OnResized();
// Raised before `OnResized`, for code that adapts the cameras to the new size: subscribers of `OnResized` place things
// by what the cameras show.
Event<>& OnResizing();

// Draws what a player would see now, with all cameras. Works without a display.
std::shared_ptr<Texture> Capture();
// Saves what `Capture` draws as build/screens/NAME.png, and returns the file's path.
std::filesystem::path Save(std::string_view name);

// Paints the source over the whole target with a material, whose shader reads the source as "_MainTex". The result is
// on the GPU; `target.ReadBack()` fetches its pixels. Does nothing without a GPU.
void Blit(const std::shared_ptr<const Texture>& source, Texture& target, const Material& material);

// The GPU that this world draws with; null for a world without a window.
Gpu* GetGpu();
void SetGpu(std::shared_ptr<Gpu> gpu);
// Gives a world without a window a GPU, for `Blit` and `Camera::RenderInto`. `Capture` works without this call.
void DrawOffscreen();

} // namespace Screen
