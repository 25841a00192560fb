#pragma once

#include <cstddef>
#include <span>

// How the camera was held when it took a JPEG, from what it noted in the file: 0 upright, 1 upside down, 2 rotated
// left, 3 rotated right, 4 to 7 the same four mirrored. 0 for files that don't say.
int ReadPictureOrientation(std::span<const std::byte> file);
