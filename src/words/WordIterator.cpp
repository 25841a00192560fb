#include "words/WordIterator.h"

#include "words/solver/WordCandidates.h"

#include <utility>

WordIterator::WordIterator(std::shared_ptr<const LetterGraph> graph)
    : m_graph(std::move(graph)), m_offsetPointer(m_graph ? m_graph->getOffset(m_graph->Start()) : 0)
{
}

// Also refills the buffer: once all its words were returned, those that begin with the next letter follow.
// `m_offsetPointer` is that letter's node.
bool WordIterator::HasNext()
{
    while (m_next == m_buffer.size() && m_offsetPointer != 0) {
        m_buffer.clear();
        m_next = 0;
        Visit(m_offsetPointer);
        m_offsetPointer = m_graph->isEndList(m_offsetPointer) ? 0 : m_offsetPointer + 1;
    }
    return m_next < m_buffer.size();
}

std::optional<WordIterator::Word> WordIterator::Next()
{
    if (!HasNext()) return std::nullopt;
    return std::move(m_buffer[m_next++]);
}

// Adds all words that begin with `m_wordpart` and the node's letter to the buffer.
void WordIterator::Visit(uint32_t node)
{
    // Only a damaged graph has longer words. They must not exhaust the stack.
    if (m_wordpart.size() == Solver::WordCandidates::LongestWord) return;

    m_wordpart.push_back(m_graph->readChar(node));
    // `getOffset` returns the first child; its siblings follow, up to the end of the list.
    for (uint32_t child = m_graph->getOffset(node); child != 0; child = m_graph->isEndList(child) ? 0 : child + 1)
        Visit(child);
    if (m_graph->isEndWord(node)) m_buffer.push_back(m_wordpart);
    m_wordpart.pop_back();
}
