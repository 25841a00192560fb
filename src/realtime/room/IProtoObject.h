#pragma once

#include <cstdint>
#include <span>
#include <vector>

// Something that is kept in a room or sent through it as bytes.
class IProtoObject {
public:
    virtual ~IProtoObject() = default;
    // Throws if the bytes can't be read as an object of this class.
    virtual void FromBytes(std::span<const uint8_t> bytes) = 0;
    virtual std::vector<uint8_t> ToBytes() const = 0;
};
