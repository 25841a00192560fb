/*
 * Converts pictures between PNG or JPEG bytes and RGBA pixels in memory, and looks up single
 * pixels or blended colours. Files and resources both end in `Decode`, which checks the size, lets
 * SDL_image decode, converts the result to one pixel format and copies it row by row. Encoding
 * goes the opposite way: the pixels are copied into an SDL surface, which SDL_image writes into a
 * buffer that grows. Both directions turn the rows over, so a change to the row order in one must
 * be matched in the other.
 */
#include "platform/drawing/Texture.h"

#include "platform/drawing/Gpu.h"
#include "platform/drawing/PictureSize.h"
#include "platform/drawing/Screen.h"
#include "platform/files/Resources.h"
#include "platform/log/Debug.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>

namespace {

// The bytes lie in memory as red, green, blue, alpha on every platform, like the members of
// `Pixel`, so whole rows can be copied with `memcpy`.
constexpr Uint32 PixelFormat = SDL_PIXELFORMAT_RGBA32;
constexpr int64_t MostPixels = 64'000'000; // more than the photos of a phone have
constexpr int KeepsStream = 0;             // SDL_image leaves the stream open
constexpr int ClosesStream = 1;

// Runs before the decoder, so that a small file that claims a huge size is refused before memory
// is taken for its pixels. Dividing avoids the overflow that width times height could have, and
// the test for a positive width must come first. At a width of 8000, up to 8000 rows pass.
bool IsUsablePicture(std::span<const std::byte> bytes)
{
    const auto size = ReadPictureSize(bytes);
    return size && size->width > 0 && size->height > 0 && size->height <= MostPixels / size->width;
}

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// A stream that SDL can write into, and that grows as needed: SDL's own streams in memory have a fixed size.
class GrowingStream {
public:
    GrowingStream() : m_stream(SDL_AllocRW())
    {
        m_stream->type = SDL_RWOPS_UNKNOWN;
        // The callbacks find their object through this pointer, so a `GrowingStream` must stay
        // where it was built; that is why it can't be copied.
        m_stream->hidden.unknown.data1 = this;
        m_stream->size = [](SDL_RWops* stream) { return static_cast<Sint64>(Of(stream).bytes.size()); };
        m_stream->seek = [](SDL_RWops* stream, Sint64 offset, int whence) {
            GrowingStream& output = Of(stream);
            const Sint64 from = whence == RW_SEEK_SET   ? 0
                                : whence == RW_SEEK_CUR ? static_cast<Sint64>(output.m_offset)
                                                        : static_cast<Sint64>(output.bytes.size());
            // A position before the start becomes 0. One beyond the end is kept, and the next
            // write fills the gap with zeros.
            output.m_offset = static_cast<size_t>(std::max<Sint64>(0, from + offset));
            return static_cast<Sint64>(output.m_offset);
        };
        m_stream->read = [](SDL_RWops*, void*, size_t, size_t) { return size_t{0}; };
        m_stream->write = [](SDL_RWops* stream, const void* data, size_t size, size_t count) {
            GrowingStream& output = Of(stream);
            // Grows only by what reaches past the end: with 10 bytes, writing 3 at offset 4 leaves
            // 10, while writing 3 at offset 9 makes 12.
            output.bytes.resize(std::max(output.bytes.size(), output.m_offset + size * count));
            std::memcpy(output.bytes.data() + output.m_offset, data, size * count);
            output.m_offset += size * count;
            // SDL expects the number of items written here, not of bytes.
            return count;
        };
        // Frees nothing, since the destructor releases the stream.
        m_stream->close = [](SDL_RWops*) { return 0; };
    }
    ~GrowingStream() { SDL_FreeRW(m_stream); }
    GrowingStream(const GrowingStream&) = delete;
    GrowingStream& operator=(const GrowingStream&) = delete;

    SDL_RWops* Stream() const { return m_stream; }
    std::vector<std::byte> bytes;

private:
    static GrowingStream& Of(SDL_RWops* stream) { return *static_cast<GrowingStream*>(stream->hidden.unknown.data1); }

    SDL_RWops* m_stream;
    size_t m_offset = 0;
};

// Copies the picture for SDL, with the top row first, as in files.
Surface ToSurface(const Texture& texture)
{
    Surface surface(
        SDL_CreateRGBSurfaceWithFormat(/*flags=*/0, texture.GetWidth(), texture.GetHeight(), /*depth=*/32, PixelFormat),
        SDL_FreeSurface);
    if (!surface) throw std::bad_alloc();
    const size_t width = static_cast<size_t>(texture.GetWidth());
    // Goes row by row because a surface may pad its rows, so `pitch` can exceed the width in
    // bytes. With 3 rows, row 0 of the surface comes from row 2 of the texture.
    for (int y = 0; y < texture.GetHeight(); ++y)
        std::memcpy(static_cast<std::byte*>(surface->pixels) + static_cast<ptrdiff_t>(y) * surface->pitch,
                    texture.Pixels().data() + static_cast<size_t>(texture.GetHeight() - 1 - y) * width,
                    width * sizeof(Pixel));
    return surface;
}

} // namespace

// A size below 1 becomes 1, so there is at least one pixel. `m_pixels` is sized from the two
// members, which must therefore stay declared before it.
Texture::Texture(int width, int height, Pixel fill)
    : m_width(std::max(1, width)), m_height(std::max(1, height)), m_pixels(size_t(m_width) * size_t(m_height), fill)
{
}

Texture::~Texture() = default;

std::shared_ptr<Texture> Texture::Decode(std::span<const std::byte> bytes)
{
    if (!IsUsablePicture(bytes)) {
        Debug::LogWarning("This is no PNG or JPEG picture of a usable size");
        return nullptr;
    }
    // The stream reads from the caller's bytes without copying them. SDL_image closes it even when
    // decoding fails.
    SDL_RWops* stream = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
    const Surface read(stream ? IMG_Load_RW(stream, ClosesStream) : nullptr, SDL_FreeSurface);
    const Surface surface(read ? SDL_ConvertSurfaceFormat(read.get(), PixelFormat, /*flags=*/0) : nullptr,
                          SDL_FreeSurface);
    // A failure in any of the three steps above arrives here as null, with SDL's message still
    // set.
    if (!surface) {
        Debug::LogWarning(std::string("This picture is broken: ") + SDL_GetError());
        return nullptr;
    }
    auto texture = std::make_shared<Texture>(surface->w, surface->h);
    for (int y = 0; y < surface->h; ++y) // a file begins with the top row, a `Texture` with the lowest
        std::memcpy(texture->m_pixels.data() +
                        static_cast<size_t>(surface->h - 1 - y) * static_cast<size_t>(surface->w),
                    static_cast<const std::byte*>(surface->pixels) + static_cast<ptrdiff_t>(y) * surface->pitch,
                    static_cast<size_t>(surface->w) * sizeof(Pixel));
    return texture;
}

std::shared_ptr<Texture> Texture::Read(const std::filesystem::path& file)
{
    std::ifstream stream(file, std::ios::binary);
    const std::string bytes((std::istreambuf_iterator<char>(stream)), {});
    return Decode(std::as_bytes(std::span(bytes)));
}

std::shared_ptr<const Texture> Texture::Load(std::string_view name)
{
    auto file = Resources::Load("textures/" + std::string(name) + ".png");
    if (!file) file = Resources::Load("pictures/" + std::string(name) + ".png");
    // Nothing is kept here: each call decodes again and returns a separate texture.
    return file ? Decode(file->Bytes()) : nullptr;
}

std::vector<std::byte> Texture::EncodePng() const
{
    GrowingStream output;
    // The temporary surface lives until the end of this statement, and so throughout the encoding.
    IMG_SavePNG_RW(ToSurface(*this).get(), output.Stream(), KeepsStream);
    // A member isn't moved automatically on return, so without `std::move` all the bytes would be
    // copied.
    return std::move(output.bytes);
}

std::vector<std::byte> Texture::EncodeJpeg(int quality) const
{
    GrowingStream output;
    IMG_SaveJPG_RW(ToSurface(*this).get(), output.Stream(), KeepsStream, quality);
    return std::move(output.bytes);
}

bool Texture::WritePng(const std::filesystem::path& file) const
{
    const std::vector<std::byte> bytes = EncodePng();
    std::error_code error; // ignored: without a folder the stream fails, too
    std::filesystem::create_directories(file.parent_path(), error);
    std::ofstream stream(file, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    return !bytes.empty() && stream.good();
}

void Texture::ReadBack()
{
    if (Gpu* gpu = Screen::GetGpu()) gpu->ReadPixels(*this);
}

Pixel Texture::GetPixel(int x, int y) const
{
    // The upper limits can't be below 0, as the constructor makes both sides at least 1.
    x = std::clamp(x, 0, m_width - 1);
    y = std::clamp(y, 0, m_height - 1);
    return m_pixels[size_t(y) * size_t(m_width) + size_t(x)];
}

void Texture::SetPixel(int x, int y, Pixel pixel)
{
    if (x < 0 || y < 0 || x >= m_width || y >= m_height) return;
    m_pixels[size_t(y) * size_t(m_width) + size_t(x)] = pixel;
}

Color Texture::Sample(float u, float v) const
{
    // Half a pixel less, since a pixel has its colour in its middle.
    const float x = u * static_cast<float>(m_width) - 0.5f;
    const float y = v * static_cast<float>(m_height) - 0.5f;
    // Rounds down, not towards zero, so that the fraction stays between 0 and 1 at the left edge
    // too. For `u` = 0, `x` is -0.5, `left` is -1 and `across` is 0.5; `GetPixel` then turns
    // column -1 into 0, and both sides have the edge's colour.
    const int left = static_cast<int>(std::floor(x));
    const int bottom = static_cast<int>(std::floor(y));
    const auto at = [&](int column, int row) {
        const Pixel pixel = GetPixel(column, row);
        return Color{pixel.r / 255.0f, pixel.g / 255.0f, pixel.b / 255.0f, pixel.a / 255.0f};
    };
    const float across = x - static_cast<float>(left);
    // Blends along the lower and the upper row first, then between the two results. In a picture 4
    // wide, `u` = 0.5 gives `x` = 1.5: equal parts of columns 1 and 2.
    return Lerp(Lerp(at(left, bottom), at(left + 1, bottom), across),
                Lerp(at(left, bottom + 1), at(left + 1, bottom + 1), across), y - static_cast<float>(bottom));
}
