#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

struct PictureSize {
    int64_t width = 0;
    int64_t height = 0;
};

// Reads the size of a picture from the header of a PNG or JPEG file, before it is decoded: a small file can claim to
// hold a picture that no memory has room for. Returns nothing for other files.
std::optional<PictureSize> ReadPictureSize(std::span<const std::byte> bytes);
