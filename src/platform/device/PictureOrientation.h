#pragma once

#include <cstddef>
#include <span>

// Reads from a JPEG file how the camera was held: 0 upright, 1 upside down, 2 rotated left, 3 rotated right, 4 to 7 the
// same four mirrored. Returns 0 if the file doesn't say.
int ReadPictureOrientation(std::span<const std::byte> file);
