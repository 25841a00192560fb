#include "platform/device/PictureOrientation.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <string_view>

namespace {

// What marks the parts of a JPEG file.
constexpr uint32_t FileBegin = 0xFFD8, SegmentMark = 0xFF, ExifSegment = 0xE1, PictureSegment = 0xDA;

constexpr uint16_t OrientationTag = 0x0112;
// What `ReadPictureOrientation` returns for the values 1 to 8 in the file: 0 upright, 1 upside down, 2 rotated left,
// 3 rotated right, 4 to 7 the same four mirrored.
constexpr int OrientationOfExif[] = {0, 4, 1, 5, 7, 2, 6, 3};

// Reads numbers of either byte order. Beyond the end of the bytes it reads 0.
struct NumberReader {
    std::span<const std::byte> bytes;
    bool littleEndian = false;

    uint32_t Read(size_t offset, size_t size) const
    {
        if (offset > bytes.size() || size > bytes.size() - offset) return 0;
        uint32_t value = 0;
        for (size_t i = 0; i < size; ++i)
            value = value << 8 | std::to_integer<uint32_t>(bytes[offset + (littleEndian ? size - 1 - i : i)]);
        return value;
    }
};

// `exif` is what the camera has noted about the picture. It begins with "II" if its numbers are little-endian. At byte
// 4 is the offset of a directory: a count, and then entries of 12 bytes, each with a tag at byte 0 and a value at
// byte 8.
int ReadExif(std::span<const std::byte> exif)
{
    const NumberReader numbers{exif, exif.size() > 1 && exif[0] == std::byte{'I'}};
    const size_t directory = numbers.Read(4, 4);
    const size_t count = numbers.Read(directory, 2);
    for (size_t i = 0; i < count; ++i) {
        const size_t entry = directory + 2 + i * 12;
        if (numbers.Read(entry, 2) != OrientationTag) continue;
        const uint32_t number = numbers.Read(entry + 8, 2);
        return number >= 1 && number <= 8 ? OrientationOfExif[number - 1] : 0;
    }
    return 0;
}

} // namespace

int ReadPictureOrientation(std::span<const std::byte> file)
{
    constexpr std::string_view ExifMark{"Exif\0\0", 6};
    const NumberReader jpeg{file};
    if (jpeg.Read(0, 2) != FileBegin) return 0;
    // Each segment has a mark, its kind, and a length, which counts its own two bytes, too.
    for (size_t offset = 2; jpeg.Read(offset, 1) == SegmentMark;) {
        const uint32_t kind = jpeg.Read(offset + 1, 1);
        const size_t length = jpeg.Read(offset + 2, 2);
        const bool isDamaged = length < 2 || length > file.size() - offset - 2;
        if (kind == PictureSegment || isDamaged) return 0;
        const auto content = file.subspan(offset + 4, length - 2);
        if (kind == ExifSegment && content.size() > ExifMark.size() &&
            std::memcmp(content.data(), ExifMark.data(), ExifMark.size()) == 0)
            return ReadExif(content.subspan(ExifMark.size()));
        offset += 2 + length;
    }
    return 0;
}
