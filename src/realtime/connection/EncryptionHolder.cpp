/*
 * Encrypts or decrypts frames one at a time with AES-GCM. `BeforeFinal` sets the nonce and returns
 * the output's size, then `DoFinal` fills a buffer of that size; `Process` does both. The nonce is
 * a fixed base followed by a counter, so frames must be decrypted in the order in which they were
 * encrypted.
 */
#include "realtime/connection/EncryptionHolder.h"

#include "realtime/connection/BitUtil.h"

#include <algorithm>
#include <stdexcept>

namespace OstrelRTP {

EncryptionHolder::EncryptionHolder(bool encrypt, std::span<const uint8_t> key, std::span<const uint8_t> baseNonce)
    : m_encrypt(encrypt), m_cipher(key)
{
    if (baseNonce.size() < BaseNonceSize) throw std::runtime_error("the base nonce is too short");
    std::ranges::copy(baseNonce.first(BaseNonceSize), m_nonce.begin());
}

size_t EncryptionHolder::BeforeFinal(size_t length)
{
    if (m_inited) throw std::logic_error("illegalCallingOrder for cipher");
    // Without this check the subtraction below would wrap around to a huge size.
    if (!m_encrypt && length < AesGcm::TagSize) throw std::runtime_error("the frame is too short to be encrypted");
    BitUtil::WriteInt(m_nonce, BaseNonceSize, static_cast<int32_t>(++m_counter)); // each frame has its own nonce
    m_inited = true;
    // An encrypted frame ends with a tag, by which the receiver notices changes.
    return m_encrypt ? length + AesGcm::TagSize : length - AesGcm::TagSize;
}

void EncryptionHolder::DoFinal(std::span<const uint8_t> input, std::span<uint8_t> output)
{
    if (!m_inited) throw std::logic_error("illegalCallingOrder for cipher");
    // Cleared before the cipher runs, so that the next frame can begin even if this one throws.
    // The counter stays advanced.
    m_inited = false;
    if (m_encrypt)
        m_cipher.Encrypt(m_nonce, input, output);
    else
        m_cipher.Decrypt(m_nonce, input, output);
}

std::vector<uint8_t> EncryptionHolder::Process(std::span<const uint8_t> input)
{
    std::vector<uint8_t> output(BeforeFinal(input.size()));
    DoFinal(input, output);
    return output;
}

} // namespace OstrelRTP
