/*
 * Folds the raw bytes of values into one 64-bit state, word by word.
 */
#pragma once

#include <array>
#include <cstdint>
#include <cstring>
#include <type_traits>

// A hash of all added values and of their order.
class Fingerprint {
public:
    template <class T>
    void Add(const T& value)
    {
        static_assert(std::is_trivially_copyable_v<T>);
        // Rounded up to whole words: 12 bytes take two, and zeros fill the rest.
        std::array<uint64_t, (sizeof(T) + 7) / 8> words{};
        std::memcpy(words.data(), &value, sizeof(T));
        for (const uint64_t word : words) {
            m_hash = (m_hash ^ word) * 0x9E3779B97F4A7C15;
            // Multiplying carries bits only upwards, so this brings the high half back down.
            m_hash ^= m_hash >> 32;
        }
    }
    bool operator==(const Fingerprint&) const = default;

private:
    uint64_t m_hash = 0;
};
