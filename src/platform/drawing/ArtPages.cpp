#include "platform/drawing/ArtPages.h"

#include "platform/drawing/DrawList.h"

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_rect_pack.h>
#pragma clang diagnostic pop

#include <algorithm>
#include <utility>

namespace {

constexpr int Unit = 1 << ArtPages::SmallestMipmap;
// In draw lists, of which every camera has one a frame.
constexpr uint32_t FewFrames = 12;
constexpr uint32_t Moment = 60;
constexpr uint32_t While = 600;

} // namespace

// Counts in units, in which every picture is whole.
struct ArtPages::Page {
    Page() { stbrp_init_target(&context, Size / Unit, Size / Unit, nodes, Size / Unit); }

    stbrp_context context;
    stbrp_node nodes[Size / Unit];
};

ArtPages::ArtPages(std::vector<Picture> pictures)
    : m_pictures(std::move(pictures)), m_places(m_pictures.size()), m_lastShown(m_pictures.size())
{
}

ArtPages::~ArtPages() = default;

const ArtPages::Place* ArtPages::PlaceOf(const Vertex& vertex) const
{
    if (vertex.uv.z >= 0) return &m_places[static_cast<size_t>(vertex.uv.z)];
    return vertex.uv.z <= Vertex::FromFont ? &m_places[Letters()] : nullptr;
}

std::span<const uint32_t> ArtPages::Show(std::span<const Vertex> vertices, std::span<const uint32_t> triangles)
{
    ++m_now;
    m_arriving.clear();
    for (size_t corner = 0; corner < triangles.size(); corner += 3) {
        const Place* place = PlaceOf(vertices[triangles[corner]]);
        if (!place) continue;
        const auto picture = static_cast<uint32_t>(place - m_places.data());
        if (m_lastShown[picture] == m_now) continue;
        m_lastShown[picture] = m_now;
        if (place->page == Place::Nowhere) m_arriving.push_back(picture);
    }
    if (!FindPlaces() || (m_now % While == 0 && HasSparePage())) StartAgain();
    return m_arriving;
}

// For those that arrive. Returns whether there was room for all.
bool ArtPages::FindPlaces()
{
    std::vector<stbrp_rect> waiting;
    for (const uint32_t picture : m_arriving)
        waiting.push_back(
            {static_cast<int>(picture), m_pictures[picture].width / Unit, m_pictures[picture].height / Unit, 0, 0, 0});
    for (size_t page = 0; page < m_pages.size() && !waiting.empty(); ++page) {
        stbrp_pack_rects(&m_pages[page]->context, waiting.data(), static_cast<int>(waiting.size()));
        std::erase_if(waiting, [&](const stbrp_rect& found) {
            if (!found.was_packed) return false;
            m_places[static_cast<size_t>(found.id)] = {static_cast<uint16_t>(found.x * Unit),
                                                       static_cast<uint16_t>(found.y * Unit),
                                                       static_cast<uint16_t>(page)};
            return true;
        });
    }
    return waiting.empty();
}

// As when the menus have given way to a match.
bool ArtPages::HasSparePage() const
{
    if (m_pages.size() < 2 || m_now < m_lastStart + While) return false;
    double texels = 0;
    for (uint32_t picture = 0; picture < m_pictures.size(); ++picture)
        if (m_lastShown[picture] + FewFrames > m_now)
            texels += static_cast<double>(m_pictures[picture].width) * m_pictures[picture].height;
    constexpr double Full = 0.7 * Size * Size;
    return texels < Full * static_cast<double>(m_pages.size() - 1);
}

// Only what this list shows stays, on as few pages as it needs; on one more if there wasn't enough room a moment ago
// either.
void ArtPages::StartAgain()
{
    m_arriving.clear();
    for (uint32_t picture = 0; picture < m_pictures.size(); ++picture) {
        m_places[picture] = {};
        if (m_lastShown[picture] == m_now) m_arriving.push_back(picture);
    }
    const size_t pages = m_lastStart != 0 && m_now < m_lastStart + Moment ? m_pages.size() + 1 : 1;
    m_lastStart = m_now;
    m_pages.clear();
    do {
        m_pages.resize(std::max(pages, m_pages.size() + 1));
        for (auto& page : m_pages)
            page = std::make_unique<Page>();
    } while (!FindPlaces());
}
