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
    // No reply or request of the game comes near this size. Once read, JSON can take twenty times as much memory.
    static constexpr size_t UnpackedLimit = 8 << 20;

    static std::string CompressWithGzip(std::string_view bytes);
    static std::string ReadCompressedDataWithGzip(std::string_view bytes);
    static std::string SecuredRandom(size_t count);
    // AES-CBC with PKCS#7 padding.
    static std::string Encrypt(std::string_view data, std::string_view key, std::string_view iv);
    static std::string Decrypt(std::string_view data, std::string_view key, std::string_view iv);
    static std::string ReadFully(std::istream& stream);

    // Upper-case hex digits.
    static std::string sha1(std::string_view text);
    static std::string sha1WithSalt(std::string_view text, std::string_view salt);
    // What stands for a password in requests and files.
    static std::string Encode(std::string_view password);

    static std::string ByteArrayToHexString(std::string_view bytes);
    static std::string StringToByteArray(std::string_view hex);

    static int64_t GetEpochTimestamp();
};

} // namespace OstrelConnector
