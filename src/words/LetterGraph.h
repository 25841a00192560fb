#pragma once

#include "words/LetterSet.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

// All words of a language as a graph of letters. Never changes, so any thread may read it.
//
// A node is a letter; it stands in a list of siblings and may have a list of children, the letters that can follow.
// Siblings stand in the order of `LetterSet`. Node 0 means "none", the first letters begin at node 1, and a list lies
// behind every list that leads to it. The last node stands for the empty word: its children are the first letters.
//
// The words have an order: the longer words that begin with a word come before it, siblings follow in their order. A
// word's place in it is `CountWords` less the `PlacesToParent` of each of its letters.
class LetterGraph {
public:
    LetterGraph() = default; // without words
    // `resource` is the file: 4 bytes of no meaning, the length of what follows, then 4 bytes a node, all big-endian. A
    // damaged one is logged with its name, and the words that can still be read stay.
    LetterGraph(std::span<const std::byte> resource, std::string_view name);

    bool ContainsWord(std::span<const uint8_t> letters) const;
    bool ContainsPrefix(std::span<const uint8_t> letters) const;
    uint32_t CountWords() const { return m_words; }

    // The node of the empty word.
    uint32_t Start() const { return static_cast<uint32_t>(m_nodes.size() - 1); }
    uint8_t readChar(uint32_t node) const { return static_cast<uint8_t>(m_nodes[node].value >> 24); }
    bool isEndList(uint32_t node) const { return m_nodes[node].value & EndOfList; }
    bool isEndWord(uint32_t node) const { return m_nodes[node].value & EndOfWord; }
    // The first child, or 0.
    uint32_t getOffset(uint32_t node) const { return m_nodes[node].value & ChildIndex; }
    LetterSet LettersAfter(uint32_t node) const { return m_nodes[node].next; }
    // The child with that letter, or 0.
    uint32_t Follow(uint32_t node, LetterSet letter) const
    {
        const LetterSet next = LettersAfter(node);
        return (next & letter).IsEmpty() ? 0 : getOffset(node) + static_cast<uint32_t>(next.CountBefore(letter));
    }
    // How many places the letters up to this node stand before those up to its parent, as if both were words.
    uint32_t PlacesToParent(uint32_t node) const { return m_nodes[node].placesToParent; }

    static constexpr uint32_t EndOfList = 1 << 21;
    static constexpr uint32_t EndOfWord = 1 << 20;
    static constexpr uint32_t ChildIndex = EndOfWord - 1;

private:
    struct Node {
        uint32_t value = 0;
        uint32_t placesToParent = 0;
        LetterSet next;
    };

    uint32_t Find(std::span<const uint8_t> letters) const;

    std::vector<Node> m_nodes = {Node()};
    uint32_t m_words = 0;
};
