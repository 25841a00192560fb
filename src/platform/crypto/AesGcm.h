#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

struct evp_cipher_ctx_st;

// AES in GCM mode with a 128-bit tag behind the ciphertext and no additional data. One thread at a time.
class AesGcm {
public:
    static constexpr size_t TagSize = 16;
    static constexpr size_t NonceSize = 12;

    // A key of 16, 24 or 32 bytes; throws at any other length.
    explicit AesGcm(std::span<const uint8_t> key);
    ~AesGcm();
    AesGcm(AesGcm&&) noexcept;
    AesGcm& operator=(AesGcm&&) noexcept;

    // `sealed` has room for the tag.
    void Encrypt(std::span<const uint8_t, NonceSize> nonce, std::span<const uint8_t> plain, std::span<uint8_t> sealed);
    // Throws when the tag doesn't fit; `plain` is then of no use.
    void Decrypt(std::span<const uint8_t, NonceSize> nonce, std::span<const uint8_t> sealed, std::span<uint8_t> plain);

private:
    struct Free {
        void operator()(evp_cipher_ctx_st* context) const;
    };
    std::unique_ptr<evp_cipher_ctx_st, Free> m_context;
};
