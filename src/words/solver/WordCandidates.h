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

// A word that the solver may play, as it lies in the list.
class WordCandidate {
public:
    explicit WordCandidate(const uint8_t* record) : m_record(record) {}

    int64_t Mask() const;
    size_t Length() const { return m_record[8]; }
    std::span<const uint8_t> Bytes() const { return {m_record + 9, Length()}; }
    std::string Word() const { return Letters::ToText(Bytes()); }

private:
    const uint8_t* m_record; // mask, little-endian; length; letters
};

// The words that the solver may play: those of the letter graph, in the graph's order. Never changes, so any thread may
// read it. The words stay where they are on disk, mapped into memory.
class WordCandidates {
public:
    static constexpr size_t LongestWord = 255;

    WordCandidates() = default;
    // Takes the whole records; what follows a damaged one is left out and logged with the name.
    WordCandidates(std::shared_ptr<const Resource> resource, std::string_view name);

    size_t size() const { return m_records.size(); }
    WordCandidate operator[](size_t place) const { return WordCandidate(m_bytes + m_records[place]); }

    // The same list as bytes to store.
    static std::vector<uint8_t> Write(std::shared_ptr<const LetterGraph> graph);

private:
    std::shared_ptr<const Resource> m_resource;
    const uint8_t* m_bytes = nullptr;
    std::vector<uint32_t> m_records;
};

} // namespace Solver
