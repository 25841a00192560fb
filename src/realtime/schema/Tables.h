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
    // Few bytes can name one table a million times, and whoever reads them makes a million things of it.
    constexpr flatbuffers::uoffset_t DeepestTable = 64, MostTables = 10'000; // beyond any match
    if (!flatbuffers::Verifier(bytes.data(), bytes.size(), DeepestTable, MostTables).VerifyBuffer<Table>(nullptr))
        throw std::runtime_error("not a valid table");
    return *flatbuffers::GetRoot<Table>(bytes.data());
}

template <class Table>
std::vector<uint8_t> FinishTable(flatbuffers::FlatBufferBuilder& builder, flatbuffers::Offset<Table> root)
{
    builder.Finish(root);
    return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}
