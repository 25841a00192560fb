#include "words/LetterGraph.h"

#include "platform/log/Debug.h"

#include <algorithm>
#include <string>

namespace {

constexpr size_t HeaderSize = 8;
constexpr size_t NodeSize = 4;

uint32_t ReadBigEndian(const std::byte* bytes)
{
    return std::to_integer<uint32_t>(bytes[0]) << 24 | std::to_integer<uint32_t>(bytes[1]) << 16 |
           std::to_integer<uint32_t>(bytes[2]) << 8 | std::to_integer<uint32_t>(bytes[3]);
}

} // namespace

LetterGraph::LetterGraph(std::span<const std::byte> resource, std::string_view name)
{
    if (resource.size() < HeaderSize) {
        Debug::LogError("The letter graph " + std::string(name) + " is cut short");
        return;
    }
    const size_t length = ReadBigEndian(resource.data() + 4);
    const auto data = resource.subspan(HeaderSize, std::min(length, resource.size() - HeaderSize));
    const auto count = static_cast<uint32_t>(std::min<size_t>(data.size() / NodeSize, ChildIndex + 1));
    bool damaged = data.size() < length || length % NodeSize != 0 || count < length / NodeSize;

    // Backwards, since the words behind a node are those of its children and its later siblings.
    m_nodes.resize(std::max(count, 1u));
    for (uint32_t i = count; i-- > 1;) {
        uint32_t value = ReadBigEndian(data.data() + i * NodeSize);
        const uint32_t child = value & ChildIndex;
        if (child != 0 && (child <= i || child >= count)) {
            value &= ~ChildIndex;
            damaged = true;
        }
        if (i + 1 == count && !(value & EndOfList)) {
            value |= EndOfList;
            damaged = true;
        }
        uint32_t words = m_nodes[value & ChildIndex].words;
        if (value & EndOfWord) ++words;
        LetterSet letters(static_cast<uint8_t>(value >> 24));
        if (!(value & EndOfList)) {
            words += m_nodes[i + 1].words;
            letters.Add(m_nodes[i + 1].letters);
        }
        m_nodes[i] = {value, words, letters};
    }
    if (damaged) Debug::LogError("The letter graph " + std::string(name) + " is damaged");
}

bool LetterGraph::ContainsWord(std::span<const uint8_t> letters) const { return isEndWord(Find(letters)); }

bool LetterGraph::ContainsPrefix(std::span<const uint8_t> letters) const { return Find(letters) != 0; }

// The node of the last letter, or 0.
uint32_t LetterGraph::Find(std::span<const uint8_t> letters) const
{
    uint32_t found = 0;
    uint32_t list = Root();
    for (const uint8_t letter : letters) {
        found = FindInList(list, letter);
        if (found == 0) return 0;
        list = getOffset(found);
    }
    return found;
}
