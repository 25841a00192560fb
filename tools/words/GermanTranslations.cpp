/*
 * Sorts the German words of a German–English list into sets, mainly by the first letter of their
 * translation. Each line is cut at "::" and both halves at "|", and AddWords gets the parts in
 * pairs. SubjectOf has to see the raw line, because the remarks it looks for are removed before
 * the words are read. Over several lines, a word can get into more than one set.
 */
#include "tools/words/GermanTranslations.h"

#include "tools/words/LetterRules.h"
#include "tools/words/Text.h"

#include <algorithm>
#include <initializer_list>
#include <string_view>
#include <vector>

namespace {

// Removes remarks, such as {m} (of a ship) [naut.] /abbr./ <other spelling>.
std::string WithoutRemarks(std::string_view text)
{
    std::string rest;
    char closing = 0; // the character that ends the current remark
    for (const char letter : text) {
        // Inside a remark only its own closing character counts, so a slash can both open and
        // close one. Spaces around remarks stay: "Hahn {m} [zool.]" leaves "Hahn" and two spaces,
        // which the caller has to trim.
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

// What the remarks of a line say about its words.
struct Subject {
    bool isPlaces;
    bool isTerms;
};

Subject SubjectOf(std::string_view line)
{
    const auto says = [&](std::initializer_list<std::string_view> remarks) {
        return std::any_of(remarks.begin(), remarks.end(),
                           [&](std::string_view remark) { return line.find(remark) != std::string_view::npos; });
    };
    return {.isPlaces = says({"[geogr.]", "(city ", "(town ", "(river "}),
            .isTerms =
                says({"[zool.]", "[ornith.]", "[bot.]", "[cook.]", "[biochem.]", "[textil.]"}) && !says({"[geogr.]"})};
}

// Sorts the words of one entry into the lists, by how their translation is written.
void AddWords(std::string_view german, std::string_view english, const Subject& subject,
              GermanTranslations& translations)
{
    const std::string rest = WithoutRemarks(english);
    const std::string_view meaning = Trim(rest);
    // Only the letters from A to Z decide. If the translation is empty or begins with a digit, a
    // capitalised word enters no set.
    const bool isCommonNoun = !meaning.empty() && meaning[0] >= 'a' && meaning[0] <= 'z';
    const bool hasCapital = !meaning.empty() && meaning[0] >= 'A' && meaning[0] <= 'Z';

    // Only the German side is split at semicolons, so all its words share the first letter of the
    // English part: "Haus; Heim :: house; Home" makes both common nouns.
    ForEachPart(WithoutRemarks(german), ';', [&](std::string_view part) {
        const std::string_view word = Trim(part);
        // Leaves out phrases, as the sets hold single words.
        if (word.empty() || word.find(' ') != std::string_view::npos) return;
        if (IsLowerCase(word)) translations.lowerCaseWords.emplace(word);
        if (!IsCapitalised(word)) return;
        if (isCommonNoun) translations.nouns.emplace(word);
        if (hasCapital && subject.isTerms) translations.terms.emplace(word);
        if (hasCapital && subject.isPlaces) translations.places.emplace(word);
    });
}

} // namespace

// The lines have the form "Haus {n} | Häuser {pl} :: house | houses".
GermanTranslations ReadGermanTranslations(const std::filesystem::path& packages)
{
    GermanTranslations translations;
    ForEachLine(ReadFile(packages / "usr/share/trans/de-en"), [&](std::string_view line) {
        const size_t middle = line.find("::");
        if (line.front() == '#' || middle == std::string_view::npos) return;
        const Subject subject = SubjectOf(line);
        const auto german = Split(line.substr(0, middle), '|');
        const auto english = Split(line.substr(middle + 2), '|');
        // Parts are matched by position, and those without a partner are ignored: "Haus | Häuser
        // :: house" yields only "Haus".
        for (size_t i = 0; i < std::min(german.size(), english.size()); ++i)
            AddWords(german[i], english[i], subject, translations);
    });
    return translations;
}
