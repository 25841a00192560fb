#include "platform/device/PictureOrientation.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <string_view>

namespace {

constexpr uint16_t OrientationTag = 0x0112;
// What `ReadPictureOrientation` returns for the numbers 1 to 8 in the file.
constexpr int Codes[] = {0, 4, 1, 5, 7, 2, 6, 3};

// Numbers of either byte order; 0 beyond the end.
struct Reader {
    std::span<const std::byte> bytes;
    bool littleEndian = false;

    uint32_t Read(size_t place, size_t size) const
    {
        if (place > bytes.size() || size > bytes.size() - place) return 0;
        uint32_t value = 0;
        for (size_t i = 0; i < size; ++i)
            value = value << 8 | std::to_integer<uint32_t>(bytes[place + (littleEndian ? size - 1 - i : i)]);
        return value;
    }
};

int ReadNotes(std::span<const std::byte> notes)
{
    const Reader file{notes, notes.size() > 1 && notes[0] == std::byte{'I'}};
    const size_t directory = file.Read(4, 4);
    const size_t count = file.Read(directory, 2);
    for (size_t i = 0; i < count; ++i) {
        const size_t entry = directory + 2 + i * 12;
        if (file.Read(entry, 2) != OrientationTag) continue;
        const uint32_t number = file.Read(entry + 8, 2);
        return number >= 1 && number <= 8 ? Codes[number - 1] : 0;
    }
    return 0;
}

} // namespace

int ReadPictureOrientation(std::span<const std::byte> file)
{
    constexpr std::string_view Mark{"Exif\0\0", 6};
    const Reader jpeg{file};
    if (jpeg.Read(0, 2) != 0xFFD8) return 0;
    for (size_t place = 2; jpeg.Read(place, 1) == 0xFF;) {
        const uint32_t kind = jpeg.Read(place + 1, 1);
        const size_t length = jpeg.Read(place + 2, 2);
        if (kind == 0xDA || length < 2 || length > file.size() - place - 2) return 0; // the picture itself begins
        const auto content = file.subspan(place + 4, length - 2);
        if (kind == 0xE1 && content.size() > Mark.size() && std::memcmp(content.data(), Mark.data(), Mark.size()) == 0)
            return ReadNotes(content.subspan(Mark.size()));
        place += 2 + length;
    }
    return 0;
}
