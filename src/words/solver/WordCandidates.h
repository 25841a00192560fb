#pragma once

#include "words/Letters.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class LetterGraph;
class Resource;

namespace Solver {

// A word that the solver may play. Refers to a record of the list, which must outlive it: 8 bytes with the mask,
// little-endian, 1 byte with the length, then the letters.
class WordCandidate {
public:
    explicit WordCandidate(const uint8_t* record) : m_record(record) {}

    int64_t Mask() const;
    size_t Length() const { return m_record[8]; }
    std::span<const uint8_t> Bytes() const { return {m_record + 9, Length()}; }
    std::string Word() const { return Letters::ToText(Bytes()); }

private:
    const uint8_t* m_record;
};

// The words that the solver may play: those of the letter graph, in the graph's order. Never changes, so any thread may
// read it. The words aren't copied from the resource, which is a file mapped into memory.
class WordCandidates {
public:
    static constexpr size_t LongestWord = 255;

    WordCandidates() = default;
    // Reads all records up to the first that is cut short. If there is one, logs an error with `name`.
    WordCandidates(std::shared_ptr<const Resource> resource, std::string_view name);

    size_t size() const { return m_records.size(); }
    WordCandidate operator[](size_t index) const { return WordCandidate(m_bytes + m_records[index]); }

    // Returns the words of the graph in the format that the constructor reads.
    static std::vector<uint8_t> Write(std::shared_ptr<const LetterGraph> graph);

private:
    std::shared_ptr<const Resource> m_resource;
    const uint8_t* m_bytes = nullptr;
    std::vector<uint32_t> m_records; // the offset of each in the resource
};

} // namespace Solver
