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
// In draw lists, of which every camera has one a frame.
constexpr uint32_t FewFrames = 12;
constexpr uint32_t Moment = 60;
constexpr uint32_t While = 600;
constexpr int SmallSize = ArtPages::Size / 2; // of the pages, as long as no picture is larger

// How often the triangle's picture could be halved before anybody saw it.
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
        return units > 0 ? glm::length(Vector2(to.uv) - Vector2(from.uv)) / units : 0;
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

// Counts in units, in which every picture is whole.
struct ArtPages::Page {
    explicit Page(int size) { stbrp_init_target(&context, size / Unit, size / Unit, nodes, size / Unit); }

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
    if (!FindPlaces() || (m_now % While == 0 && WastesRoom())) StartAgain();
    return m_arriving;
}

// For those that arrive. Returns whether there was room for all.
bool ArtPages::FindPlaces()
{
    std::vector<stbrp_rect> waiting;
    const auto units = [](int texels) { return (texels + Unit - 1) / Unit; };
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

// As when the menus have given way to a match.
bool ArtPages::WastesRoom() const
{
    if (m_now < m_lastStart + While) return false;
    double texels = 0;
    int largest = 0;
    for (uint32_t picture = 0; picture < m_pictures.size(); ++picture) {
        if (m_lastShown[picture] + FewFrames <= m_now) continue;
        texels += static_cast<double>(WidthOf(picture)) * HeightOf(picture);
        largest = std::max({largest, WidthOf(picture), HeightOf(picture)});
    }
    const double page = static_cast<double>(m_pageSize) * m_pageSize;
    const double spare = largest > SmallSize ? page : static_cast<double>(SmallSize) * SmallSize;
    const bool isMuchGone = texels < 0.8 * m_brought;
    return isMuchGone && texels < 0.6 * (page * static_cast<double>(m_pages.size()) - spare);
}

// Only what this list shows stays, on as few pages as it needs; on one more if there wasn't enough room a moment ago
// either.
void ArtPages::StartAgain()
{
    m_arriving.clear();
    const int lastSize = std::exchange(m_pageSize, SmallSize);
    for (uint32_t picture = 0; picture < m_pictures.size(); ++picture) {
        m_places[picture] = {};
        if (m_lastShown[picture] != m_now) continue;
        m_arriving.push_back(picture);
        if (std::max(WidthOf(picture), HeightOf(picture)) > SmallSize) m_pageSize = Size;
    }
    const bool isShort = m_lastStart != 0 && m_now < m_lastStart + Moment && m_pageSize <= lastSize;
    const size_t pages = isShort ? m_pages.size() + 1 : 1;
    m_lastStart = m_now;
    m_pages.clear();
    do {
        m_brought = 0;
        m_pages.resize(std::max(pages, m_pages.size() + 1));
        for (auto& page : m_pages)
            page = std::make_unique<Page>(m_pageSize);
    } while (!FindPlaces());
}
