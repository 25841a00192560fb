/*
 * Encodes small pictures as PNG and JPEG, decodes them again and compares the pixels, exactly for
 * PNG and within a tolerance for JPEG. The damage tests take the same encoded bytes and shorten or
 * overwrite them before decoding. Where no refusal is demanded, either null or a picture will do,
 * as long as nothing crashes.
 */
#include "platform/drawing/Texture.h"
#include "platform/log/Log.h"

#include <gtest/gtest.h>
#include <sanitizer/lsan_interface.h>
#pragma weak __lsan_disable // these functions don't exist in builds with the thread sanitizer
#pragma weak __lsan_enable

TEST(Texture, WritesAndReadsPngAndJpeg)
{
    Texture picture(3, 2);
    picture.SetPixel(0, 0, {255, 0, 0, 255}); // lower left
    picture.SetPixel(2, 1, {0, 0, 255, 128}); // upper right
    picture.SetPixel(3, 0, {1, 1, 1, 1});     // outside: changes nothing
    const auto fromPng = Texture::Decode(picture.EncodePng());
    ASSERT_TRUE(fromPng);
    EXPECT_EQ(fromPng->GetPixel(0, 0), (Pixel{255, 0, 0, 255}));
    EXPECT_EQ(fromPng->GetPixel(2, 1), (Pixel{0, 0, 255, 128}));
    EXPECT_EQ(fromPng->GetPixel(9, 9), fromPng->GetPixel(2, 1)); // outside: the nearest pixel

    const Texture grey(16, 8, {100, 100, 100, 255});
    const auto fromJpeg = Texture::Decode(grey.EncodeJpeg());
    ASSERT_TRUE(fromJpeg);
    EXPECT_EQ(fromJpeg->GetWidth(), 16);
    EXPECT_NEAR(fromJpeg->GetPixel(8, 4).g, 100, 2);

    EXPECT_EQ(Texture::Decode(std::as_bytes(std::span("not a picture", 13))), nullptr);
    EXPECT_EQ(Texture::Decode({}), nullptr);
    auto cut = picture.EncodePng();
    cut.resize(cut.size() / 2);
    Texture::Decode(cut); // mustn't crash; it may return a part of the picture
    auto huge = picture.EncodePng();
    // A PNG begins with 8 bytes of signature, 4 of length and 4 of chunk type, so the width fills
    // bytes 16 to 19 and the height 20 to 23, highest byte first. The picture thus claims 65,539
    // by 65,538 pixels.
    constexpr size_t WidthByte = 17, HeightByte = 21; // a 1 in these bytes adds 65,536 pixels
    huge[WidthByte] = huge[HeightByte] = std::byte{1};
    Log::Capture log;
    EXPECT_EQ(Texture::Decode(huge), nullptr);
    // Null alone would prove little, as the altered header no longer matches its checksum either.
    EXPECT_EQ(log.Count("usable size"), 1) << "the picture wasn't refused for its size";
}

TEST(Texture, DecodesDamagedPicturesWithoutCrashing)
{
    Texture picture(16, 8, {100, 100, 100, 255});
    picture.SetPixel(3, 3, {255, 0, 0, 255});
    Log::Capture log;
    const auto decodeDamaged = [](const std::vector<std::byte>& whole) {
        for (size_t offset = 0; offset < whole.size(); ++offset)
            for (const int damage : {0x00, 0x7F, 0xFF}) {
                std::vector<std::byte> damaged = whole;
                damaged[offset] = std::byte(damage);
                const auto read = Texture::Decode(damaged);
                if (read) EXPECT_GT(read->GetWidth(), 0);
            }
    };
    decodeDamaged(picture.EncodePng());
    // A weak function that wasn't linked has a null address, hence the test before each call.
    if (__lsan_disable) __lsan_disable(); // some versions of the JPEG library leak memory here
    decodeDamaged(picture.EncodeJpeg());
    if (__lsan_enable) __lsan_enable();
}

TEST(Texture, SamplesBetweenPixels)
{
    Texture picture(2, 1, {0, 0, 0, 255});
    picture.SetPixel(1, 0, {255, 255, 255, 255});
    EXPECT_FLOAT_EQ(picture.Sample(0.5f, 0.5f).r, 0.5f);
    // At the edges the outermost pixel counts alone; wrapping round would mix in the other one and
    // give 0.5.
    EXPECT_FLOAT_EQ(picture.Sample(0, 0).r, 0);
    EXPECT_FLOAT_EQ(picture.Sample(1, 1).r, 1);
}
