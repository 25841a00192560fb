#pragma once

#include "platform/objects/Math.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

struct Vertex;

// Where pictures lie on the GPU: side by side on the pages of one texture array, so that they go out in one draw call.
// A picture comes when it is first drawn, and may go when it no longer is: the pages hold what is seen, however much
// art there is. On a small screen it comes in a smaller version, which is all that the GPU would show of it there.
class ArtPages {
public:
    static constexpr int Size = 2048;         // texels, at most; every graphics chip has textures of that size
    static constexpr int SmallestMipmap = 4;  // pictures lie at multiples of 16 texels, so that their mipmaps are whole
    static constexpr int SmallestVersion = 2; // a quarter as wide and high

    struct Picture {
        int width, height;       // multiples of 16
        float texelsPerUnit = 0; // as it is drawn, if nothing scales it; 0: it always comes whole
    };

    struct Place {
        static constexpr uint16_t Nowhere = 0xFFFF;
        uint16_t x = 0, y = 0, page = Nowhere;
        uint16_t version = 0; // halved that many times
    };

    // How the triangles are seen: the camera's matrix, and the size of its picture.
    struct View {
        Matrix4 viewProjection;
        Vector2 pixels;
    };

    // Takes the sprites' pictures in the order of their numbers, then the one that holds all letters.
    explicit ArtPages(std::vector<Picture> pictures);
    ~ArtPages();

    // Makes room for all that the triangles show. Returns what has to be brought to its place, also if it was there
    // before but had to move. Valid until the next call.
    std::span<const uint32_t> Show(std::span<const Vertex> vertices, std::span<const uint32_t> triangles,
                                   const View& view);

    // Null if the picture isn't on the pages.
    const Place* PlaceOf(const Vertex& vertex) const;
    const Place& PlaceOf(uint32_t picture) const { return m_places[picture]; }
    uint32_t Letters() const { return static_cast<uint32_t>(m_pictures.size() - 1); }
    size_t PageCount() const { return m_pages.size(); }
    int PageWidth() const { return m_pageWidth; }
    int PageHeight() const { return m_pageHeight; }

private:
    struct Page;

    bool FindPlaces();
    static int RowsFor(double texels, int width);
    bool IsOversized() const;
    void Repack();
    int WidthOf(uint32_t picture) const { return m_pictures[picture].width >> m_versions[picture]; }
    int HeightOf(uint32_t picture) const { return m_pictures[picture].height >> m_versions[picture]; }

    std::vector<Picture> m_pictures;
    std::vector<Place> m_places;
    std::vector<uint32_t> m_lastShown; // at which call of `Show`, 0 if never
    std::vector<uint16_t> m_versions;  // the version that was needed at that call
    uint32_t m_now = 0;
    uint32_t m_lastRepack = 0;
    std::vector<uint32_t> m_arriving;
    double m_brought = 0; // texels, since the pages were last emptied
    int m_pageWidth = Size;
    int m_pageHeight = Size;
    int m_rows = 0; // of texels, over all pages
    std::vector<std::unique_ptr<Page>> m_pages;
};
