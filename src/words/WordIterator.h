#pragma once

#include "words/LetterGraph.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

// Lists all words of a graph, in the graph's order. Reads all words with the same first letter at once.
class WordIterator {
public:
    using Word = std::vector<uint8_t>;

    explicit WordIterator(std::shared_ptr<const LetterGraph> graph);

    bool HasNext();
    std::optional<Word> Next();

private:
    void Visit(uint32_t node);

    std::shared_ptr<const LetterGraph> m_graph;
    uint32_t m_offsetPointer; // the node of the first letter whose words are read next, or 0
    Word m_wordpart;          // the letters on the way to the current node
    std::vector<Word> m_buffer;
    size_t m_next = 0; // the index in the buffer of the word that `Next` returns
};
