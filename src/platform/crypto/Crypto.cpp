/*
 * Wraps OpenSSL in functions that keep no state of their own between calls and return raw bytes in
 * strings. Both AES functions go through `RunAesCbc`, which throws for a key or IV of the wrong
 * size but returns an empty optional when the cipher itself fails.
 */
#include "platform/crypto/Crypto.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>
#include <stdexcept>

namespace Crypto {

namespace {

const unsigned char* Raw(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }
unsigned char* Raw(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

// The last argument of `RunAesCbc`.
constexpr bool Encrypt = true, Decrypt = false;

std::optional<std::string> RunAesCbc(std::string_view data, std::string_view key, std::string_view iv, bool encrypt)
{
    if (key.size() != 32 || iv.size() != 16) throw std::invalid_argument("AES needs a key of 32 bytes and an IV of 16");
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    std::string result(data.size() + 16, '\0'); // the padding has up to 16 bytes
    int size = 0;
    int rest = 0;
    if (!EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, Raw(key), Raw(iv), encrypt) ||
        !EVP_CipherUpdate(cipher.get(), Raw(result), &size, Raw(data), static_cast<int>(data.size())) ||
        !EVP_CipherFinal_ex(cipher.get(), Raw(result) + size, &rest))
        return {};
    // Cuts off the unused room. Encrypting 20 bytes writes 16 and then 16, so the 36 bytes shrink
    // to 32; decrypting these writes 16 and then 4, which gives 20 again.
    result.resize(size + rest);
    return result;
}

} // namespace

std::string EncryptAesCbc(std::string_view data, std::string_view key, std::string_view iv)
{
    // `value()` throws if the cipher failed, so a caller can't mistake a failure for ciphertext.
    return RunAesCbc(data, key, iv, Encrypt).value();
}

std::optional<std::string> DecryptAesCbc(std::string_view data, std::string_view key, std::string_view iv)
{
    // An empty plaintext comes back as an empty string inside the optional, which differs from a
    // failure.
    return RunAesCbc(data, key, iv, Decrypt);
}

std::string Sha1(std::string_view data)
{
    std::string hash(20, '\0');
    if (!EVP_Digest(data.data(), data.size(), Raw(hash), nullptr, EVP_sha1(), nullptr))
        throw std::runtime_error("no SHA-1 on this machine");
    return hash;
}

// The same inputs give the same key, so the salt, rounds and size must be known to derive it
// again. More rounds make each guess at the password slower.
std::string DeriveKey(std::string_view password, std::string_view salt, int rounds, size_t size)
{
    std::string key(size, '\0');
    if (!PKCS5_PBKDF2_HMAC_SHA1(password.data(), static_cast<int>(password.size()), Raw(salt),
                                static_cast<int>(salt.size()), rounds, static_cast<int>(size), Raw(key)))
        throw std::runtime_error("can't derive a key from a password");
    return key;
}

std::string RandomBytes(size_t count)
{
    std::string bytes(count, '\0');
    // A failure can also be -1, which would count as true, hence the comparison with 1.
    if (RAND_bytes(Raw(bytes), static_cast<int>(count)) != 1)
        throw std::runtime_error("the system has no secure random numbers");
    return bytes;
}

} // namespace Crypto
