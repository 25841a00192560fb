#pragma once

#include "platform/objects/Math.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

struct Vertex;

// Decides where on the GPU the game's pictures are stored: side by side on the pages of one texture array, so that
// sprites can share a draw call. A picture is loaded when it is first drawn, and may be removed when it is no longer
// drawn, so the pages hold only what is seen. A picture that is small on the screen is halved once or twice before it
// is loaded. Pictures are known by their index in the list that the constructor gets.
class ArtPages {
public:
    static constexpr int Size = 2048; // the largest page, in texels; every GPU has textures of that size
    // The last mipmap level, which is halved four times: pictures start at multiples of 16 texels, so that they start
    // at a whole texel in each level.
    static constexpr int SmallestMipmap = 4;
    static constexpr int MaxHalvings = 2; // of a picture before it is loaded

    struct Picture {
        int width, height;       // multiples of 16
        float texelsPerUnit = 0; // of a sprite that isn't scaled; 0: the picture is never halved
    };

    // A position on the pages, in texels.
    struct Place {
        static constexpr uint16_t Nowhere = 0xFFFF; // the page of a picture that isn't loaded
        uint16_t x = 0, y = 0, page = Nowhere;
        uint16_t halvings = 0; // how often the stored picture was halved
    };

    // How the triangles are seen: the camera's matrix, and the size of its picture.
    struct View {
        Matrix4 viewProjection;
        Vector2 pixels;
    };

    // `pictures`: those of the sprites in the order of `SpriteArt::number`, then the font's.
    explicit ArtPages(std::vector<Picture> pictures);
    ~ArtPages();

    // Finds places on the pages for all pictures that the triangles show. Returns the pictures that the caller must
    // copy to their place now, because they are new or had to move. The list is valid until the next call.
    std::span<const uint32_t> MakeRoomFor(std::span<const Vertex> vertices, std::span<const uint32_t> triangles,
                                          const View& view);

    // Returns null if the vertex shows a material's own texture.
    const Place* PlaceOf(const Vertex& vertex) const;
    const Place& PlaceOf(uint32_t picture) const { return m_places[picture]; }
    uint32_t FontPicture() const { return static_cast<uint32_t>(m_pictures.size() - 1); }
    size_t PageCount() const { return m_pages.size(); }
    int PageWidth() const { return m_pageWidth; }
    int PageHeight() const { return m_pageHeight; }

private:
    struct Page;

    bool FindPlaces();
    static int RowsNeeded(double texels, int width);
    bool IsOversized() const;
    void Repack();
    int WidthOf(uint32_t picture) const { return m_pictures[picture].width >> m_halvings[picture]; }
    int HeightOf(uint32_t picture) const { return m_pictures[picture].height >> m_halvings[picture]; }

    std::vector<Picture> m_pictures;
    std::vector<Place> m_places;
    std::vector<uint32_t> m_lastShown; // when each picture was shown last, counted in calls of `MakeRoomFor`; 0: never
    std::vector<uint16_t> m_halvings;  // how often each picture could be halved when it was shown last
    uint32_t m_now = 0;                // the calls of `MakeRoomFor` so far
    uint32_t m_lastRepack = 0;         // the call in which all pictures got new places last
    std::vector<uint32_t> m_newPictures; // that the caller must copy to their place
    double m_usedTexels = 0;             // of all pictures that got a place since the last repacking
    int m_pageWidth = Size;
    int m_pageHeight = Size;
    int m_rows = 0; // of texels, on all pages together
    std::vector<std::unique_ptr<Page>> m_pages;
};
