#pragma once

#include <string>
#include <string_view>
#include <vector>

class Camera;

// What stays above a darkened screen is moved to this layer.
inline constexpr std::string_view MaskedLayer = "_MaskedUI";

// Lets a dimmer's own camera draw those layers over everything that `camera` shows, from the same place.
void PlaceOverlayCamera(Camera& overlay, const Camera& camera, const std::vector<std::string>& layers);
