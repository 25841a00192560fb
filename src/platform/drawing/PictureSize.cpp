#include "platform/drawing/PictureSize.h"

namespace {

// Reads a number of two bytes, the higher byte first. Returns 0 beyond the end of the file.
int64_t ReadShort(std::span<const std::byte> bytes, size_t offset)
{
    if (offset + 2 > bytes.size()) return 0;
    return std::to_integer<int64_t>(bytes[offset]) << 8 | std::to_integer<int64_t>(bytes[offset + 1]);
}

int64_t ReadLong(std::span<const std::byte> bytes, size_t offset)
{
    return ReadShort(bytes, offset) << 16 | ReadShort(bytes, offset + 2);
}

} // namespace

std::optional<PictureSize> ReadPictureSize(std::span<const std::byte> bytes)
{
    constexpr int64_t PngStart = 0x8950, JpegStart = 0xFFD8;

    if (ReadShort(bytes, 0) == PngStart) return PictureSize{ReadLong(bytes, 16), ReadLong(bytes, 20)};
    if (ReadShort(bytes, 0) != JpegStart) return {};
    // A JPEG file is a row of segments, each with a marker and its length. The size is in the segment that begins the
    // picture, whose marker is between 0xFFC0 and 0xFFCF. Some markers in that range belong to tables.
    for (size_t offset = 2; offset + 2 <= bytes.size();) {
        const int64_t marker = ReadShort(bytes, offset);
        if (marker == 0xFFFF) { // a fill byte before the marker
            ++offset;
            continue;
        }
        const bool isTable = marker == 0xFFC4 || marker == 0xFFC8 || marker == 0xFFCC;
        if (marker >= 0xFFC0 && marker <= 0xFFCF && !isTable)
            return PictureSize{ReadShort(bytes, offset + 7), ReadShort(bytes, offset + 5)}; // the height comes first
        if (marker < 0xFFC0) return {};
        offset += 2 + static_cast<size_t>(ReadShort(bytes, offset + 2));
    }
    return {};
}
