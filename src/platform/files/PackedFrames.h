#pragma once

#include <cstddef>
#include <span>
#include <vector>

// Data that the build has packed with zstd, as frames one after the other.
class PackedFrames {
public:
    explicit PackedFrames(std::span<const std::byte> bytes) : m_bytes(bytes) {}

    void Skip(int count);
    // Unpacks the next one. Valid until the next call; empty behind the last, or if the rest is damaged.
    std::span<const std::byte> Next();

private:
    size_t NextSize() const;

    std::span<const std::byte> m_bytes;
    std::vector<std::byte> m_frame;
};
