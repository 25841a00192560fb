#pragma once

#include <string>
#include <string_view>
#include <vector>

class Camera;

// Objects that stay bright on a darkened screen are moved to this layer.
inline constexpr std::string_view MaskedLayer = "_MaskedUI";

// Lets `overlay`, a dimmer's own camera, draw `layers` over everything that `camera` shows, from the same position.
void PlaceOverlayCamera(Camera& overlay, const Camera& camera, const std::vector<std::string>& layers);
