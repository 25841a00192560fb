#include "platform/drawing/PictureSize.h"

namespace {

// A number of two bytes, the higher first; 0 beyond the end of the file.
int64_t ReadShort(std::span<const std::byte> bytes, size_t place)
{
    if (place + 2 > bytes.size()) return 0;
    return std::to_integer<int64_t>(bytes[place]) << 8 | std::to_integer<int64_t>(bytes[place + 1]);
}

int64_t ReadLong(std::span<const std::byte> bytes, size_t place)
{
    return ReadShort(bytes, place) << 16 | ReadShort(bytes, place + 2);
}

} // namespace

std::optional<PictureSize> ReadPictureSize(std::span<const std::byte> bytes)
{
    constexpr int64_t PngStart = 0x8950, JpegStart = 0xFFD8;

    if (ReadShort(bytes, 0) == PngStart) return PictureSize{ReadLong(bytes, 16), ReadLong(bytes, 20)};
    if (ReadShort(bytes, 0) != JpegStart) return {};
    // A row of segments, each with its mark and length, until the one that begins the picture.
    for (size_t place = 2; place + 2 <= bytes.size();) {
        const int64_t mark = ReadShort(bytes, place);
        if (mark == 0xFFFF) { // a mark may have fill bytes before it
            ++place;
            continue;
        }
        const bool isTable = mark == 0xFFC4 || mark == 0xFFC8 || mark == 0xFFCC;
        if (mark >= 0xFFC0 && mark <= 0xFFCF && !isTable)
            return PictureSize{ReadShort(bytes, place + 7), ReadShort(bytes, place + 5)};
        if (mark < 0xFFC0) return {};
        place += 2 + static_cast<size_t>(ReadShort(bytes, place + 2));
    }
    return {};
}
