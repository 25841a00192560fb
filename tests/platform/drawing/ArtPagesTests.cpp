#include "platform/drawing/ArtPages.h"
#include "platform/drawing/DrawList.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace {

class ArtPagesTest : public testing::Test {
protected:
    // The number of pictures that had to be brought.
    size_t Show(int first, int count)
    {
        std::vector<Vertex> vertices(static_cast<size_t>(count) + 1);
        for (int i = 0; i < count; ++i)
            vertices[static_cast<size_t>(i)].uv.z = static_cast<float>(first + i);
        vertices.back().uv.z = Vertex::FromMaterial;
        std::vector<uint32_t> triangles;
        for (uint32_t i = 0; i < vertices.size(); ++i)
            triangles.insert(triangles.end(), {i, i, i});
        return m_pages.Show(vertices, triangles, {Matrix4(1), {750, 1334}}).size();
    }

    void ExpectApart(int first, int count)
    {
        for (int a = first; a < first + count; ++a) {
            const ArtPages::Place one = m_pages.PlaceOf(static_cast<uint32_t>(a));
            ASSERT_LT(one.page, m_pages.PageCount()) << a;
            EXPECT_LE(one.x + 1984, ArtPages::Size);
            EXPECT_LE(one.y + 160, ArtPages::Size);
            for (int b = first; b < a; ++b) {
                const ArtPages::Place other = m_pages.PlaceOf(static_cast<uint32_t>(b));
                EXPECT_TRUE(one.page != other.page || std::abs(one.x - other.x) >= 1984 ||
                            std::abs(one.y - other.y) >= 160)
                    << a << " lies on " << b;
            }
        }
    }

    ArtPages m_pages{std::vector<ArtPages::Picture>(90, {1984, 160})}; // twelve of them fill a page
};

} // namespace

TEST_F(ArtPagesTest, SpritesComeOnceAndLieApart)
{
    EXPECT_EQ(Show(0, 3), 3u);
    EXPECT_EQ(Show(0, 3), 0u);
    EXPECT_EQ(Show(1, 4), 2u);
    EXPECT_EQ(m_pages.PageCount(), 1u);
    ExpectApart(0, 5);
}

TEST_F(ArtPagesTest, ThePagesAreAsManyAsTheScreenNeeds)
{
    const auto showFor = [&](int frames, int first, int count) {
        size_t brought = 0;
        for (int frame = 0; frame < frames; ++frame)
            brought += Show(first, count);
        return brought;
    };
    EXPECT_EQ(Show(0, 15), 15u);
    EXPECT_EQ(m_pages.PageCount(), 2u);
    ExpectApart(0, 15);
    for (const int screen : {15, 30, 45, 60}) // the ones before make room
        EXPECT_LE(showFor(2000, screen, 15), 2 * 15u + 15);
    EXPECT_LE(m_pages.PageCount(), 4u);
    ExpectApart(60, 15);
    showFor(2000, 0, 4);
    EXPECT_EQ(m_pages.PageCount(), 1u);

    // Two screens that take turns, and don't fit together, stay both after a while.
    size_t brought = 0;
    for (int turn = 0; turn < 20; ++turn)
        brought += showFor(20, turn % 2 * 4, 4);
    EXPECT_LE(brought, 30u);
}

TEST(ArtVersionsTest, APictureComesAsLargeAsTheScreenShowsIt)
{
    struct {
        float pixelsPerUnit, scale;
        int version;
    } constexpr Cases[] = {{2, 1, 0},    {1.2f, 1, 0}, {1, 1, 1},    {0.7f, 1, 1},    {0.5f, 1, 2},
                           {0.1f, 1, 2}, {1, 2, 0},    {1, 0.1f, 1}, {0.5f, 1.5f, 1}, {1, 0, 1}};
    for (const auto& [pixelsPerUnit, scale, version] : Cases) {
        ArtPages pages({{512, 512, 2}, {512, 512}});
        const auto show = [&](float size) {
            const Vertex corners[] = {
                {{0, 0, 0}, {0, 512, 0}}, {{0, size, 0}, {0, 0, 0}}, {{size, size, 0}, {512, 0, 0}}};
            constexpr uint32_t Triangle[] = {0, 1, 2};
            Matrix4 view(1);
            view[0].x = view[1].y = 2 * pixelsPerUnit / 1000;
            return pages.Show(corners, Triangle, {view, {1000, 1000}}).size();
        };
        EXPECT_EQ(show(256 * scale), 1u);
        EXPECT_EQ(pages.PlaceOf(0u).version, version) << pixelsPerUnit << " pixels a unit, scaled by " << scale;
        EXPECT_EQ(show(256 * scale / 4), 0u) << "what shrinks stays as it is";
        EXPECT_EQ(show(256 * 64), version > 0 ? 1u : 0u) << "what grows becomes sharp";
        EXPECT_EQ(pages.PlaceOf(0u).version, 0);
    }
}
