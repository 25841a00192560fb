#pragma once

#include <memory>

class Texture;

// Returns a copy of a texture of thin red cracks, in which the red spreads around them and fades with the distance.
std::shared_ptr<Texture> SpreadCracks(const Texture& cracks);
