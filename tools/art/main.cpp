// Draws all SVG files of a folder, and writes them as compressed pictures that the GPU can load, each with its smaller
// versions, and an index of them. A sprite is named after its file. The root element of the SVG may have these
// attributes:
//   data-slice="left top right bottom"   borders that keep their size when the sprite is stretched, in design units
//   data-scale="1"                       texels per design unit; without it, 2
//   data-edge="solid"                    one plain colour up to the edge: the sprite can be scaled to any size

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

// All in texels.
constexpr int Margin = 2;     // transparent, and drawn with the sprite: smooths its edges
constexpr int Border = 8;     // around the margin: keeps the sprite's smaller versions from mixing with its neighbours
constexpr int SolidInset = 6; // how much of its edge a solid sprite doesn't show
constexpr int SmallestSolidPart = 32 * 8; // the area from which a part is worth listing

constexpr double TexelsPerUnit = 2;
constexpr int MostSolidParts = 3; // of a sprite; the solid part of a panel with round corners is a cross of two

// Colours are premultiplied by alpha. Texels outside the picture are transparent.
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
    double scale = TexelsPerUnit; // texels per design unit
    bool isSolid = false;
    double left = 0, top = 0, width = 0, height = 0;          // the drawing in design units, y down
    double slice[4] = {};                                     // left, top, right, bottom
    int cutLeft = 0, cutTop = 0, cutWidth = 0, cutHeight = 0; // the part that isn't empty, with its margin, in texels
};

std::string ReadFile(const std::filesystem::path& path)
{
    std::ostringstream text;
    text << std::ifstream(path).rdbuf();
    return text.str();
}

// Returns the numbers in the attribute. Returns none if there is no such attribute.
std::vector<double> ReadNumbers(const std::string& svg, const std::string& attribute)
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
        for (int x = 0; x < picture.width; ++x) // swaps blue and red
            picture.texels.push_back((texel[x] & 0xFF00FF00) | (texel[x] >> 16 & 255) | (texel[x] & 255) << 16);
    }
    return picture;
}

// Finds the part of the drawing that isn't empty.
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
    // Starts at even texels, so that a texel of the half-size version matches a pixel of a screen that is half as
    // large.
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
    const auto box = ReadNumbers(svg, "viewBox");
    if (box.size() != 4) throw std::runtime_error("has no viewBox");
    sprite.left = box[0];
    sprite.top = box[1];
    sprite.width = box[2];
    sprite.height = box[3];
    if (const auto scale = ReadNumbers(svg, "data-scale"); !scale.empty()) sprite.scale = scale[0];
    if (const auto slice = ReadNumbers(svg, "data-slice"); slice.size() == 4) std::ranges::copy(slice, sprite.slice);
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

// Returns the part of the sprite that isn't empty, with a border around it: transparent, or of the colour of a solid
// sprite.
Picture WithBorder(const Sprite& sprite)
{
    const auto size = [](int cut) {
        constexpr int Unit = 1 << ArtPages::SmallestMipmap; // multiples of it can be halved that often
        return (cut + 2 * Border + Unit - 1) / Unit * Unit;
    };
    Picture bordered{size(sprite.cutWidth), size(sprite.cutHeight), {}};
    if (std::max(bordered.width, bordered.height) > ArtPages::Size)
        throw std::runtime_error(sprite.name + " is larger than a page");
    for (int y = 0; y < bordered.height; ++y) {
        for (int x = 0; x < bordered.width; ++x) {
            int column = x - Border + sprite.cutLeft;
            int row = y - Border + sprite.cutTop;
            if (sprite.isSolid) {
                column = std::clamp(column, 0, sprite.picture.width - 1);
                row = std::clamp(row, 0, sprite.picture.height - 1);
            }
            bordered.texels.push_back(sprite.picture.At(column, row));
        }
    }
    return bordered;
}

Picture Halved(const Picture& picture)
{
    Picture half{(picture.width + 1) / 2, (picture.height + 1) / 2, {}};
    for (int y = 0; y < half.height; ++y) {
        for (int x = 0; x < half.width; ++x) {
            uint32_t texel = 0;
            for (int channel = 0; channel < 4; ++channel) {
                int sum = 2; // so that the division by 4 rounds
                for (const int corner : {0, 1, 2, 3})
                    sum += Channel(picture.At(2 * x + corner % 2, 2 * y + corner / 2), channel);
                texel |= static_cast<uint32_t>(sum / 4) << (8 * channel);
            }
            half.texels.push_back(texel);
        }
    }
    return half;
}

std::vector<char> Compress(const Picture& picture)
{
    constexpr int Level = 19; // higher ones need more memory to decompress
    const size_t size = picture.texels.size() * sizeof(uint32_t);
    std::vector<char> compressed(ZSTD_compressBound(size));
    const size_t compressedSize =
        ZSTD_compress(compressed.data(), compressed.size(), picture.texels.data(), size, Level);
    if (ZSTD_isError(compressedSize)) throw std::runtime_error(ZSTD_getErrorName(compressedSize));
    compressed.resize(compressedSize);
    return compressed;
}

struct Area {
    int left = 0, top = 0, right = 0, bottom = 0;
};

// Counts the marked texels in any area quickly, from sums that are computed once.
class MarkedTexels {
public:
    MarkedTexels(const Picture& picture, const std::vector<bool>& isMarked)
        : m_width(picture.width + 1), m_sums(static_cast<size_t>(m_width) * (picture.height + 1))
    {
        for (int y = 1; y <= picture.height; ++y)
            for (int x = 1; x < m_width; ++x)
                m_sums[Index(x, y)] = isMarked[static_cast<size_t>((y - 1) * picture.width + x - 1)] + At(x - 1, y) +
                                      At(x, y - 1) - At(x - 1, y - 1);
    }
    int CountIn(const Area& area) const
    {
        return At(area.right, area.bottom) - At(area.left, area.bottom) - At(area.right, area.top) +
               At(area.left, area.top);
    }

private:
    size_t Index(int x, int y) const { return static_cast<size_t>(y * m_width + x); }
    // Returns the number of marked texels above and to the left of a corner.
    int At(int x, int y) const { return m_sums[Index(x, y)]; }

    int m_width;
    std::vector<int> m_sums;
};

// Returns the solid rectangle with the most uncovered texels: those that belong to no earlier part.
Area FindLargest(const Picture& picture, const std::vector<bool>& isSolid, const MarkedTexels& uncovered)
{
    Area largest;
    // By column: how many texels are solid from the current row upwards.
    std::vector<int> heights(static_cast<size_t>(picture.width) + 1);
    for (int y = 0; y < picture.height; ++y) {
        std::vector<int> rising; // columns whose heights grow
        for (int x = 0; x <= picture.width; ++x) {
            // The column behind the last one ends all rectangles.
            const bool ends = x == picture.width || !isSolid[static_cast<size_t>(y * picture.width + x)];
            heights[static_cast<size_t>(x)] = ends ? 0 : heights[static_cast<size_t>(x)] + 1;
            while (!rising.empty() && heights[static_cast<size_t>(rising.back())] >= heights[static_cast<size_t>(x)]) {
                const int height = heights[static_cast<size_t>(rising.back())];
                rising.pop_back();
                const Area found{rising.empty() ? 0 : rising.back() + 1, y + 1 - height, x, y + 1};
                if (uncovered.CountIn(found) > uncovered.CountIn(largest)) largest = found;
            }
            rising.push_back(x);
        }
    }
    return largest;
}

// Returns areas in which the picture hides everything below it. They may overlap, which leaves no gaps between them.
std::vector<Area> FindSolidParts(const Picture& picture)
{
    std::vector<bool> isSolid;
    for (const uint32_t texel : picture.texels)
        isSolid.push_back(Channel(texel, 3) == 255);
    std::vector<bool> isUncovered = isSolid;
    std::vector<Area> parts;
    while (parts.size() < MostSolidParts) {
        const MarkedTexels uncovered(picture, isUncovered);
        const Area part = FindLargest(picture, isSolid, uncovered);
        if (uncovered.CountIn(part) < SmallestSolidPart) break;
        parts.push_back(part);
        for (int y = part.top; y < part.bottom; ++y)
            std::fill_n(isUncovered.begin() + y * picture.width + part.left, part.right - part.left, false);
    }
    return parts;
}

// Writes the compressed pictures into one file, and an index with a line for each sprite:
// - its name
// - the offset of its picture in the other file in bytes, and the picture's width and height
// - the part of the picture to show: left, bottom, right and top, in texels from the upper left corner
// - two areas in design units from the sprite's origin, y up, each as left, bottom, right and top: what the shown part
//   covers, and the whole drawing
// - the widths of the left, bottom, right and top borders that aren't stretched, in design units
// - the number of its solid parts, and each of them in texels
void Write(const std::vector<Sprite>& sprites, const std::filesystem::path& folder)
{
    std::ofstream index(folder / "sprites.txt");
    std::ofstream pictures(folder / "sprites.packed", std::ios::binary);
    index << sprites.size() << '\n';
    for (const Sprite& sprite : sprites) {
        const auto start = pictures.tellp();
        Picture picture = WithBorder(sprite);
        const int width = picture.width, height = picture.height;
        const std::vector<Area> solid = FindSolidParts(picture);
        for (int halvings = 0; halvings <= ArtPages::MaxHalvings + ArtPages::SmallestMipmap; ++halvings) {
            const std::vector<char> compressed = Compress(picture);
            pictures.write(compressed.data(), static_cast<std::streamsize>(compressed.size()));
            picture = Halved(picture);
        }

        // A solid sprite leaves out its soft edge, and the rest covers the whole drawing.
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
