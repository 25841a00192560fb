#pragma once

#include <flatbuffers/flatbuffers.h>

#include <cstdint>
#include <span>
#include <stdexcept>
#include <vector>

// Returns the root table of bytes from outside, and throws unless all of it can be read safely. The table refers to the
// bytes, which must outlive it.
template <class Table>
const Table& ReadTable(std::span<const uint8_t> bytes)
{
    // A few bytes can refer to one table a million times, and reading them would create a million objects.
    constexpr flatbuffers::uoffset_t DeepestTable = 64, MostTables = 10'000; // more than any match needs
    if (!flatbuffers::Verifier(bytes.data(), bytes.size(), DeepestTable, MostTables).VerifyBuffer<Table>(nullptr))
        throw std::runtime_error("not a valid table");
    return *flatbuffers::GetRoot<Table>(bytes.data());
}

// Returns the bytes of the finished table.
template <class Table>
std::vector<uint8_t> FinishTable(flatbuffers::FlatBufferBuilder& builder, flatbuffers::Offset<Table> root)
{
    builder.Finish(root);
    return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}
