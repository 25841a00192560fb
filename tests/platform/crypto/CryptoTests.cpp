/*
 * Checks hashing, key derivation, AES-CBC, the hex and Base64 converters and gzip packing. Fixed
 * expected values pin the exact output bytes, round trips show that each reader undoes its writer,
 * and damaged input must give an empty result. The crypto test relies on the hex functions to
 * write its keys and expected values as text.
 */
#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"
#include "platform/crypto/Gzip.h"

#include <gtest/gtest.h>

TEST(Crypto, MatchesPublishedValuesAndRefusesDamagedData)
{
    EXPECT_EQ(ToHex(Crypto::Sha1("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(ToHex(Crypto::DeriveKey("password", "salt", /*rounds=*/2, /*size=*/20)),
              "ea6c014dc72d6f8ccd1ed92ace1d41f0d8de8957");
    const std::string key = *FromHex("000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f");
    // The seven bytes of text are padded to one 16-byte block, so the expected result has 32 hex
    // digits.
    const std::string iv = key.substr(0, 16);
    const std::string secret = Crypto::EncryptAesCbc(R"({"a":1})", key, iv);
    EXPECT_EQ(ToHex(secret), "28924b4bb9a54075f9bd3b3be511af50");
    EXPECT_EQ(Crypto::DecryptAesCbc(secret, key, iv), R"({"a":1})");
    // Leaves 15 bytes, which is no whole number of 16-byte blocks.
    EXPECT_FALSE(Crypto::DecryptAesCbc(secret.substr(1), key, iv)) << "incomplete data were decrypted";
    EXPECT_FALSE(Crypto::DecryptAesCbc(secret, std::string(32, 'x'), iv)) << "another key has decrypted the data";
    EXPECT_FALSE(Crypto::DecryptAesCbc("", key, iv));
    EXPECT_NE(Crypto::RandomBytes(16), Crypto::RandomBytes(16));
}

TEST(Encoding, ReadsWhatItHasWrittenAndRefusesInvalidTexts)
{
    // The length is given because the first byte is zero, where a plain C string would end.
    const std::string bytes("\0\x0a\xff\x7f", 4);
    // Sizes 0 to 4 cover each Base64 ending: two equals signs after 1 or 4 bytes, one after 2,
    // none after 0 or 3.
    for (size_t size = 0; size <= bytes.size(); ++size) {
        EXPECT_EQ(FromBase64(ToBase64(bytes.substr(0, size))), bytes.substr(0, size));
        EXPECT_EQ(FromHex(ToHex(bytes.substr(0, size), HexCase::Upper)), bytes.substr(0, size));
    }
    EXPECT_EQ(ToHex("\x0a\xff", HexCase::Upper), "0AFF");
    EXPECT_EQ(ToBase64("any"), "YW55");
    for (const char* broken : {"YW5", "Y===", "====", "YW 5", "YW=5", " YW5", "YW5\n"})
        EXPECT_FALSE(FromBase64(broken)) << broken;
    for (const char* broken : {"0", "0g", "-1"})
        EXPECT_FALSE(FromHex(broken)) << broken;
}

TEST(Gzip, DecompressesWholeStreamsUpToTheLimit)
{
    const std::string text(100'000, 'a');
    const std::string packed = Gzip::Compress(text);
    EXPECT_LT(packed.size(), 1000u);
    EXPECT_EQ(Gzip::Decompress(packed, text.size()), text);
    // Two streams, one after the other.
    EXPECT_EQ(Gzip::Decompress(packed + Gzip::Compress("b"), text.size() + 1), text + "b");
    // A packed empty text still has a header and a trailer, unlike the empty input refused below.
    EXPECT_EQ(Gzip::Decompress(Gzip::Compress(""), 0), "");
    EXPECT_FALSE(Gzip::Decompress(packed, text.size() - 1)) << "a text longer than the limit was accepted";
    // The missing byte belongs to the trailer, so the whole text could be unpacked and must still
    // be refused.
    EXPECT_FALSE(Gzip::Decompress(packed.substr(0, packed.size() - 1), text.size()))
        << "an incomplete stream was accepted";
    EXPECT_FALSE(Gzip::Decompress(packed + "garbage", text.size())) << "bytes after the stream were accepted";
    EXPECT_FALSE(Gzip::Decompress("", 10));
}
