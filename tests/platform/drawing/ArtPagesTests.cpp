#include "platform/drawing/ArtPages.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/SpriteArt.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace {

class ArtPagesTest : public testing::Test {
protected:
    // Six of them fill a page.
    ArtPagesTest() : m_sprites(90)
    {
        for (SpriteArt& sprite : m_sprites) {
            sprite.width = 1008;
            sprite.height = 672;
        }
    }

    // The number of pictures that had to be brought.
    size_t Show(int first, int count)
    {
        std::vector<Vertex> vertices(static_cast<size_t>(count) + 2);
        for (int i = 0; i < count; ++i)
            vertices[static_cast<size_t>(i)].uv.z = static_cast<float>(first + i);
        vertices.end()[-2].uv.z = Vertex::FromMaterial;
        vertices.end()[-1].uv.z = Vertex::FromFont - 0.5f;
        return m_pages->Show(vertices).size();
    }

    void ExpectApart(int first, int count)
    {
        for (int a = first; a < first + count; ++a) {
            const ArtPages::Place one = m_pages->PlaceOf(static_cast<uint32_t>(a));
            ASSERT_LT(one.page, m_pages->PageCount()) << a;
            EXPECT_LE(one.x + 1008, ArtPages::Size);
            EXPECT_LE(one.y + 672, ArtPages::Size);
            for (int b = first; b < a; ++b) {
                const ArtPages::Place other = m_pages->PlaceOf(static_cast<uint32_t>(b));
                EXPECT_TRUE(one.page != other.page || std::abs(one.x - other.x) >= 1008 ||
                            std::abs(one.y - other.y) >= 672)
                    << a << " lies on " << b;
            }
        }
    }

    std::vector<SpriteArt> m_sprites;
    std::unique_ptr<ArtPages> m_pages = std::make_unique<ArtPages>(m_sprites);
};

} // namespace

TEST_F(ArtPagesTest, SpritesComeOnceAndLieApart)
{
    EXPECT_EQ(Show(0, 3), 3u);
    EXPECT_EQ(Show(0, 3), 0u);
    EXPECT_EQ(Show(1, 4), 2u);
    EXPECT_EQ(m_pages->PageCount(), 1u);
    ExpectApart(0, 5);
}

TEST_F(ArtPagesTest, ThePagesGrowWithWhatIsSeenAtATime)
{
    EXPECT_EQ(Show(0, 15), 15u);
    const size_t pages = m_pages->PageCount();
    EXPECT_GE(pages, 3u);
    ExpectApart(0, 15);
    // Another screen and another: those of the first are gone by then.
    for (const int screen : {15, 30, 45, 60, 75})
        for (int frame = 0; frame < 400; ++frame)
            Show(screen, 15);
    EXPECT_LE(m_pages->PageCount(), 2 * pages);
    ExpectApart(75, 15);
}
