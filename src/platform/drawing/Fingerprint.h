#pragma once

#include <array>
#include <cstdint>
#include <cstring>
#include <type_traits>

// A hash of everything that was added, in that order.
class Fingerprint {
public:
    template <class T>
    void Add(const T& value)
    {
        static_assert(std::is_trivially_copyable_v<T>);
        std::array<uint64_t, (sizeof(T) + 7) / 8> words{};
        std::memcpy(words.data(), &value, sizeof(T));
        for (const uint64_t word : words) {
            m_number = (m_number ^ word) * 0x9E3779B97F4A7C15;
            m_number ^= m_number >> 32;
        }
    }
    bool operator==(const Fingerprint&) const = default;

private:
    uint64_t m_number = 0;
};
