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

// A picture in memory: made in code, read from a PNG or JPEG file, or drawn by a camera. Row 0 is at the bottom.
class Texture {
public:
    Texture(int width, int height, Pixel fill = {});
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;
    ~Texture();

    // `Decode` and `Read` take PNG or JPEG. For anything else, they log a warning and return null.
    static std::shared_ptr<Texture> Decode(std::span<const std::byte> bytes);
    static std::shared_ptr<Texture> Read(const std::filesystem::path& file);
    std::vector<std::byte> EncodePng() const;
    std::vector<std::byte> EncodeJpeg(int quality = 90) const;
    bool WritePng(const std::filesystem::path& file) const;

    // Returns assets/textures/NAME.png, or else what the build has drawn from assets/pictures/NAME.svg, or null.
    // Templates call it "texture:NAME".
    static constexpr std::string_view AssetPrefix = "texture";
    static std::shared_ptr<const Texture> Load(std::string_view name);

    int GetWidth() const { return m_width; }
    int GetHeight() const { return m_height; }

    // Outside the picture, `GetPixel` returns the nearest pixel of its edge, and `SetPixel` does nothing.
    Pixel GetPixel(int x, int y) const;
    void SetPixel(int x, int y, Pixel pixel);
    // The colour at a point, mixed from the four nearest pixels. The picture reaches from (0, 0) to (1, 1).
    Color Sample(float u, float v) const;
    // All rows, the lowest first. Call `Apply` after changing pixels.
    std::span<Pixel> Pixels() { return m_pixels; }
    std::span<const Pixel> Pixels() const { return m_pixels; }
    // Shows the pixels as they are now; until then, the screen keeps showing the old ones.
    void Apply() { ++m_version; }

    // Fetches what the GPU has drawn into this texture, so that the pixels can be read. Does nothing without a GPU.
    void ReadBack();

    // For `Gpu` only: where it keeps its own copy of the picture, and the version of the pixels, which tells it whether
    // that copy is outdated.
    struct GpuCopy {
        virtual ~GpuCopy() = default;
    };
    uint32_t Version() const { return m_version; }
    std::shared_ptr<GpuCopy>& GpuCopySlot() const { return m_gpuCopy; }

private:
    int m_width;
    int m_height;
    uint32_t m_version = 1; // of the pixels; counted by `Apply`
    std::vector<Pixel> m_pixels;
    mutable std::shared_ptr<GpuCopy> m_gpuCopy;
};
