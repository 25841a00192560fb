#include "platform/drawing/ArtPages.h"

#include "platform/drawing/DrawList.h"

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_rect_pack.h>
#pragma clang diagnostic pop

#include <algorithm>
#include <limits>
#include <utility>

namespace {

constexpr int CellSize = 1 << ArtPages::SmallestMipmap; // pictures start at multiples of that many texels
// Times are counted in calls of `MakeRoomFor`: there is one for each camera in a frame.
constexpr uint32_t UnusedAfter = 12;           // a picture that wasn't shown for so long counts as unused
constexpr uint32_t ShortInterval = 60;         // if the pages are full again so soon, they were made too small
constexpr uint32_t CheckInterval = 600;        // between two checks whether the pages are too large
constexpr int NarrowPage = ArtPages::Size / 2; // the width of the pages as long as no picture is wider
constexpr int RowStep = 128;                   // the height of the pages grows in steps

int RoundUp(int number, int step) { return (number + step - 1) / step * step; }

// Returns how often the triangle's picture can be halved without a visible difference.
uint16_t PossibleHalvings(const ArtPages::Picture& picture, std::span<const Vertex> vertices, const uint32_t* corners,
                          const ArtPages::View& view)
{
    // Halves pictures a little early, when the GPU would mix in only a tenth of the larger mipmap.
    constexpr float Tolerance = 1.07f;

    const Vertex &a = vertices[corners[0]], &b = vertices[corners[1]], &c = vertices[corners[2]];
    const Matrix4& m = view.viewProjection;
    // `across` and `upwards`, divided by a corner's depth, are the pixels for each unit there. The nearest corner has
    // the most.
    const float across = glm::length(Vector3(m[0].x, m[1].x, m[2].x)) * view.pixels.x / 2;
    const float upwards = glm::length(Vector3(m[0].y, m[1].y, m[2].y)) * view.pixels.y / 2;
    float depth = std::numeric_limits<float>::max();
    for (const Vertex* corner : {&a, &b, &c})
        depth = std::min(depth, m[0].w * corner->position.x + m[1].w * corner->position.y +
                                    m[2].w * corner->position.z + m[3].w);
    if (depth <= 0) return 0; // reaches behind the camera

    const auto texelsPerUnit = [](const Vertex& from, const Vertex& to) {
        const float units = glm::length(to.position - from.position);
        constexpr float Most = std::numeric_limits<float>::max(); // for an edge without length
        return units > 0 ? glm::length(Vector2(to.uv) - Vector2(from.uv)) / units : Most;
    };
    // A sprite that is scaled down now may soon grow, so it is halved no more often than at its own size.
    const float density = std::min(std::max(texelsPerUnit(a, b), texelsPerUnit(b, c)), picture.texelsPerUnit);
    const float texelsPerPixel = density * depth / std::max(across, upwards) * Tolerance;
    uint16_t halvings = 0;
    // One halving needs two texels for each pixel, two need four.
    while (halvings < ArtPages::MaxHalvings && texelsPerPixel >= static_cast<float>(2 << halvings))
        ++halvings;
    return halvings;
}

} // namespace

// Finds free rectangles on one page, measured in cells of `CellSize` texels.
struct ArtPages::Page {
    Page(int width, int height)
    {
        stbrp_init_target(&context, width / CellSize, height / CellSize, nodes, width / CellSize);
    }

    stbrp_context context;
    stbrp_node nodes[Size / CellSize];
};

ArtPages::ArtPages(std::vector<Picture> pictures)
    : m_pictures(std::move(pictures)),
      m_places(m_pictures.size()),
      m_lastShown(m_pictures.size()),
      m_halvings(m_pictures.size())
{
}

ArtPages::~ArtPages() = default;

const ArtPages::Place* ArtPages::PlaceOf(const Vertex& vertex) const
{
    if (vertex.uv.z >= 0) return &m_places[static_cast<size_t>(vertex.uv.z)]; // the number of a sprite
    return vertex.uv.z <= Vertex::FromFont ? &m_places[FontPicture()] : nullptr;
}

std::span<const uint32_t> ArtPages::MakeRoomFor(std::span<const Vertex> vertices, std::span<const uint32_t> triangles,
                                                const View& view)
{
    ++m_now;
    m_newPictures.clear();
    for (size_t corner = 0; corner < triangles.size(); corner += 3) {
        const Place* found = PlaceOf(vertices[triangles[corner]]);
        if (!found) continue;
        const auto picture = static_cast<uint32_t>(found - m_places.data());
        const bool isFirst = m_lastShown[picture] != m_now; // the picture's first triangle in this call
        if (!isFirst && m_halvings[picture] == 0) continue; // its full size is needed already
        const uint16_t halvings = PossibleHalvings(m_pictures[picture], vertices, &triangles[corner], view);
        if (!isFirst && m_halvings[picture] <= halvings) continue;
        m_lastShown[picture] = m_now;
        m_halvings[picture] = halvings;

        Place& place = m_places[picture];
        const bool isLoaded = place.page != Place::Nowhere;
        // Skips a picture that is loaded and large enough, or that is in `m_newPictures` already.
        if (isLoaded ? place.halvings <= halvings : !isFirst) continue;
        place = {}; // until the next `Repack`, no other picture can use the old place
        m_newPictures.push_back(picture);
    }
    if (!FindPlaces() || (m_now % CheckInterval == 0 && IsOversized())) Repack();
    return m_newPictures;
}

// Finds places for the pictures in `m_newPictures`. Returns false if there isn't room for all of them.
bool ArtPages::FindPlaces()
{
    std::vector<stbrp_rect> waiting;
    const auto cells = [](int texels) { return RoundUp(texels, CellSize) / CellSize; };
    for (const uint32_t picture : m_newPictures) // the last three members are set by `stbrp_pack_rects`
        waiting.push_back({static_cast<int>(picture), cells(WidthOf(picture)), cells(HeightOf(picture)), 0, 0, 0});
    for (size_t page = 0; page < m_pages.size() && !waiting.empty(); ++page) {
        stbrp_pack_rects(&m_pages[page]->context, waiting.data(), static_cast<int>(waiting.size()));
        std::erase_if(waiting, [&](const stbrp_rect& found) {
            if (!found.was_packed) return false;
            const auto picture = static_cast<uint32_t>(found.id);
            m_usedTexels += static_cast<double>(WidthOf(picture)) * HeightOf(picture);
            m_places[picture] = {static_cast<uint16_t>(found.x * CellSize), static_cast<uint16_t>(found.y * CellSize),
                                 static_cast<uint16_t>(page), m_halvings[picture]};
            return true;
        });
    }
    return waiting.empty();
}

// Returns how many rows of texels the pages must have together for pictures of that many texels, and for some more.
int ArtPages::RowsNeeded(double texels, int width)
{
    constexpr double Gaps = 1.15; // the space between pictures costs 15 per cent
    constexpr int Spare = 384;    // rows for pictures that are shown later
    return RoundUp(static_cast<int>(texels * Gaps) / width + Spare, RowStep);
}

// Whether the pages have room for far more than what is shown, such as after a match has replaced the menus.
bool ArtPages::IsOversized() const
{
    if (m_now < m_lastRepack + CheckInterval) return false;
    double texels = 0;
    int width = NarrowPage;
    for (uint32_t picture = 0; picture < m_pictures.size(); ++picture) {
        if (m_lastShown[picture] + UnusedAfter <= m_now) continue;
        texels += static_cast<double>(WidthOf(picture)) * HeightOf(picture);
        if (WidthOf(picture) > NarrowPage) width = Size;
    }
    // Repacking loads all pictures again: it must pay.
    const bool isMuchUnused = texels < 0.8 * m_usedTexels;
    return isMuchUnused && RowsNeeded(texels, width) * width < 0.7 * m_rows * m_pageWidth;
}

// Starts again with empty pages, on which only the pictures that are shown now get a place. The pages become as large
// as these pictures need. If the last repacking was only a moment ago, its pages were too small: then there will be
// room for everything that was shown since, too.
void ArtPages::Repack()
{
    m_newPictures.clear();
    const bool wasTooSmall = m_lastRepack != 0 && m_now < m_lastRepack + ShortInterval;
    double texels = 0;
    int width = NarrowPage;
    for (uint32_t picture = 0; picture < m_pictures.size(); ++picture) {
        m_places[picture] = {};
        if (m_lastShown[picture] == m_now) m_newPictures.push_back(picture);
        if (m_lastShown[picture] < (wasTooSmall ? m_lastRepack : m_now)) continue;
        texels += static_cast<double>(WidthOf(picture)) * HeightOf(picture);
        if (WidthOf(picture) > NarrowPage) width = Size;
    }
    // `m_rows` counts the rows of all pages together. Pages that were too small must grow by a step at least.
    m_rows = std::max(RowsNeeded(texels, width), wasTooSmall && width == m_pageWidth ? m_rows + RowStep : 0);
    m_lastRepack = m_now;
    m_pageWidth = width;
    for (;; m_rows += RowStep) { // until all pictures find a place
        const int count = RoundUp(m_rows, Size) / Size;
        m_pageHeight = RoundUp(m_rows / count, RowStep);
        m_rows = m_pageHeight * count;
        m_usedTexels = 0;
        m_pages.resize(static_cast<size_t>(count));
        for (auto& page : m_pages)
            page = std::make_unique<Page>(m_pageWidth, m_pageHeight);
        if (FindPlaces()) return;
    }
}
