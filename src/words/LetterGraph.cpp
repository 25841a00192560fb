#include "words/LetterGraph.h"

#include "platform/log/Debug.h"

#include <algorithm>
#include <string>

namespace {

constexpr size_t HeaderSize = 8; // 4 unused bytes, 4 with the length of the rest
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
    // At least node 0, at most as many nodes as an index can reach.
    const auto count = static_cast<uint32_t>(std::clamp<size_t>(data.size() / NodeSize, 1, ChildIndexMask + 1));
    bool damaged = data.size() < length || length % NodeSize != 0 || count < length / NodeSize;

    // A node and its later siblings.
    struct List {
        uint32_t words = 0; // the number of words that contain one of these nodes
        LetterSet letters;
    };
    std::vector<List> lists(count + 1); // by the index of the list's first node
    m_nodes.resize(count + 1);          // with one for the empty word
    // Backwards, since each node needs to know its children and its later siblings.
    for (uint32_t i = count; i-- > 1;) {
        uint32_t value = ReadBigEndian(data.data() + i * NodeSize);
        const uint32_t child = value & ChildIndexMask;
        if (child != 0 && (child <= i || child >= count)) {
            value &= ~ChildIndexMask;
            damaged = true;
        }
        if (i + 1 == count && !(value & EndOfList)) {
            value |= EndOfList;
            damaged = true;
        }
        const List& children = lists[value & ChildIndexMask]; // without children, list 0, which stays empty
        List& list = lists[i];
        if (!(value & EndOfList)) list = lists[i + 1];
        if (value & EndOfWord) ++list.words;
        // How many places the node's word comes before its parent's in the order of all words: as many as `list` counts
        // so far, which are the node's own word and all words that contain a later sibling.
        m_nodes[i] = {.value = value, .distanceToParent = list.words, .next = children.letters};
        list.words += children.words;
        list.letters.Add(LetterSet(static_cast<uint8_t>(value >> 24))); // the highest byte is the node's letter
    }
    // The last node stands for the empty word. Its children are the first letters, which begin at node 1.
    m_nodes.back() = {.value = count > 1 ? 1u : 0u, .next = lists[1].letters};
    m_words = lists[1].words;
    if (damaged) Debug::LogError("The letter graph " + std::string(name) + " is damaged");
}

bool LetterGraph::ContainsWord(std::span<const uint8_t> letters) const { return isEndWord(Find(letters)); }

bool LetterGraph::ContainsPrefix(std::span<const uint8_t> letters) const
{
    return !letters.empty() && Find(letters) != 0;
}

// Returns the node of the last letter, or 0.
uint32_t LetterGraph::Find(std::span<const uint8_t> letters) const
{
    uint32_t node = Start();
    for (const uint8_t letter : letters)
        node = Follow(node, LetterSet(letter));
    return node;
}
