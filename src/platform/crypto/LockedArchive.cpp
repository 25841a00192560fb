#include "platform/crypto/LockedArchive.h"

#include "platform/crypto/Crypto.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <zlib.h>

#include <cstdint>
#include <memory>
#include <stdexcept>

namespace {

// Sizes in bytes. `CodeSize` is that of the authentication code.
constexpr size_t KeySize = 32, SaltSize = 16, PasswordCheckSize = 2, BlockSize = 16, CodeSize = 10;
constexpr int Rounds = 1000; // of `DeriveKey`; fixed by the file format

const unsigned char* Raw(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }
unsigned char* Raw(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

// The number as `size` bytes, the lowest first, as everywhere in a ZIP file.
std::string LittleEndian(uint64_t value, size_t size)
{
    std::string bytes;
    for (size_t i = 0; i < size; ++i)
        bytes += static_cast<char>(value >> (8 * i));
    return bytes;
}
std::string TwoBytes(uint64_t value) { return LittleEndian(value, 2); }
std::string FourBytes(uint64_t value) { return LittleEndian(value, 4); }

std::string Deflate(std::string_view data)
{
    z_stream stream{};
    constexpr int withoutHeader = -MAX_WBITS, memoryLevel = 8; // zlib's default level
    if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, withoutHeader, memoryLevel, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("no memory to compress an archive");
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

// AES in the counter mode of ZIP files: the counter begins at 1, and its lowest byte comes first. OpenSSL's own counter
// mode puts the highest byte first.
std::string Encrypt(std::string data, std::string_view key)
{
    std::string counters;
    for (uint64_t block = 1; counters.size() < data.size(); ++block)
        counters += LittleEndian(block, 8) + std::string(BlockSize - 8, '\0');
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    std::string keyStream(counters.size() + BlockSize, '\0'); // OpenSSL may ask for room for one more block
    int size = 0;
    if (!EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_ecb(), nullptr, Raw(key), nullptr) ||
        !EVP_EncryptUpdate(cipher.get(), Raw(keyStream), &size, Raw(counters), static_cast<int>(counters.size())))
        throw std::runtime_error("can't encrypt the archive");
    for (size_t i = 0; i < data.size(); ++i)
        data[i] = static_cast<char>(data[i] ^ keyStream[i]);
    return data;
}

std::string AuthenticationCode(std::string_view data, std::string_view key)
{
    std::string code(EVP_MAX_MD_SIZE, '\0');
    if (!HMAC(EVP_sha1(), key.data(), static_cast<int>(key.size()), Raw(data), data.size(), Raw(code), nullptr))
        throw std::runtime_error("can't compute the archive's authentication code");
    return code.substr(0, CodeSize);
}

// Compresses and encrypts a file's content. Before it come the salt and two bytes that let programs notice a wrong
// password at once, after it an authentication code.
std::string EncryptFile(std::string_view content, std::string_view password)
{
    const std::string salt = Crypto::RandomBytes(SaltSize);
    // The key for the content, the key for the authentication code, and the password check.
    const std::string keys = Crypto::DeriveKey(password, salt, Rounds, 2 * KeySize + PasswordCheckSize);
    const std::string encrypted = Encrypt(Deflate(content), std::string_view(keys).substr(0, KeySize));
    const std::string passwordCheck = keys.substr(2 * KeySize);
    return salt + passwordCheck + encrypted +
           AuthenticationCode(encrypted, std::string_view(keys).substr(KeySize, KeySize));
}

} // namespace

std::string LockArchive(const std::vector<std::pair<std::string, std::string>>& files, std::string_view password)
{
    constexpr uint64_t version = 51, encrypted = 1, namesInUtf8 = 1 << 11, byAes = 99, firstOfJanuary1980 = 0x21;
    // The extra field of encrypted files: its id and size, version 2 of the vendor "AE", 256 bits, deflated content.
    const std::string scheme = TwoBytes(0x9901) + TwoBytes(7) + TwoBytes(2) + "AE" + '\3' + TwoBytes(8);

    // "PK" and two bytes say what follows: 1 and 2 an entry of the directory, 3 and 4 a file, 5 and 6 the end.
    std::string archive, directory;
    for (const auto& [name, content] : files) {
        const std::string encryptedFile = EncryptFile(content, password);
        // The fields that both headers of a file have: version, flags, method, time, date, check sum (none), sizes.
        const std::string common = TwoBytes(version) + TwoBytes(encrypted | namesInUtf8) + TwoBytes(byAes) +
                                   TwoBytes(0) + TwoBytes(firstOfJanuary1980) + FourBytes(0) +
                                   FourBytes(encryptedFile.size()) + FourBytes(content.size()) + TwoBytes(name.size()) +
                                   TwoBytes(scheme.size());
        // Before the common fields: the version that wrote the file. After them: no comment, the first disk, no
        // attributes (two fields), and where the file begins.
        directory += "PK\1\2" + TwoBytes(version) + common + TwoBytes(0) + TwoBytes(0) + TwoBytes(0) + FourBytes(0) +
                     FourBytes(archive.size()) + name + scheme;
        archive += "PK\3\4" + common + name + scheme + encryptedFile;
    }
    // The numbers of this disk and of the directory's disk, the number of files on this disk and in all, the
    // directory's size and offset, and no comment.
    const std::string end = "PK\5\6" + TwoBytes(0) + TwoBytes(0) + TwoBytes(files.size()) + TwoBytes(files.size()) +
                            FourBytes(directory.size()) + FourBytes(archive.size()) + TwoBytes(0);
    return archive + directory + end;
}
