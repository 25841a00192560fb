/*
 * Packs three texts as separate zstd frames in one string, then reads and skips them in order.
 * Past the end, and in damaged data, the reader must keep returning empty bytes.
 */
#include "platform/files/PackedFrames.h"

#include <gtest/gtest.h>
#include <zstd.h>

#include <string>

TEST(PackedFrames, AreReadOneByOneAndDamagedOnesAreEmpty)
{
    std::string file;
    for (const std::string_view text : {"one", "two", "three"}) {
        char packed[100];
        // ZSTD_compress returns the size of the frame, so the unused rest of the buffer stays out.
        file.append(packed, ZSTD_compress(packed, sizeof(packed), text.data(), text.size(), 1));
    }
    const auto next = [](PackedFrames& frames) {
        const auto bytes = frames.Next();
        return std::string(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    };
    PackedFrames frames(std::as_bytes(std::span(file)));
    EXPECT_EQ(next(frames), "one");
    frames.Skip(1);
    EXPECT_EQ(next(frames), "three");
    EXPECT_EQ(next(frames), "");

    for (const std::string& damaged : {file.substr(0, 5), std::string("no frame at all"), std::string()}) {
        PackedFrames rest(std::as_bytes(std::span(damaged)));
        EXPECT_EQ(next(rest), "");
        rest.Skip(3);
        EXPECT_EQ(next(rest), "");
    }
}
