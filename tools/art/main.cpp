// Draws every SVG under a folder, and writes the pictures as the GPU takes them, each with its smaller versions and
// packed, and an index of them. A sprite is named after its file. Its root element may carry:
//   data-slice="left top right bottom"   borders that keep their size when the sprite is stretched, in design units
//   data-scale="1"                       texels a design unit, 2 if absent
//   data-edge="solid"                    one plain colour to the very edge, so that it can be scaled without end

#include "platform/drawing/ArtPages.h"

#include <cairo/cairo.h>
#include <librsvg/rsvg.h>
#include <zstd.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <memory>
#include <set>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

constexpr int Margin = 2;     // transparent texels that are shown around a sprite: they smooth its edges
constexpr int Border = 8;     // around those, so that no smaller version mixes in a neighbour
constexpr int SolidInset = 6; // a solid sprite shows only the middle of its patch
constexpr double TexelsPerUnit = 2;
constexpr int SolidParts = 3;             // of a sprite: a panel with round corners is a cross
constexpr int SmallestSolidPart = 32 * 8; // texels

// Premultiplied by alpha. Outside it is transparent.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint32_t> texels;

    uint32_t At(int x, int y) const
    {
        if (x < 0 || y < 0 || x >= width || y >= height) return 0;
        return texels[static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)];
    }
};

int Channel(uint32_t texel, int channel) { return static_cast<int>(texel >> (8 * channel) & 255); }

struct Sprite {
    std::string name;
    Picture picture;
    double scale = TexelsPerUnit;
    bool isSolid = false;
    double left = 0, top = 0, width = 0, height = 0;          // the drawing in design units, y down
    double slice[4] = {};                                     // left, top, right, bottom
    int cutLeft = 0, cutTop = 0, cutWidth = 0, cutHeight = 0; // the part that isn't empty, in texels, with its margin
};

std::string ReadFile(const std::filesystem::path& path)
{
    std::ostringstream text;
    text << std::ifstream(path).rdbuf();
    return text.str();
}

std::vector<double> Numbers(const std::string& svg, const std::string& attribute)
{
    std::vector<double> numbers;
    const size_t start = svg.find(' ' + attribute + "=\"");
    if (start == std::string::npos) return numbers;
    const size_t from = start + attribute.size() + 3;
    std::istringstream text(svg.substr(from, svg.find('"', from) - from));
    for (double number; text >> number;)
        numbers.push_back(number);
    return numbers;
}

Picture Render(RsvgHandle& drawing, double width, double height)
{
    const std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface(
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, static_cast<int>(std::ceil(width)),
                                   static_cast<int>(std::ceil(height))),
        cairo_surface_destroy);
    cairo_t* context = cairo_create(surface.get());
    const RsvgRectangle viewport = {0, 0, width, height};
    GError* error = nullptr;
    const bool drawn = rsvg_handle_render_document(&drawing, context, &viewport, &error);
    cairo_destroy(context);
    if (!drawn) throw std::runtime_error(error->message);
    cairo_surface_flush(surface.get());

    Picture picture{cairo_image_surface_get_width(surface.get()), cairo_image_surface_get_height(surface.get()), {}};
    const unsigned char* row = cairo_image_surface_get_data(surface.get());
    for (int y = 0; y < picture.height; ++y, row += cairo_image_surface_get_stride(surface.get())) {
        const auto* texel = reinterpret_cast<const uint32_t*>(row);
        for (int x = 0; x < picture.width; ++x) // blue first turns to red first
            picture.texels.push_back((texel[x] & 0xFF00FF00) | (texel[x] >> 16 & 255) | (texel[x] & 255) << 16);
    }
    return picture;
}

void CutEmptyEdges(Sprite& sprite)
{
    const Picture& picture = sprite.picture;
    int left = picture.width, top = picture.height, right = -1, bottom = -1;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            if (Channel(picture.At(x, y), 3) == 0) continue;
            left = std::min(left, x);
            right = std::max(right, x);
            top = std::min(top, y);
            bottom = std::max(bottom, y);
        }
    }
    if (right < 0) throw std::runtime_error("is empty");
    // From an even texel on: a screen of half as many pixels shows the half-size version, pixel for pixel.
    sprite.cutLeft = (left - Margin) & ~1;
    sprite.cutTop = (top - Margin) & ~1;
    sprite.cutWidth = right + Margin + 1 - sprite.cutLeft;
    sprite.cutHeight = bottom + Margin + 1 - sprite.cutTop;
}

Sprite Draw(const std::filesystem::path& path)
{
    const std::string svg = ReadFile(path);
    Sprite sprite;
    sprite.name = path.stem();
    const auto box = Numbers(svg, "viewBox");
    if (box.size() != 4) throw std::runtime_error("has no viewBox");
    sprite.left = box[0];
    sprite.top = box[1];
    sprite.width = box[2];
    sprite.height = box[3];
    if (const auto scale = Numbers(svg, "data-scale"); !scale.empty()) sprite.scale = scale[0];
    if (const auto slice = Numbers(svg, "data-slice"); slice.size() == 4) std::ranges::copy(slice, sprite.slice);
    sprite.isSolid = svg.find(" data-edge=\"solid\"") != std::string::npos;

    GError* error = nullptr;
    const std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> drawing(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error), g_object_unref);
    if (!drawing) throw std::runtime_error(error->message);

    sprite.picture = Render(*drawing, sprite.width * sprite.scale, sprite.height * sprite.scale);
    CutEmptyEdges(sprite);
    return sprite;
}

std::vector<Sprite> DrawAll(const std::filesystem::path& folder)
{
    std::set<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.path().extension() == ".svg") files.insert(entry.path());

    std::vector<Sprite> sprites;
    std::set<std::string> names;
    for (const auto& path : files) {
        try {
            sprites.push_back(Draw(path));
            if (!names.insert(sprites.back().name).second) throw std::runtime_error("has the name of another sprite");
        } catch (const std::exception& error) {
            throw std::runtime_error(path.string() + " " + error.what());
        }
    }
    return sprites;
}

// What the GPU gets: the part that isn't empty within its border. A solid sprite has its colour there, too.
Picture Framed(const Sprite& sprite)
{
    const auto size = [](int cut) {
        constexpr int Unit = 1 << ArtPages::SmallestMipmap; // so that all versions have whole texels
        return (cut + 2 * Border + Unit - 1) / Unit * Unit;
    };
    Picture framed{size(sprite.cutWidth), size(sprite.cutHeight), {}};
    if (std::max(framed.width, framed.height) > ArtPages::Size)
        throw std::runtime_error(sprite.name + " is larger than a page");
    for (int y = 0; y < framed.height; ++y) {
        for (int x = 0; x < framed.width; ++x) {
            int column = x - Border + sprite.cutLeft;
            int row = y - Border + sprite.cutTop;
            if (sprite.isSolid) {
                column = std::clamp(column, 0, sprite.picture.width - 1);
                row = std::clamp(row, 0, sprite.picture.height - 1);
            }
            framed.texels.push_back(sprite.picture.At(column, row));
        }
    }
    return framed;
}

Picture Halved(const Picture& picture)
{
    Picture half{(picture.width + 1) / 2, (picture.height + 1) / 2, {}};
    for (int y = 0; y < half.height; ++y) {
        for (int x = 0; x < half.width; ++x) {
            uint32_t texel = 0;
            for (int part = 0; part < 4; ++part) {
                int sum = 2;
                for (const int place : {0, 1, 2, 3})
                    sum += Channel(picture.At(2 * x + place % 2, 2 * y + place / 2), part);
                texel |= static_cast<uint32_t>(sum / 4) << (8 * part);
            }
            half.texels.push_back(texel);
        }
    }
    return half;
}

std::vector<char> Packed(const Picture& picture)
{
    constexpr int Effort = 19; // the most that needs no more memory to unpack
    const size_t size = picture.texels.size() * sizeof(uint32_t);
    std::vector<char> packed(ZSTD_compressBound(size));
    const size_t packedSize = ZSTD_compress(packed.data(), packed.size(), picture.texels.data(), size, Effort);
    if (ZSTD_isError(packedSize)) throw std::runtime_error(ZSTD_getErrorName(packedSize));
    packed.resize(packedSize);
    return packed;
}

struct Area {
    int left = 0, top = 0, right = 0, bottom = 0;
};

// Tells how many marked texels an area has.
class Count {
public:
    Count(const Picture& picture, const std::vector<bool>& isMarked)
        : m_width(picture.width + 1), m_sums(static_cast<size_t>(m_width) * (picture.height + 1))
    {
        for (int y = 1; y <= picture.height; ++y)
            for (int x = 1; x < m_width; ++x)
                m_sums[Index(x, y)] = isMarked[static_cast<size_t>((y - 1) * picture.width + x - 1)] + At(x - 1, y) +
                                      At(x, y - 1) - At(x - 1, y - 1);
    }
    int In(const Area& area) const
    {
        return At(area.right, area.bottom) - At(area.left, area.bottom) - At(area.right, area.top) +
               At(area.left, area.top);
    }

private:
    size_t Index(int x, int y) const { return static_cast<size_t>(y * m_width + x); }
    int At(int x, int y) const { return m_sums[Index(x, y)]; } // above and to the left of that corner

    int m_width;
    std::vector<int> m_sums;
};

// The solid rectangle with the most texels that are new.
Area FindLargest(const Picture& picture, const std::vector<bool>& isSolid, const Count& news)
{
    Area largest;
    std::vector<int> heights(static_cast<size_t>(picture.width) + 1); // how far it is solid upwards from this row
    for (int y = 0; y < picture.height; ++y) {
        std::vector<int> rising; // columns whose heights grow
        for (int x = 0; x <= picture.width; ++x) {
            const bool ends = x == picture.width || !isSolid[static_cast<size_t>(y * picture.width + x)];
            heights[static_cast<size_t>(x)] = ends ? 0 : heights[static_cast<size_t>(x)] + 1;
            while (!rising.empty() && heights[static_cast<size_t>(rising.back())] >= heights[static_cast<size_t>(x)]) {
                const int height = heights[static_cast<size_t>(rising.back())];
                rising.pop_back();
                const Area found{rising.empty() ? 0 : rising.back() + 1, y + 1 - height, x, y + 1};
                if (news.In(found) > news.In(largest)) largest = found;
            }
            rising.push_back(x);
        }
    }
    return largest;
}

// Where a picture hides whatever lies below it. The parts overlap, so that nothing is seen between them.
std::vector<Area> FindSolidParts(const Picture& picture)
{
    std::vector<bool> isSolid;
    for (const uint32_t texel : picture.texels)
        isSolid.push_back(Channel(texel, 3) == 255);
    std::vector<bool> isNew = isSolid;
    std::vector<Area> parts;
    while (parts.size() < SolidParts) {
        const Count news(picture, isNew);
        const Area part = FindLargest(picture, isSolid, news);
        if (news.In(part) < SmallestSolidPart) break;
        parts.push_back(part);
        for (int y = part.top; y < part.bottom; ++y)
            std::fill_n(isNew.begin() + y * picture.width + part.left, part.right - part.left, false);
    }
    return parts;
}

// A line a sprite: name; where its picture begins in the other file, in bytes, and the picture's width and height; then
// left, bottom, right and top of what is shown of the picture, in texels, y down; and in design units, y up, from the
// sprite's origin: the same of what that shows, of the whole drawing, and of its borders; at last the number of its
// solid parts, and each of them in texels.
void Write(const std::vector<Sprite>& sprites, const std::filesystem::path& folder)
{
    std::ofstream index(folder / "sprites.txt");
    std::ofstream pictures(folder / "sprites.packed", std::ios::binary);
    index << sprites.size() << '\n';
    for (const Sprite& sprite : sprites) {
        const auto start = pictures.tellp();
        Picture picture = Framed(sprite);
        const int width = picture.width, height = picture.height;
        const std::vector<Area> solid = FindSolidParts(picture);
        for (int version = 0; version <= ArtPages::SmallestVersion + ArtPages::SmallestMipmap; ++version) {
            const std::vector<char> packed = Packed(picture);
            pictures.write(packed.data(), static_cast<std::streamsize>(packed.size()));
            picture = Halved(picture);
        }

        const int inset = sprite.isSolid ? SolidInset + Margin : 0;
        double left = sprite.left + sprite.cutLeft / sprite.scale;
        double top = sprite.top + sprite.cutTop / sprite.scale;
        double right = left + sprite.cutWidth / sprite.scale;
        double bottom = top + sprite.cutHeight / sprite.scale;
        if (sprite.isSolid) {
            left = sprite.left;
            top = sprite.top;
            right = sprite.left + sprite.width;
            bottom = sprite.top + sprite.height;
        }
        index << sprite.name << ' ' << start << ' ' << width << ' ' << height << ' ' << Border + inset << ' '
              << Border + sprite.cutHeight - inset << ' ' << Border + sprite.cutWidth - inset << ' ' << Border + inset
              << ' ' << left << ' ' << -bottom << ' ' << right << ' ' << -top << ' ' << sprite.left << ' '
              << -(sprite.top + sprite.height) << ' ' << sprite.left + sprite.width << ' ' << -sprite.top << ' '
              << sprite.slice[0] << ' ' << sprite.slice[3] << ' ' << sprite.slice[2] << ' ' << sprite.slice[1] << ' '
              << solid.size();
        for (const Area& part : solid)
            index << ' ' << part.left << ' ' << part.bottom << ' ' << part.right << ' ' << part.top;
        index << '\n';
    }
    if (!index || !pictures) throw std::runtime_error("can't write into " + folder.string());
}

} // namespace

int main(int argc, char** argv)
{
    if (argc != 3) {
        std::cerr << "usage: draw_art ART-FOLDER OUTPUT-FOLDER\n";
        return 2;
    }
    try {
        const std::filesystem::path output = argv[2];
        std::filesystem::create_directories(output);
        Write(DrawAll(argv[1]), output);
    } catch (const std::exception& error) {
        std::cerr << "draw_art: " << error.what() << '\n';
        return 1;
    }
}
