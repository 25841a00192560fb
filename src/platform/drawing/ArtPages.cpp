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

constexpr int Unit = 1 << ArtPages::SmallestMipmap;
// Times, counted in draw lists: every camera makes one a frame.
constexpr uint32_t FewFrames = 12;
constexpr uint32_t Moment = 60;
constexpr uint32_t CheckInterval = 600;
constexpr int NarrowPage = ArtPages::Size / 2; // as long as no picture is wider
constexpr int FewRows = 128;

int RoundUp(int number, int step) { return (number + step - 1) / step * step; }

// How often the triangle's picture can be halved without a visible difference.
uint16_t VersionSeen(const ArtPages::Picture& picture, std::span<const Vertex> vertices, const uint32_t* corners,
                     const ArtPages::View& view)
{
    constexpr float Unseen = 1.07f; // a GPU mixes neighbouring versions: so little of the larger one isn't missed

    const Vertex &a = vertices[corners[0]], &b = vertices[corners[1]], &c = vertices[corners[2]];
    const Matrix4& m = view.viewProjection;
    // Pixels a unit, at the corner that is nearest.
    const float across = glm::length(Vector3(m[0].x, m[1].x, m[2].x)) * view.pixels.x / 2;
    const float upwards = glm::length(Vector3(m[0].y, m[1].y, m[2].y)) * view.pixels.y / 2;
    float depth = std::numeric_limits<float>::max();
    for (const Vertex* corner : {&a, &b, &c})
        depth = std::min(depth, m[0].w * corner->position.x + m[1].w * corner->position.y +
                                    m[2].w * corner->position.z + m[3].w);
    if (depth <= 0) return 0;

    const auto texels = [](const Vertex& from, const Vertex& to) {
        const float units = glm::length(to.position - from.position);
        constexpr float Most = std::numeric_limits<float>::max(); // it has no size now, and may be about to unfold
        return units > 0 ? glm::length(Vector2(to.uv) - Vector2(from.uv)) / units : Most;
    };
    // What is small at the moment may grow soon, so nothing comes in a smaller version than at its own size.
    const float density = std::min(std::max(texels(a, b), texels(b, c)), picture.texelsPerUnit);
    const float texelsPerPixel = density * depth / std::max(across, upwards) * Unseen;
    uint16_t version = 0;
    while (version < ArtPages::SmallestVersion && texelsPerPixel >= static_cast<float>(2 << version))
        ++version;
    return version;
}

} // namespace

// Measures in multiples of `Unit` texels; every picture takes up whole ones.
struct ArtPages::Page {
    Page(int width, int height) { stbrp_init_target(&context, width / Unit, height / Unit, nodes, width / Unit); }

    stbrp_context context;
    stbrp_node nodes[Size / Unit];
};

ArtPages::ArtPages(std::vector<Picture> pictures)
    : m_pictures(std::move(pictures)),
      m_places(m_pictures.size()),
      m_lastShown(m_pictures.size()),
      m_versions(m_pictures.size())
{
}

ArtPages::~ArtPages() = default;

const ArtPages::Place* ArtPages::PlaceOf(const Vertex& vertex) const
{
    if (vertex.uv.z >= 0) return &m_places[static_cast<size_t>(vertex.uv.z)];
    return vertex.uv.z <= Vertex::FromFont ? &m_places[Letters()] : nullptr;
}

std::span<const uint32_t> ArtPages::Show(std::span<const Vertex> vertices, std::span<const uint32_t> triangles,
                                         const View& view)
{
    ++m_now;
    m_arriving.clear();
    for (size_t corner = 0; corner < triangles.size(); corner += 3) {
        const Place* found = PlaceOf(vertices[triangles[corner]]);
        if (!found) continue;
        const auto picture = static_cast<uint32_t>(found - m_places.data());
        const bool isFirst = m_lastShown[picture] != m_now;
        if (!isFirst && m_versions[picture] == 0) continue;
        const uint16_t version = VersionSeen(m_pictures[picture], vertices, &triangles[corner], view);
        if (!isFirst && m_versions[picture] <= version) continue;
        m_lastShown[picture] = m_now;
        m_versions[picture] = version;

        Place& place = m_places[picture];
        const bool isThere = place.page != Place::Nowhere;
        if (isThere ? place.version <= version : !isFirst) continue;
        place = {};
        m_arriving.push_back(picture);
    }
    if (!FindPlaces() || (m_now % CheckInterval == 0 && IsOversized())) Repack();
    return m_arriving;
}

// Finds places for the pictures in `m_arriving`. Returns whether there was room for all.
bool ArtPages::FindPlaces()
{
    std::vector<stbrp_rect> waiting;
    const auto units = [](int texels) { return RoundUp(texels, Unit) / Unit; };
    for (const uint32_t picture : m_arriving)
        waiting.push_back({static_cast<int>(picture), units(WidthOf(picture)), units(HeightOf(picture)), 0, 0, 0});
    for (size_t page = 0; page < m_pages.size() && !waiting.empty(); ++page) {
        stbrp_pack_rects(&m_pages[page]->context, waiting.data(), static_cast<int>(waiting.size()));
        std::erase_if(waiting, [&](const stbrp_rect& found) {
            if (!found.was_packed) return false;
            const auto picture = static_cast<uint32_t>(found.id);
            m_brought += static_cast<double>(WidthOf(picture)) * HeightOf(picture);
            m_places[picture] = {static_cast<uint16_t>(found.x * Unit), static_cast<uint16_t>(found.y * Unit),
                                 static_cast<uint16_t>(page), m_versions[picture]};
            return true;
        });
    }
    return waiting.empty();
}

// How many rows, counted over all pages, that many texels need, with some to spare.
int ArtPages::RowsFor(double texels, int width)
{
    constexpr double Gaps = 1.15;
    constexpr int Spare = 384; // for what comes next
    return RoundUp(static_cast<int>(texels * Gaps) / width + Spare, FewRows);
}

// Whether much less is shown than the pages have room for, as when a match has replaced the menus.
bool ArtPages::IsOversized() const
{
    if (m_now < m_lastRepack + CheckInterval) return false;
    double texels = 0;
    int width = NarrowPage;
    for (uint32_t picture = 0; picture < m_pictures.size(); ++picture) {
        if (m_lastShown[picture] + FewFrames <= m_now) continue;
        texels += static_cast<double>(WidthOf(picture)) * HeightOf(picture);
        if (WidthOf(picture) > NarrowPage) width = Size;
    }
    const bool isMuchGone = texels < 0.8 * m_brought;
    return isMuchGone && RowsFor(texels, width) * width < 0.7 * m_rows * m_pageWidth;
}

// Only what this list shows stays, on pages that are no larger than that needs. If that was last done a moment ago,
// there is room for all that was shown since.
void ArtPages::Repack()
{
    m_arriving.clear();
    const bool isShort = m_lastRepack != 0 && m_now < m_lastRepack + Moment;
    double texels = 0;
    int width = NarrowPage;
    for (uint32_t picture = 0; picture < m_pictures.size(); ++picture) {
        m_places[picture] = {};
        if (m_lastShown[picture] == m_now) m_arriving.push_back(picture);
        if (m_lastShown[picture] < (isShort ? m_lastRepack : m_now)) continue;
        texels += static_cast<double>(WidthOf(picture)) * HeightOf(picture);
        if (WidthOf(picture) > NarrowPage) width = Size;
    }
    m_rows = std::max(RowsFor(texels, width), isShort && width == m_pageWidth ? m_rows + FewRows : 0);
    m_lastRepack = m_now;
    m_pageWidth = width;
    for (;; m_rows += FewRows) {
        const int count = RoundUp(m_rows, Size) / Size;
        m_pageHeight = RoundUp(m_rows / count, FewRows);
        m_rows = m_pageHeight * count;
        m_brought = 0;
        m_pages.resize(static_cast<size_t>(count));
        for (auto& page : m_pages)
            page = std::make_unique<Page>(m_pageWidth, m_pageHeight);
        if (FindPlaces()) return;
    }
}
