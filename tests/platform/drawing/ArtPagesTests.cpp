#include "platform/drawing/ArtPages.h"
#include "platform/drawing/DrawList.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace {

class ArtPagesTest : public testing::Test {
protected:
    // Shows `count` pictures, from the number `first` on, and returns how many of them had to be loaded.
    size_t Show(int first, int count)
    {
        std::vector<Vertex> vertices(static_cast<size_t>(count) + 1);
        for (int i = 0; i < count; ++i)
            vertices[static_cast<size_t>(i)].uv.z = static_cast<float>(first + i);
        vertices.back().uv.z = Vertex::FromMaterial; // a material's own texture, which needs no place on the pages
        std::vector<uint32_t> triangles;
        for (uint32_t i = 0; i < vertices.size(); ++i)
            triangles.insert(triangles.end(), {i, i, i}); // the size of the triangles doesn't matter here
        return m_pages.MakeRoomFor(vertices, triangles, {Matrix4(1), {750, 1334}}).size();
    }

    void ExpectNoOverlap(int first, int count)
    {
        for (int a = first; a < first + count; ++a) {
            const ArtPages::Place one = m_pages.PlaceOf(static_cast<uint32_t>(a));
            ASSERT_LT(one.page, m_pages.PageCount()) << "picture " << a << " isn't on any page";
            EXPECT_LE(one.x + Width, ArtPages::Size);
            EXPECT_LE(one.y + Height, ArtPages::Size);
            for (int b = first; b < a; ++b) {
                const ArtPages::Place other = m_pages.PlaceOf(static_cast<uint32_t>(b));
                EXPECT_TRUE(one.page != other.page || std::abs(one.x - other.x) >= Width ||
                            std::abs(one.y - other.y) >= Height)
                    << "picture " << a << " overlaps picture " << b;
            }
        }
    }

    static constexpr int Width = 1984, Height = 160; // twelve of them fill a page
    ArtPages m_pages{std::vector<ArtPages::Picture>(90, {Width, Height})};
};

} // namespace

TEST_F(ArtPagesTest, LoadsEachSpriteOnceWithoutOverlaps)
{
    EXPECT_EQ(Show(0, 3), 3u);
    EXPECT_EQ(Show(0, 3), 0u);
    EXPECT_EQ(Show(1, 4), 2u);
    EXPECT_EQ(m_pages.PageCount(), 1u);
    ExpectNoOverlap(0, 5);
}

TEST_F(ArtPagesTest, HasAsManyPagesAsTheScreenNeeds)
{
    const auto showFor = [&](int frames, int first, int count) {
        size_t loaded = 0;
        for (int frame = 0; frame < frames; ++frame)
            loaded += Show(first, count);
        return loaded;
    };
    EXPECT_EQ(Show(0, 15), 15u);
    EXPECT_EQ(m_pages.PageCount(), 2u);
    ExpectNoOverlap(0, 15);
    // Each screen shows other pictures than the one before, for so long that the old ones are removed. The new ones may
    // then have to be loaded again, up to twice.
    for (const int first : {15, 30, 45, 60})
        EXPECT_LE(showFor(2000, first, 15), 3 * 15u) << "pictures are loaded again and again";
    EXPECT_LE(m_pages.PageCount(), 4u);
    ExpectNoOverlap(60, 15);
    showFor(2000, 0, 4);
    EXPECT_EQ(m_pages.PageCount(), 1u);

    // Two screens with four pictures each are shown in turn. At first the page, which has shrunk to a single screen,
    // has no room for both, but after a while both stay loaded.
    size_t loaded = 0;
    for (int screen = 0; screen < 20; ++screen)
        loaded += showFor(20, screen % 2 * 4, 4);
    EXPECT_LE(loaded, 30u) << "the eight pictures are loaded again whenever the screens change";
}

TEST(ArtSizesTest, LoadsAPictureAsLargeAsTheScreenShowsIt)
{
    struct {
        float pixelsPerUnit; // of the screen
        float scale;         // of the sprite
        int halvings;        // of the picture when it is loaded
    } constexpr Cases[] = {{2, 1, 0},    {1.2f, 1, 0}, {1, 1, 1},    {0.7f, 1, 1},    {0.5f, 1, 2},
                           {0.1f, 1, 2}, {1, 2, 0},    {1, 0.1f, 1}, {0.5f, 1.5f, 1}, {1, 0, 1}};
    for (const auto& [pixelsPerUnit, scale, halvings] : Cases) {
        ArtPages pages({{512, 512, 2}, {512, 512}}); // a sprite with 2 texels a unit, and the font's picture
        // Shows the whole sprite that many units wide: 256 is its own size.
        const auto show = [&](float size) {
            const Vertex corners[] = {
                {{0, 0, 0}, {0, 512, 0}}, {{0, size, 0}, {0, 0, 0}}, {{size, size, 0}, {512, 0, 0}}};
            constexpr uint32_t Triangle[] = {0, 1, 2};
            constexpr float ScreenSize = 1000;
            Matrix4 view(1);
            view[0].x = view[1].y = 2 * pixelsPerUnit / ScreenSize; // the screen reaches from -1 to 1
            return pages.MakeRoomFor(corners, Triangle, {view, {ScreenSize, ScreenSize}}).size();
        };
        EXPECT_EQ(show(256 * scale), 1u);
        EXPECT_EQ(pages.PlaceOf(0u).halvings, halvings) << pixelsPerUnit << " pixels a unit, scaled by " << scale;
        EXPECT_EQ(show(256 * scale / 4), 0u) << "a sprite that shrinks was loaded again";
        EXPECT_EQ(show(256 * 64), halvings > 0 ? 1u : 0u)
            << "a sprite that grows wasn't loaded whole, or was loaded again though it was whole";
        EXPECT_EQ(pages.PlaceOf(0u).halvings, 0);
    }
}
