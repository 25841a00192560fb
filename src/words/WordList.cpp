/*
 * Splits a word list into lines and looks words up by binary search. That search needs sorted
 * words, so `UpdateWords`, which `Load` uses too, checks the order before it replaces the old
 * words.
 */
#include "words/WordList.h"

#include "platform/files/Resources.h"
#include "platform/log/Debug.h"

#include <algorithm>
#include <utility>

WordList WordList::Load(Language language, const std::string& name)
{
    WordList list(language);
    const std::string path = "FreqList/" + name;
    const auto resource = Resources::Load(path);
    if (!resource) {
        Debug::LogError("There is no word list " + path);
        return list;
    }

    const std::string_view text = resource->Text();
    std::vector<std::string> words;
    // A newline at the end adds no empty word: "a\nb\n" gives just a and b. An empty line in
    // between does add one.
    for (size_t start = 0; start < text.size();) {
        const size_t end = std::min(text.find('\n', start), text.size());
        words.emplace_back(text.substr(start, end - start));
        start = end + 1;
    }
    if (!list.UpdateWords(std::move(words))) Debug::LogError("The word list " + path + " isn't sorted");
    return list;
}

bool WordList::UpdateWords(std::vector<std::string> words)
{
    if (!Validate(words)) return false;
    m_words = std::move(words);
    return true;
}

bool WordList::Validate(const std::vector<std::string>& words)
{
    if (std::is_sorted(words.begin(), words.end())) return true;
    Debug::LogError("WordList invalid");
    return false;
}

int WordList::indexOf(std::string_view word) const
{
    const auto found = std::lower_bound(m_words.begin(), m_words.end(), word);
    // For a missing word, `lower_bound` returns the place where it would go, so the word there has
    // to be compared. Of equal words, the first counts.
    return found != m_words.end() && *found == word ? static_cast<int>(found - m_words.begin()) : -1;
}
