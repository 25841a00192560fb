/*
 * Encrypts and decrypts with one OpenSSL context that belongs to the object. The constructor
 * stores the key in it, and each call sets just the nonce and the direction, so the two methods
 * can be called in any order. Failures are thrown as exceptions.
 */
#include "platform/crypto/AesGcm.h"

#include <openssl/evp.h>

#include <stdexcept>

namespace {

void Check(int result)
{
    // OpenSSL reports success as 1, but a failure may be 0 or negative, so a test for nonzero
    // wouldn't do.
    if (result != 1) throw std::runtime_error("AES-GCM failed");
}

const EVP_CIPHER* CipherFor(size_t keySize)
{
    switch (keySize) {
    case 16:
        return EVP_aes_128_gcm();
    case 24:
        return EVP_aes_192_gcm();
    case 32:
        return EVP_aes_256_gcm();
    default:
        throw std::invalid_argument("an AES key has 16, 24 or 32 bytes, not " + std::to_string(keySize));
    }
}

} // namespace

void AesGcm::Free::operator()(evp_cipher_ctx_st* context) const { EVP_CIPHER_CTX_free(context); }

AesGcm::AesGcm(std::span<const uint8_t> key) : m_context(EVP_CIPHER_CTX_new())
{
    constexpr int encrypts = 1; // until `Decrypt` changes the direction
    Check(EVP_CipherInit_ex(m_context.get(), CipherFor(key.size()), nullptr, key.data(), nullptr, encrypts));
}

AesGcm::~AesGcm() = default;
// A moved-from object has no context left: it may be destroyed or assigned to, but not used to
// encrypt or decrypt.
AesGcm::AesGcm(AesGcm&&) noexcept = default;
AesGcm& AesGcm::operator=(AesGcm&&) noexcept = default;

void AesGcm::Encrypt(std::span<const uint8_t, NonceSize> nonce, std::span<const uint8_t> plain,
                     std::span<uint8_t> sealed)
{
    if (sealed.size() != plain.size() + TagSize)
        throw std::invalid_argument("the output must have the size of the input and a tag");
    EVP_CIPHER_CTX* context = m_context.get();
    int written = 0;
    // The null arguments keep the cipher and key from the constructor. The caller must not use a
    // nonce twice with the same key, or GCM loses its protection.
    Check(EVP_EncryptInit_ex(context, nullptr, nullptr, nullptr, nonce.data()));
    Check(EVP_EncryptUpdate(context, sealed.data(), &written, plain.data(), static_cast<int>(plain.size())));
    Check(EVP_EncryptFinal_ex(context, sealed.data() + written, &written));
    // GCM adds no padding, so the tag starts right at `plain.size()`. It can be fetched only after
    // the final step.
    Check(EVP_CIPHER_CTX_ctrl(context, EVP_CTRL_GCM_GET_TAG, TagSize, sealed.data() + plain.size()));
}

void AesGcm::Decrypt(std::span<const uint8_t, NonceSize> nonce, std::span<const uint8_t> sealed,
                     std::span<uint8_t> plain)
{
    // Adding the tag's size, rather than subtracting it, also turns away input shorter than a tag:
    // 10 can't equal a size plus 16.
    if (sealed.size() != plain.size() + TagSize)
        throw std::invalid_argument("the output must have the size of the input without its tag");
    EVP_CIPHER_CTX* context = m_context.get();
    // An empty span may have no address. OpenSSL would take the input for additional data if it got no output address.
    uint8_t unused;
    uint8_t* output = plain.empty() ? &unused : plain.data();
    auto* tag = const_cast<uint8_t*>(sealed.data() + plain.size()); // OpenSSL only reads it
    int written = 0;
    Check(EVP_DecryptInit_ex(context, nullptr, nullptr, nullptr, nonce.data()));
    Check(EVP_DecryptUpdate(context, output, &written, sealed.data(), static_cast<int>(plain.size())));
    // The expected tag must be set before the final step, which compares it with the computed one.
    Check(EVP_CIPHER_CTX_ctrl(context, EVP_CTRL_GCM_SET_TAG, TagSize, tag));
    if (EVP_DecryptFinal_ex(context, output + written, &written) != 1)
        throw std::runtime_error("wrong tag, the data is not what was encrypted");
}
