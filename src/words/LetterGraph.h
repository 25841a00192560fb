#pragma once

#include "words/LetterSet.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

// All words of a language as a graph of letters. Never changes, so any thread may read it.
//
// A node is a letter. It belongs to a list of siblings, and may have a list of children: the letters that can follow
// it. Siblings are in the order of `LetterSet`. Node 0 means "none", the list of first letters begins at node 1, and
// children have larger numbers than their parent. The last node stands for the empty word: its children are the first
// letters.
//
// The words have an order: a word comes after the longer words that begin with it, and siblings keep their order. The
// index of a word is `CountWords` minus the `DistanceToParent` of each of its letters.
class LetterGraph {
public:
    LetterGraph() = default; // without words
    // `resource` holds 4 unused bytes, 4 bytes with the length of the rest, then 4 bytes for each node, all big-endian.
    // If it is damaged, that is logged with `name`, and the graph holds the words that can still be read.
    LetterGraph(std::span<const std::byte> resource, std::string_view name);

    bool ContainsWord(std::span<const uint8_t> letters) const;
    bool ContainsPrefix(std::span<const uint8_t> letters) const;
    uint32_t CountWords() const { return m_words; }

    // Returns the node of the empty word.
    uint32_t Start() const { return static_cast<uint32_t>(m_nodes.size() - 1); }
    uint8_t readChar(uint32_t node) const { return static_cast<uint8_t>(m_nodes[node].value >> 24); }
    // Whether the node is the last of its siblings.
    bool isEndList(uint32_t node) const { return m_nodes[node].value & EndOfList; }
    bool isEndWord(uint32_t node) const { return m_nodes[node].value & EndOfWord; }
    // Returns the first child, or 0.
    uint32_t getOffset(uint32_t node) const { return m_nodes[node].value & ChildIndexMask; }
    LetterSet LettersAfter(uint32_t node) const { return m_nodes[node].next; }
    // Returns the child with that letter, or 0.
    uint32_t Follow(uint32_t node, LetterSet letter) const
    {
        const LetterSet next = LettersAfter(node);
        return (next & letter).IsEmpty() ? 0 : getOffset(node) + static_cast<uint32_t>(next.CountBefore(letter));
    }
    // Returns the index of the word that ends at the node's parent, minus that of the word that ends at the node.
    // Letters that are no word have the index at which they would be inserted.
    uint32_t DistanceToParent(uint32_t node) const { return m_nodes[node].distanceToParent; }

    // The value of a node has its letter in the highest 8 bits, and these flags and the index of its first child.
    static constexpr uint32_t EndOfList = 1 << 21;
    static constexpr uint32_t EndOfWord = 1 << 20;
    static constexpr uint32_t ChildIndexMask = EndOfWord - 1;

private:
    struct Node {
        uint32_t value = 0;
        uint32_t distanceToParent = 0;
        LetterSet next; // the letters of its children
    };

    uint32_t Find(std::span<const uint8_t> letters) const;

    std::vector<Node> m_nodes = {Node()};
    uint32_t m_words = 0;
};
