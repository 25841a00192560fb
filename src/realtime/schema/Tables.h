#pragma once

#include <flatbuffers/flatbuffers.h>

#include <cstdint>
#include <span>
#include <stdexcept>
#include <vector>

// The root table of bytes that came from outside. Throws unless all of it can be read safely. It lives in the bytes.
template <class Table>
const Table& ReadTable(std::span<const uint8_t> bytes)
{
    if (!flatbuffers::Verifier(bytes.data(), bytes.size()).VerifyBuffer<Table>(nullptr))
        throw std::runtime_error("not a valid table");
    return *flatbuffers::GetRoot<Table>(bytes.data());
}

template <class Table>
std::vector<uint8_t> FinishTable(flatbuffers::FlatBufferBuilder& builder, flatbuffers::Offset<Table> root)
{
    builder.Finish(root);
    return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}
