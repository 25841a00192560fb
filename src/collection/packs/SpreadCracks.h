#pragma once

#include <memory>

class Texture;

// Returns a picture of thin cracks with its red spread around them, the weaker, the farther away.
std::shared_ptr<Texture> SpreadCracks(const Texture& cracks);
