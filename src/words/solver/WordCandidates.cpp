/*
 * Reads and writes a list of words as records without gaps: a mask of 8 bytes, a byte for the
 * length, then the letters. The constructor notes only where each record starts; the bytes stay in
 * the resource, which `m_resource` keeps alive.
 */
#include "words/solver/WordCandidates.h"

#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "words/WordIterator.h"
#include "words/solver/WordMaskUtil.h"

#include <utility>

namespace Solver {

namespace {

constexpr size_t MaskSize = 8;
constexpr size_t SmallestRecord = MaskSize + 1;    // with the byte that holds the length of the word
constexpr size_t UsualRecord = SmallestRecord + 9; // with the letters of a word of usual length

} // namespace

int64_t WordCandidate::Mask() const
{
    // The lowest byte comes first, so the loop runs backwards: the bytes 1, 2 and six zeros give 2
    // * 256 + 1 = 513. `Write` has to use the same order.
    uint64_t mask = 0;
    for (size_t i = MaskSize; i-- > 0;)
        mask = mask << 8 | m_record[i];
    return static_cast<int64_t>(mask);
}

WordCandidates::WordCandidates(std::shared_ptr<const Resource> resource, std::string_view name)
    : m_resource(std::move(resource))
{
    const auto bytes = m_resource->Bytes();
    m_bytes = reinterpret_cast<const uint8_t*>(bytes.data());
    m_records.reserve(bytes.size() / UsualRecord);

    size_t record = 0;
    while (record + SmallestRecord <= bytes.size()) {
        // A word of 3 letters takes 12 bytes. A record that would pass the end is dropped, but
        // those before it remain usable.
        const size_t next = record + SmallestRecord + m_bytes[record + MaskSize];
        if (next > bytes.size()) break;
        m_records.push_back(static_cast<uint32_t>(record));
        record = next;
    }
    if (record != bytes.size()) Debug::LogError("The word list " + std::string(name) + " is cut short");
}

std::vector<uint8_t> WordCandidates::Write(std::shared_ptr<const LetterGraph> graph)
{
    std::vector<uint8_t> bytes;
    // The records keep the graph's order, since `LineSearch` calculates a word's index from the
    // graph alone.
    WordIterator words(std::move(graph));
    while (const auto word = words.Next()) {
        const auto mask = static_cast<uint64_t>(WordMaskUtil::CreateMaskFromByteArray(*word));
        for (size_t i = 0; i < MaskSize; ++i)
            bytes.push_back(static_cast<uint8_t>(mask >> 8 * i));
        bytes.push_back(static_cast<uint8_t>(word->size()));
        bytes.insert(bytes.end(), word->begin(), word->end());
    }
    return bytes;
}

} // namespace Solver
