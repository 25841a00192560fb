#pragma once

#include <cstddef>
#include <span>
#include <vector>

// Reads data that the build has packed with zstd as several frames, one after the other.
class PackedFrames {
public:
    explicit PackedFrames(std::span<const std::byte> bytes) : m_bytes(bytes) {}

    void Skip(int count);
    // Unpacks the next frame. The bytes are valid until the next call; empty after the last frame, or if the data are
    // damaged.
    std::span<const std::byte> Next();

private:
    size_t NextPackedSize() const;

    std::span<const std::byte> m_bytes; // the packed frames that haven't been read
    std::vector<std::byte> m_frame;     // the content of the last frame; it only grows, to save allocations
};
