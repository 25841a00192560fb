#pragma once

#include "words/LetterGraph.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// Makes a letter graph of words. A node is a letter, and has a list of the nodes that can follow it. Equal lists are
// stored only once, so the graph is as small as possible.
class LetterGraphBuilder {
public:
    // The words are ISO-8859-1, sorted by byte and all different. Returns the file for `LetterGraph`.
    static std::string Build(std::span<const std::string> words)
    {
        LetterGraphBuilder builder;
        builder.AddList(words, 0);
        return builder.Write();
    }

private:
    // The nodes of a list as in the file, but each with the number of its child list instead of its first child's
    // index.
    using List = std::u32string;

    // Adds the list of the letters that can follow the first `depth` letters, which all these words share. Returns the
    // number of the list, or 0 if nothing follows.
    uint32_t AddList(std::span<const std::string> words, size_t depth)
    {
        if (!words.empty() && words.front().size() == depth)
            words = words.subspan(1); // leaves out the word that ends here
        if (words.empty()) return 0;

        List list;
        while (!words.empty()) {
            const char letter = words.front()[depth];
            size_t count = 1;
            while (count < words.size() && words[count][depth] == letter)
                ++count;

            uint32_t node = static_cast<uint32_t>(static_cast<uint8_t>(letter)) << 24;
            if (words.front().size() == depth + 1) node |= LetterGraph::EndOfWord;
            list += node | AddList(words.first(count), depth + 1);
            words = words.subspan(count);
        }
        list.back() |= LetterGraph::EndOfList;

        const auto [known, isNew] = m_numbers.try_emplace(std::move(list), static_cast<uint32_t>(m_lists.size() + 1));
        if (isNew) m_lists.push_back(&known->first);
        if (m_lists.size() > LetterGraph::ChildIndexMask) throw std::length_error("too many words for a letter graph");
        return known->second;
    }

    // Writes the lists in reverse order: children were added before their parents, but come after them in the file.
    std::string Write() const
    {
        std::vector<uint32_t> starts(m_lists.size() + 1);
        uint32_t count = 1; // of nodes, with node 0
        for (size_t number = m_lists.size(); number > 0; --number) {
            starts[number] = count;
            count += static_cast<uint32_t>(m_lists[number - 1]->size());
        }
        if (count > LetterGraph::ChildIndexMask + 1) throw std::length_error("too many words for a letter graph");

        std::string file;
        const auto write = [&](uint32_t value) {
            for (int shift = 24; shift >= 0; shift -= 8)
                file += static_cast<char>(value >> shift);
        };
        write(0);         // unused
        write(count * 4); // the length of the rest
        write(0);         // node 0, which means "none"
        for (size_t number = m_lists.size(); number > 0; --number)
            for (const uint32_t node : *m_lists[number - 1])
                write((node & ~LetterGraph::ChildIndexMask) | starts[node & LetterGraph::ChildIndexMask]);
        return file;
    }

    std::unordered_map<List, uint32_t> m_numbers; // by list, from 1
    std::vector<const List*> m_lists;             // the first has the number 1
};
