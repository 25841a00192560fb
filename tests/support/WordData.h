#pragma once

#include "platform/files/Resources.h"
#include "tools/words/LetterGraphBuilder.h"
#include "words/LetterGraph.h"
#include "words/Letters.h"
#include "words/solver/WordCandidates.h"

#include <algorithm>
#include <memory>
#include <string>
#include <utility>
#include <vector>

// A resource whose bytes come from a test instead of a file.
class ResourceOfTest : public Resource {
public:
    explicit ResourceOfTest(std::string bytes) : m_bytes(std::move(bytes)) {}
    std::span<const std::byte> Bytes() const override { return std::as_bytes(std::span(m_bytes)); }

private:
    std::string m_bytes;
};

// A dictionary of a few upper-case words, in the file formats of the game.
struct WordData {
    explicit WordData(const std::vector<std::string>& texts)
    {
        for (const auto& text : texts) {
            const auto letters = Letters::FromText(text);
            words.emplace_back(letters.begin(), letters.end());
        }
        std::sort(words.begin(), words.end());
        words.erase(std::unique(words.begin(), words.end()), words.end());

        graphFile = LetterGraphBuilder::Build(words);
        constexpr const char* NameInErrors = "of the test";
        graph = std::make_shared<LetterGraph>(std::as_bytes(std::span(graphFile)), NameInErrors);
        const auto bytes = Solver::WordCandidates::Write(graph);
        listFile.assign(bytes.begin(), bytes.end());
        list = std::make_shared<Solver::WordCandidates>(std::make_shared<ResourceOfTest>(listFile), NameInErrors);
    }

    std::vector<std::string> words; // ISO-8859-1
    std::string graphFile;          // the file's bytes, from which `graph` is read
    std::string listFile;           // the file's bytes, from which `list` is read
    std::shared_ptr<const LetterGraph> graph;
    std::shared_ptr<const Solver::WordCandidates> list; // the same words, as the solver needs them
};
