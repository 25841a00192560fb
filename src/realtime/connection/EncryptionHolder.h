#pragma once

#include "platform/crypto/AesGcm.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace OstrelRTP {

// The cipher for one direction of a connection. Both ends count the frames of a direction, and each frame's number is
// part of its nonce, so frames can be neither dropped, repeated nor reordered on the way. One thread at a time may use
// it.
class EncryptionHolder {
public:
    static constexpr size_t BaseNonceSize = 8;

    EncryptionHolder(bool encrypt, std::span<const uint8_t> key, std::span<const uint8_t> baseNonce);

    // Starts the next frame. Takes the length of its input, and returns that of its output.
    size_t BeforeFinal(size_t length);
    // Encrypts or decrypts the frame that `BeforeFinal` has started. Throws if a received frame isn't what the other
    // end has sent.
    void DoFinal(std::span<const uint8_t> input, std::span<uint8_t> output);

    // Encrypts or decrypts a whole frame: calls `BeforeFinal`, then `DoFinal`.
    std::vector<uint8_t> Process(std::span<const uint8_t> input);

private:
    bool m_encrypt;
    bool m_inited = false;  // whether `BeforeFinal` has started a frame
    uint32_t m_counter = 0; // of the frames
    std::array<uint8_t, AesGcm::NonceSize> m_nonce{};
    AesGcm m_cipher;
};

} // namespace OstrelRTP
