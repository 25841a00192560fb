#pragma once

#include <memory>

class Texture;

// Thin cracks, as their picture's red, and around them how near they are.
std::shared_ptr<Texture> SpreadCracks(const Texture& cracks);
