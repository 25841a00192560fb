// Draws every SVG under a folder into the pages of one atlas and writes an index of the sprites. A sprite is named
// after its file. Its root element may carry:
//   data-slice="left top right bottom"   borders that keep their size when the sprite is stretched, in design units
//   data-scale="1"                       texels a design unit, 2 if absent
//   data-edge="solid"                    one plain colour to the very edge, so that it can be scaled without end

#include <cairo/cairo.h>
#include <librsvg/rsvg.h>

#define STB_RECT_PACK_IMPLEMENTATION
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_rect_pack.h>
#pragma clang diagnostic pop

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

constexpr int PageSize = 2048;
constexpr int Margin = 2;     // transparent texels kept around a sprite: they smooth its edges
constexpr int Gap = 12;       // free texels between sprites: smaller mipmaps don't mix neighbours
constexpr int SolidInset = 6; // a solid sprite shows only the middle of its patch
constexpr double TexelsPerUnit = 2;

struct Surface {
    explicit Surface(int width, int height)
        : handle(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy)
    {
    }
    int Width() const { return cairo_image_surface_get_width(handle.get()); }
    int Height() const { return cairo_image_surface_get_height(handle.get()); }
    uint32_t Texel(int x, int y) const
    {
        const unsigned char* row = cairo_image_surface_get_data(handle.get()) +
                                   static_cast<ptrdiff_t>(y) * cairo_image_surface_get_stride(handle.get());
        return reinterpret_cast<const uint32_t*>(row)[x];
    }

    std::shared_ptr<cairo_surface_t> handle;
};

struct Sprite {
    std::string name;
    Surface surface{1, 1};
    double scale = TexelsPerUnit;
    bool isSolid = false;
    double left = 0, top = 0, width = 0, height = 0;          // the drawing in design units, y down
    double slice[4] = {};                                     // left, top, right, bottom
    int x = 0, y = 0, page = 0;                               // in the atlas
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

void CutEmptyEdges(Sprite& sprite)
{
    const Surface& surface = sprite.surface;
    int left = surface.Width(), top = surface.Height(), right = -1, bottom = -1;
    for (int y = 0; y < surface.Height(); ++y) {
        for (int x = 0; x < surface.Width(); ++x) {
            if (surface.Texel(x, y) >> 24 == 0) continue;
            left = std::min(left, x);
            right = std::max(right, x);
            top = std::min(top, y);
            bottom = std::max(bottom, y);
        }
    }
    if (right < 0) throw std::runtime_error("is empty");
    sprite.cutLeft = left - Margin;
    sprite.cutTop = top - Margin;
    sprite.cutWidth = right - left + 1 + 2 * Margin;
    sprite.cutHeight = bottom - top + 1 + 2 * Margin;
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
    const std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error), g_object_unref);
    if (!handle) throw std::runtime_error(error->message);

    sprite.surface = Surface(static_cast<int>(std::ceil(sprite.width * sprite.scale)),
                             static_cast<int>(std::ceil(sprite.height * sprite.scale)));
    cairo_t* context = cairo_create(sprite.surface.handle.get());
    const RsvgRectangle viewport = {0, 0, sprite.width * sprite.scale, sprite.height * sprite.scale};
    const bool drawn = rsvg_handle_render_document(handle.get(), context, &viewport, &error);
    cairo_destroy(context);
    if (!drawn) throw std::runtime_error(error->message);
    cairo_surface_flush(sprite.surface.handle.get());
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

// Gives every sprite its place and returns the number of pages.
int Arrange(std::vector<Sprite>& sprites)
{
    std::vector<stbrp_rect> waiting;
    for (size_t i = 0; i < sprites.size(); ++i)
        waiting.push_back({static_cast<int>(i), sprites[i].cutWidth + Gap, sprites[i].cutHeight + Gap, 0, 0, 0});

    int pages = 0;
    for (; !waiting.empty(); ++pages) {
        stbrp_context context;
        std::vector<stbrp_node> nodes(PageSize);
        stbrp_init_target(&context, PageSize, PageSize, nodes.data(), PageSize);
        stbrp_pack_rects(&context, waiting.data(), static_cast<int>(waiting.size()));
        const size_t before = waiting.size();
        std::erase_if(waiting, [&](const stbrp_rect& place) {
            if (!place.was_packed) return false;
            Sprite& sprite = sprites[place.id];
            sprite.x = place.x + Gap / 2;
            sprite.y = place.y + Gap / 2;
            sprite.page = pages;
            return true;
        });
        if (waiting.size() == before) throw std::runtime_error(sprites[waiting[0].id].name + " is larger than a page");
    }
    return pages;
}

void WritePicture(const std::vector<Sprite>& sprites, int pages, const std::filesystem::path& path)
{
    const Surface atlas(PageSize, PageSize * pages);
    cairo_t* context = cairo_create(atlas.handle.get());
    for (const Sprite& sprite : sprites) {
        const int x = sprite.x - sprite.cutLeft;
        const int y = sprite.page * PageSize + sprite.y - sprite.cutTop;
        cairo_set_source_surface(context, sprite.surface.handle.get(), x, y);
        cairo_paint(context);
    }
    cairo_destroy(context);
    if (cairo_surface_write_to_png(atlas.handle.get(), path.c_str()) != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error("can't write " + path.string());
}

// A line a sprite: name, page, place in the page (x, y, width, height); then in design units, y up, from the sprite's
// origin: what that place covers (left, bottom, right, top), the whole drawing (the same), and its borders (the same).
void WriteIndex(const std::vector<Sprite>& sprites, int pages, const std::filesystem::path& path)
{
    std::ofstream index(path);
    index << PageSize << ' ' << pages << ' ' << sprites.size() << '\n';
    for (const Sprite& sprite : sprites) {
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
        index << sprite.name << ' ' << sprite.page << ' ' << sprite.x + inset << ' ' << sprite.y + inset << ' '
              << sprite.cutWidth - 2 * inset << ' ' << sprite.cutHeight - 2 * inset << ' ' << left << ' ' << -bottom
              << ' ' << right << ' ' << -top << ' ' << sprite.left << ' ' << -(sprite.top + sprite.height) << ' '
              << sprite.left + sprite.width << ' ' << -sprite.top << ' ' << sprite.slice[0] << ' ' << sprite.slice[3]
              << ' ' << sprite.slice[2] << ' ' << sprite.slice[1] << '\n';
    }
    if (!index) throw std::runtime_error("can't write " + path.string());
}

} // namespace

int main(int argc, char** argv)
{
    if (argc != 3) {
        std::cerr << "usage: pack_art ART-FOLDER OUTPUT-FOLDER\n";
        return 2;
    }
    try {
        const std::filesystem::path output = argv[2];
        std::filesystem::create_directories(output);
        std::vector<Sprite> sprites = DrawAll(argv[1]);
        const int pages = Arrange(sprites);
        WritePicture(sprites, pages, output / "atlas.png");
        WriteIndex(sprites, pages, output / "atlas.txt");
    } catch (const std::exception& error) {
        std::cerr << "pack_art: " << error.what() << '\n';
        return 1;
    }
}
