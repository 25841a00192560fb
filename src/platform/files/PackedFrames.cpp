#include "platform/files/PackedFrames.h"

#include <zstd.h>

void PackedFrames::Skip(int count)
{
    for (; count > 0; --count)
        m_bytes = m_bytes.subspan(NextPackedSize());
}

std::span<const std::byte> PackedFrames::Next()
{
    const std::span<const std::byte> packed = m_bytes.first(NextPackedSize());
    m_bytes = m_bytes.subspan(packed.size());
    const auto size = packed.empty() ? 0 : ZSTD_getFrameContentSize(packed.data(), packed.size());
    if (size == ZSTD_CONTENTSIZE_UNKNOWN || size == ZSTD_CONTENTSIZE_ERROR) return {};
    if (m_frame.size() < size) m_frame.resize(size);
    const size_t unpacked = ZSTD_decompress(m_frame.data(), m_frame.size(), packed.data(), packed.size());
    if (unpacked != size) return {};
    return std::span(m_frame).first(unpacked);
}

size_t PackedFrames::NextPackedSize() const
{
    // If the data are damaged, all the rest counts as one frame, so that there is an end.
    const size_t size = ZSTD_findFrameCompressedSize(m_bytes.data(), m_bytes.size());
    return ZSTD_isError(size) ? m_bytes.size() : size;
}
