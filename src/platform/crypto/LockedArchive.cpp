#include "platform/crypto/LockedArchive.h"

#include "platform/crypto/Crypto.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <zlib.h>

#include <cstdint>
#include <memory>
#include <stdexcept>

namespace {

constexpr size_t KeySize = 32, SaltSize = 16, CheckSize = 2, BlockSize = 16, SealSize = 10;
constexpr int Rounds = 1000; // fixed by the file format

const unsigned char* Raw(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }
unsigned char* Raw(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

// Numbers stand with their lowest byte first.
std::string Bytes(uint64_t value, size_t size)
{
    std::string bytes;
    for (size_t i = 0; i < size; ++i)
        bytes += static_cast<char>(value >> (8 * i));
    return bytes;
}
std::string Short(uint64_t value) { return Bytes(value, 2); }
std::string Long(uint64_t value) { return Bytes(value, 4); }

std::string Deflate(std::string_view data)
{
    z_stream stream{};
    constexpr int withoutHeader = -MAX_WBITS;
    if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, withoutHeader, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("no room to compress an archive");
    std::string packed(deflateBound(&stream, data.size()), '\0');
    stream.next_in = const_cast<unsigned char*>(Raw(data));
    stream.avail_in = static_cast<uInt>(data.size());
    stream.next_out = Raw(packed);
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

// AES in counter mode, as archives have it: the counter begins at 1, with its lowest byte first.
std::string Encrypt(std::string data, std::string_view key)
{
    std::string counters;
    for (uint64_t block = 1; counters.size() < data.size(); ++block)
        counters += Bytes(block, 8) + std::string(BlockSize - 8, '\0');
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    std::string pad(counters.size() + BlockSize, '\0');
    int size = 0;
    if (!EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_ecb(), nullptr, Raw(key), nullptr) ||
        !EVP_EncryptUpdate(cipher.get(), Raw(pad), &size, Raw(counters), static_cast<int>(counters.size())))
        throw std::runtime_error("the archive can't be encrypted");
    for (size_t i = 0; i < data.size(); ++i)
        data[i] = static_cast<char>(data[i] ^ pad[i]);
    return data;
}

std::string Seal(std::string_view data, std::string_view key)
{
    std::string seal(EVP_MAX_MD_SIZE, '\0');
    if (!HMAC(EVP_sha1(), key.data(), static_cast<int>(key.size()), Raw(data), data.size(), Raw(seal), nullptr))
        throw std::runtime_error("the archive can't be sealed");
    return seal.substr(0, SealSize);
}

std::string Lock(std::string_view content, std::string_view password)
{
    const std::string salt = Crypto::RandomBytes(SaltSize);
    const std::string keys = Crypto::StretchKey(password, salt, Rounds, 2 * KeySize + CheckSize);
    const std::string hidden = Encrypt(Deflate(content), std::string_view(keys).substr(0, KeySize));
    return salt + keys.substr(2 * KeySize) + hidden + Seal(hidden, std::string_view(keys).substr(KeySize, KeySize));
}

} // namespace

std::string LockArchive(const std::vector<std::pair<std::string, std::string>>& files, std::string_view password)
{
    constexpr uint64_t version = 51, encrypted = 1, namesInUtf8 = 1 << 11, byAes = 99, firstOfJanuary1980 = 0x21;
    // Version 2 of the scheme, by its maker "AE", with 256 bits, around deflated data.
    const std::string scheme = Short(0x9901) + Short(7) + Short(2) + "AE" + '\3' + Short(8);

    std::string archive, directory;
    for (const auto& [name, content] : files) {
        const std::string locked = Lock(content, password);
        const std::string common = Short(version) + Short(encrypted | namesInUtf8) + Short(byAes) + Short(0) +
                                   Short(firstOfJanuary1980) + Long(0) + Long(locked.size()) + Long(content.size()) +
                                   Short(name.size()) + Short(scheme.size());
        directory += "PK\1\2" + Short(version) + common + Short(0) + Short(0) + Short(0) + Long(0) +
                     Long(archive.size()) + name + scheme;
        archive += "PK\3\4" + common + name + scheme + locked;
    }
    const std::string end = "PK\5\6" + Short(0) + Short(0) + Short(files.size()) + Short(files.size()) +
                            Long(directory.size()) + Long(archive.size()) + Short(0);
    return archive + directory + end;
}
