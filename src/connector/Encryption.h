#pragma once

#include <cstddef>
#include <cstdint>
#include <istream>
#include <stdexcept>
#include <string>
#include <string_view>

namespace OstrelConnector {

// The ciphers, hashes and encodings that the backend expects. Bytes are held in strings. Throws if something can't be
// decrypted or decoded.
class Encryption {
public:
    // The limit for a text that is decompressed, in bytes. No reply or request of the game comes near it. It isn't
    // higher, since JSON can take twenty times as much memory once it is read.
    static constexpr size_t MaxUncompressedSize = 8 << 20;

    static std::string CompressWithGzip(std::string_view bytes);
    static std::string ReadCompressedDataWithGzip(std::string_view bytes);
    static std::string SecuredRandom(size_t count);
    // AES-CBC with PKCS#7 padding.
    static std::string Encrypt(std::string_view data, std::string_view key, std::string_view iv);
    static std::string Decrypt(std::string_view data, std::string_view key, std::string_view iv);
    static std::string ReadFully(std::istream& stream);

    // Return upper-case hex digits. With salt, the result is a key that is slow to derive (PBKDF2), not a plain hash.
    static std::string sha1(std::string_view text);
    static std::string sha1WithSalt(std::string_view text, std::string_view salt);
    // Returns the hash that requests and files contain instead of the password, in lower-case hex digits.
    static std::string Encode(std::string_view password);

    static std::string ByteArrayToHexString(std::string_view bytes);
    // If the number of hex digits is odd, ignores the last one.
    static std::string StringToByteArray(std::string_view hex);

    static int64_t GetEpochTimestamp(); // milliseconds since 1970
};

} // namespace OstrelConnector
