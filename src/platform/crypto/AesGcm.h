#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

struct evp_cipher_ctx_st;

// AES in GCM mode, with a 128-bit tag after the ciphertext and no additional data. Only one thread at a time may use an
// object of this class.
class AesGcm {
public:
    static constexpr size_t TagSize = 16;
    static constexpr size_t NonceSize = 12;

    // Throws unless the key has 16, 24 or 32 bytes.
    explicit AesGcm(std::span<const uint8_t> key);
    ~AesGcm();
    AesGcm(AesGcm&&) noexcept;
    AesGcm& operator=(AesGcm&&) noexcept;

    // `sealed` gets the ciphertext and the tag: it must have `TagSize` bytes more than `plain`.
    void Encrypt(std::span<const uint8_t, NonceSize> nonce, std::span<const uint8_t> plain, std::span<uint8_t> sealed);
    // Throws if the tag is wrong, because of another key or changed data. `plain` then holds bytes that mustn't be
    // used.
    void Decrypt(std::span<const uint8_t, NonceSize> nonce, std::span<const uint8_t> sealed, std::span<uint8_t> plain);

private:
    struct Free {
        void operator()(evp_cipher_ctx_st* context) const;
    };
    std::unique_ptr<evp_cipher_ctx_st, Free> m_context;
};
