#pragma once

#include "platform/objects/Math.h"

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct Pixel {
    uint8_t r = 0, g = 0, b = 0, a = 0;
    bool operator==(const Pixel&) const = default;
};

// A picture in memory: made in code, read from PNG or JPEG, or the target that a camera draws into. Row 0 is the
// lowest.
class Texture {
public:
    Texture(int width, int height, Pixel fill = {});
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;
    ~Texture();

    // Null, and a line in the log, for bytes that are no picture. PNG and JPEG are told apart by their content.
    static std::shared_ptr<Texture> Decode(std::span<const std::byte> bytes);
    static std::shared_ptr<Texture> Read(const std::filesystem::path& file);
    std::vector<std::byte> EncodePng() const;
    std::vector<std::byte> EncodeJpeg(int quality = 90) const;
    bool WritePng(const std::filesystem::path& file) const;

    // A picture of assets/textures, in templates "texture:noise".
    static constexpr std::string_view AssetPrefix = "texture";
    static std::shared_ptr<const Texture> Load(std::string_view name);

    int GetWidth() const { return m_width; }
    int GetHeight() const { return m_height; }

    // Coordinates outside the picture read as its nearest edge; writing there does nothing.
    Pixel GetPixel(int x, int y) const;
    void SetPixel(int x, int y, Pixel pixel);
    // The colour at a place in 0 … 1, between the four nearest pixels.
    Color Sample(float u, float v) const;
    // All rows, the lowest first. Call `Apply` after writing through it.
    std::span<Pixel> Pixels() { return m_pixels; }
    std::span<const Pixel> Pixels() const { return m_pixels; }
    // What was written since the last call is shown from now on.
    void Apply() { ++m_version; }

    // What was drawn into it, as pixels that can be read. Does nothing without a GPU.
    void ReadBack();

    // For the GPU layer: its own copy of the picture, and which state of the pixels that copy shows.
    struct GpuCopy {
        virtual ~GpuCopy() = default;
    };
    uint32_t Version() const { return m_version; }
    std::shared_ptr<GpuCopy>& Copy() const { return m_gpu; }

private:
    int m_width;
    int m_height;
    uint32_t m_version = 1;
    std::vector<Pixel> m_pixels;
    mutable std::shared_ptr<GpuCopy> m_gpu;
};
