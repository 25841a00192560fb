#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

struct PictureSize {
    int64_t width = 0;
    int64_t height = 0;
};

// What the head of a PNG or JPEG file says, without decoding it; none for anything else. A small file can claim to hold
// a picture that no memory has room for.
std::optional<PictureSize> ReadPictureSize(std::span<const std::byte> bytes);
