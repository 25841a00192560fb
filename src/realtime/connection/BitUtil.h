/*
 * Two loops do all the work, one for reading and one for writing, with the most significant byte
 * first. The named functions only fix the number of bytes and convert the sign, so that both ends
 * agree whatever the machine's own byte order is.
 */
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

// Reads and writes big-endian numbers at an offset. The caller makes sure that there are enough bytes.
namespace OstrelRTP::BitUtil {

// `count` may be at most 8; with more, the first bytes would be shifted out of the result.
inline uint64_t ReadBytes(std::span<const uint8_t> bytes, size_t offset, size_t count)
{
    uint64_t value = 0;
    // The bytes 01 02 give 1, then 1 * 256 + 2 = 258.
    for (const uint8_t byte : bytes.subspan(offset, count))
        value = value << 8 | byte;
    return value;
}

inline void WriteBytes(std::span<uint8_t> bytes, size_t offset, size_t count, uint64_t value)
{
    // Goes from the last byte to the first, since the lowest 8 bits are taken first. 258 in three
    // bytes becomes 00 01 02.
    for (size_t i = count; i-- > 0; value >>= 8)
        bytes[offset + i] = static_cast<uint8_t>(value);
}

inline uint32_t Read24Bit(std::span<const uint8_t> bytes, size_t offset)
{
    // The result is never negative: FF FF FF gives 16777215.
    return static_cast<uint32_t>(ReadBytes(bytes, offset, 3));
}
inline uint16_t ReadUShort(std::span<const uint8_t> bytes, size_t offset)
{
    return static_cast<uint16_t>(ReadBytes(bytes, offset, 2));
}
inline int16_t ReadShort(std::span<const uint8_t> bytes, size_t offset)
{
    // The cast restores the sign: FF FE is read as 65534 and becomes -2.
    return static_cast<int16_t>(ReadBytes(bytes, offset, 2));
}
inline int32_t ReadInt(std::span<const uint8_t> bytes, size_t offset)
{
    return static_cast<int32_t>(ReadBytes(bytes, offset, 4));
}
inline int64_t ReadLong(std::span<const uint8_t> bytes, size_t offset)
{
    return static_cast<int64_t>(ReadBytes(bytes, offset, 8));
}

// Keeps the low 24 bits.
inline void Write24Bit(std::span<uint8_t> bytes, size_t offset, uint32_t value) { WriteBytes(bytes, offset, 3, value); }
inline void WriteUShort(std::span<uint8_t> bytes, size_t offset, uint16_t value)
{
    WriteBytes(bytes, offset, 2, value);
}
inline void WriteShort(std::span<uint8_t> bytes, size_t offset, int16_t value)
{
    WriteBytes(bytes, offset, 2, static_cast<uint16_t>(value));
}
inline void WriteInt(std::span<uint8_t> bytes, size_t offset, int32_t value)
{
    WriteBytes(bytes, offset, 4, static_cast<uint32_t>(value));
}
inline void WriteLong(std::span<uint8_t> bytes, size_t offset, int64_t value)
{
    WriteBytes(bytes, offset, 8, static_cast<uint64_t>(value));
}

} // namespace OstrelRTP::BitUtil
