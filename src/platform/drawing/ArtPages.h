#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

struct SpriteArt;
struct Vertex;

// Where sprites lie on the GPU: side by side on the pages of one texture array, so that they go out in one draw call. A
// sprite comes when it is first drawn, and may go when it no longer is: the pages hold what is seen, however much art
// there is.
class ArtPages {
public:
    static constexpr int Size = 2048;        // texels; every graphics chip has textures of that size
    static constexpr int SmallestMipmap = 4; // sprites lie at multiples of 16 texels, so that their mipmaps are whole

    struct Place {
        static constexpr uint16_t Nowhere = 0xFFFF;
        uint16_t x = 0, y = 0, page = Nowhere;
    };

    explicit ArtPages(std::span<const SpriteArt> sprites);
    ~ArtPages();

    // Makes room for all sprites that the vertices show. Returns those whose pictures have to be brought to their
    // places, also such that were there before but had to move. Valid until the next call.
    std::span<const uint32_t> Show(std::span<const Vertex> vertices);

    const Place& PlaceOf(uint32_t sprite) const { return m_places[sprite]; }
    size_t PageCount() const { return m_pages.size(); }

private:
    struct Page;

    bool FindPlaces();
    void StartAgain();

    std::span<const SpriteArt> m_sprites;
    std::vector<Place> m_places;       // by sprite
    std::vector<uint32_t> m_lastShown; // by sprite: at which call of `Show`, 0 if never
    uint32_t m_now = 0;
    std::vector<uint32_t> m_arriving;
    std::vector<std::unique_ptr<Page>> m_pages;
};
