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
// Node 0 means "none", the first letters begin at node 1, and a list lies behind every list that leads to it.
//
// The words have an order: the longer words that begin with a word come before it, siblings follow in their order. Each
// word's place in it can be told from the graph alone, which counts the words behind every node.
class LetterGraph {
public:
    LetterGraph() = default; // without words
    // `resource` is the file: 4 bytes of no meaning, the length of what follows, then 4 bytes a node, all big-endian. A
    // damaged one is logged with its name, and the words that can still be read stay.
    LetterGraph(std::span<const std::byte> resource, std::string_view name);

    bool ContainsWord(std::span<const uint8_t> letters) const;
    bool ContainsPrefix(std::span<const uint8_t> letters) const;
    uint32_t CountWords() const { return CountWordsFrom(Root()); }

    // The list of first letters, or 0.
    uint32_t Root() const { return m_nodes.size() > 1 ? 1 : 0; }
    uint8_t readChar(uint32_t node) const { return static_cast<uint8_t>(m_nodes[node].value >> 24); }
    bool isEndList(uint32_t node) const { return m_nodes[node].value & EndOfList; }
    bool isEndWord(uint32_t node) const { return m_nodes[node].value & EndOfWord; }
    uint32_t getOffset(uint32_t node) const { return m_nodes[node].value & ChildIndex; }
    // The letter in a list, or 0. An empty list may be asked too.
    uint32_t FindInList(uint32_t list, uint8_t letter) const
    {
        while (readChar(list) != letter)
            if (isEndList(list++)) return 0;
        return list;
    }
    // The letters of the node and its later siblings.
    LetterSet LettersFrom(uint32_t node) const { return m_nodes[node].letters; }
    // The node of a letter that the list is known to hold.
    uint32_t Pick(uint32_t list, LetterSet letter) const
    {
        return list + static_cast<uint32_t>(LettersFrom(list).CountBefore(letter));
    }
    // How many words go through the node or a later sibling.
    uint32_t CountWordsFrom(uint32_t node) const { return m_nodes[node].words; }

    static constexpr uint32_t EndOfList = 1 << 21;
    static constexpr uint32_t EndOfWord = 1 << 20;
    static constexpr uint32_t ChildIndex = EndOfWord - 1;

private:
    struct Node {
        uint32_t value = 0;
        uint32_t words = 0;
        LetterSet letters;
    };

    uint32_t Find(std::span<const uint8_t> letters) const;

    std::vector<Node> m_nodes = {{EndOfList, 0, {}}}; // the first is an empty list
};
