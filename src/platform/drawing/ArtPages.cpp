#include "platform/drawing/ArtPages.h"

#include "platform/drawing/DrawList.h"
#include "platform/drawing/SpriteArt.h"

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_rect_pack.h>
#pragma clang diagnostic pop

#include <algorithm>

namespace {

constexpr int Unit = 1 << ArtPages::SmallestMipmap;
constexpr uint32_t Lately = 300; // draw lists: about a second
constexpr double FullEnough = 0.75;

} // namespace

// Counts in units, in which every sprite is whole.
struct ArtPages::Page {
    Page() { Clear(); }
    void Clear() { stbrp_init_target(&context, Size / Unit, Size / Unit, nodes, Size / Unit); }

    stbrp_context context;
    stbrp_node nodes[Size / Unit];
};

ArtPages::ArtPages(std::span<const SpriteArt> sprites)
    : m_sprites(sprites), m_places(sprites.size()), m_lastShown(sprites.size())
{
}

ArtPages::~ArtPages() = default;

std::span<const uint32_t> ArtPages::Show(std::span<const Vertex> vertices)
{
    ++m_now;
    m_arriving.clear();
    for (const Vertex& vertex : vertices) {
        if (vertex.uv.z < 0) continue;
        const auto sprite = static_cast<uint32_t>(vertex.uv.z);
        if (m_lastShown[sprite] == m_now) continue;
        m_lastShown[sprite] = m_now;
        if (m_places[sprite].page == Place::Nowhere) m_arriving.push_back(sprite);
    }
    if (!FindPlaces()) StartAgain();
    return m_arriving;
}

// For those that arrive. Returns whether there was room for all.
bool ArtPages::FindPlaces()
{
    std::vector<stbrp_rect> waiting;
    for (const uint32_t sprite : m_arriving) {
        const SpriteArt& art = m_sprites[sprite];
        waiting.push_back({static_cast<int>(sprite), art.width / Unit, art.height / Unit, 0, 0, 0});
    }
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

// Only what was shown lately stays. If that fills the pages, there is one more from now on.
void ArtPages::StartAgain()
{
    m_arriving.clear();
    double texels = 0;
    for (uint32_t sprite = 0; sprite < m_sprites.size(); ++sprite) {
        m_places[sprite] = {};
        if (m_lastShown[sprite] == 0 || m_now - m_lastShown[sprite] >= Lately) continue;
        m_arriving.push_back(sprite);
        texels += static_cast<double>(m_sprites[sprite].width) * m_sprites[sprite].height;
    }
    while (texels > FullEnough * Size * Size * static_cast<double>(m_pages.size()))
        m_pages.push_back(std::make_unique<Page>());
    for (;; m_pages.push_back(std::make_unique<Page>())) {
        for (const auto& page : m_pages)
            page->Clear();
        if (FindPlaces()) return;
    }
}
