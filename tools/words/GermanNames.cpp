#include "tools/words/GermanNames.h"

#include "tools/words/Affixes.h"
#include "tools/words/LetterRules.h"
#include "tools/words/Sources.h"
#include "tools/words/Text.h"

#include <algorithm>
#include <vector>

namespace {

// Takes out remarks: {m} (of a ship) [naut.] /abbr./ <other spelling>.
std::string WithoutRemarks(std::string_view text)
{
    std::string rest;
    char closing = 0;
    for (const char letter : text) {
        if (closing != 0) {
            if (letter == closing) closing = 0;
            continue;
        }
        switch (letter) {
        case '{':
            closing = '}';
            break;
        case '(':
            closing = ')';
            break;
        case '[':
            closing = ']';
            break;
        case '/':
            closing = '/';
            break;
        case '<':
            closing = '>';
            break;
        default:
            rest += letter;
        }
    }
    return rest;
}

std::vector<std::string_view> Split(std::string_view text, char separator)
{
    std::vector<std::string_view> parts;
    ForEachPart(text, separator, [&](std::string_view part) { parts.push_back(part); });
    return parts;
}

std::string LowerCase(std::string_view capitalised)
{
    // Only asked for in English lists: words with an umlaut aren't in them.
    std::string word(capitalised);
    if (word[0] >= 'A' && word[0] <= 'Z') word[0] = static_cast<char>(word[0] + 0x20);
    return word;
}

} // namespace

GermanNames::GermanNames(const std::filesystem::path& packages)
{
    ReadSpelling(packages);
    ReadTranslations(packages);
    ReadEnglishNames(packages);
}

bool GermanNames::Contains(std::string_view word) const
{
    const std::string whole(word);
    const auto wholeOrWithoutS = [&](auto test) {
        return test(whole) || (whole.ends_with('s') && test(whole.substr(0, whole.size() - 1)));
    };
    if (wholeOrWithoutS([&](const std::string& text) { return m_nouns.contains(text); })) return false;

    const auto origin = m_origins.find(whole);
    if (origin != m_origins.end() && !origin->second.isCompoundPart) return true;
    return wholeOrWithoutS([&](const std::string& text) {
        if (m_places.contains(text)) return true;
        const auto entry = m_origins.find(text);
        return entry != m_origins.end() && entry->second.isPlain && m_englishNames.contains(text) &&
               !m_englishWords.contains(LowerCase(text));
    });
}

void GermanNames::ReadSpelling(const std::filesystem::path& packages)
{
    const auto genitive = Affixes::NamedFlag("S");
    const auto compoundPart = Affixes::NamedFlag("m");
    Affixes(packages / "usr/share/hunspell/de_DE").ForEachForm([&](std::string_view form, const Affixes::Entry& entry) {
        if (!IsCapitalised(form)) return;
        Origin& origin = m_origins[std::string(form)];
        origin.isCompoundPart |= entry.Has(compoundPart);
        origin.isPlain &= std::all_of(entry.flags.begin(), entry.flags.end(),
                                      [&](Affixes::Flag flag) { return flag == genitive || flag == compoundPart; });
    });
}

// Lines: "Haus {n} | Häuser {pl} :: house | houses".
void GermanNames::ReadTranslations(const std::filesystem::path& packages)
{
    ForEachLine(ReadFile(packages / "usr/share/trans/de-en"), [&](std::string_view line) {
        const size_t middle = line.find("::");
        if (line.front() == '#' || middle == std::string_view::npos) return;
        const auto says = [&](std::string_view text) { return line.find(text) != std::string_view::npos; };
        const bool isPlaceLine = says("[geogr.]") || says("(city ") || says("(town ") || says("(river ");

        const auto german = Split(line.substr(0, middle), '|');
        const auto english = Split(line.substr(middle + 2), '|');
        for (size_t i = 0; i < std::min(german.size(), english.size()); ++i)
            ReadTranslation(german[i], english[i], isPlaceLine);
    });
}

void GermanNames::ReadTranslation(std::string_view german, std::string_view english, bool isPlaceLine)
{
    const std::string meaning = WithoutRemarks(english);
    const std::string_view trimmed = Trim(meaning);
    if (trimmed.empty()) return;
    const bool isNoun = trimmed[0] >= 'a' && trimmed[0] <= 'z';
    const bool isPlace = isPlaceLine && trimmed[0] >= 'A' && trimmed[0] <= 'Z';
    if (!isNoun && !isPlace) return;

    ForEachPart(WithoutRemarks(german), ';', [&](std::string_view part) {
        const std::string_view word = Trim(part);
        if (IsCapitalised(word) && word.find(' ') == std::string_view::npos)
            (isNoun ? m_nouns : m_places).emplace(word);
    });
}

void GermanNames::ReadEnglishNames(const std::filesystem::path& packages)
{
    const auto takeName = [&](std::string_view word) { m_englishNames.emplace(word); };
    ForEachEnglishWord(packages, "upper", 95, takeName);
    ForEachEnglishWord(packages, "proper-names", 95, takeName);
    ForEachEnglishWord(packages, "words", 70, [&](std::string_view word) { m_englishWords.emplace(word); });
}
