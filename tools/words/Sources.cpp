#include "tools/words/Sources.h"

#include "tools/words/Affixes.h"
#include "tools/words/GermanNames.h"
#include "tools/words/GermanTranslations.h"
#include "tools/words/LetterRules.h"
#include "tools/words/Text.h"

#include <algorithm>
#include <initializer_list>
#include <map>
#include <stdexcept>
#include <unordered_map>
#include <unordered_set>

namespace {

constexpr const char* SpellingFolder = "usr/share/hunspell";
constexpr int LargestEnglishList = 80; // lists of larger sizes have words that hardly anybody knows

template <class Range>
bool EndsWithOneOf(std::string_view text, const Range& endings)
{
    return std::any_of(std::begin(endings), std::end(endings), [&](auto ending) { return text.ends_with(ending); });
}

// Returns whether the text has one of the endings and `test` accepts what stands before it.
template <class Test>
bool AnyBefore(std::string_view text, std::initializer_list<std::string_view> endings, Test test)
{
    return std::any_of(endings.begin(), endings.end(), [&](std::string_view ending) {
        return text.ends_with(ending) && test(text.substr(0, text.size() - ending.size()));
    });
}

// Calls `take` with each word of a language model, and how often people write it.
void ForEachCountedWord(const std::filesystem::path& packages, const std::string& model,
                        const std::function<void(std::string_view word, int count)>& take)
{
    const std::string text = ReadFile(packages / "usr/share/onboard/models" / (model + ".lm"));
    const size_t start = std::min(text.find("\\1-grams:"), text.size());
    const size_t end = std::min(text.find("\\2-grams:", start), text.size());
    ForEachLine(std::string_view(text).substr(start, end - start), [&](std::string_view line) {
        const auto fields = Fields(line); // count and word
        if (fields.size() == 2) take(fields[1], std::stoi(std::string(fields[0])));
    });
}

void ForEachSwedishWord(const std::filesystem::path& packages, const TakeText& take)
{
    Affixes(packages / SpellingFolder / "sv_SE").ForEachForm([&](std::string_view form, const auto&) { take(form); });
}

void ForEachFrenchWord(const std::filesystem::path& packages, const TakeText& take)
{
    const auto unitSymbol = Affixes::ToFlag("||"); // such as "Ah"
    // Prefixes, suffixes, common errors, and names.
    const auto isPartOrName = [](std::string_view grammar) {
        const auto kinds = Fields(grammar);
        return std::any_of(kinds.begin(), kinds.end(), [](std::string_view kind) {
            return kind == "po:pfx" || kind == "po:sfx" || kind == "po:err" || kind == "po:npr" ||
                   kind == "po:loc.patr";
        });
    };
    Affixes(packages / SpellingFolder / "fr").ForEachForm([&](std::string_view form, const Affixes::Entry& entry) {
        if (!entry.Has(unitSymbol) && !isPartOrName(entry.grammar)) take(form);
    });
}

// Returns false for affixes that add two pronouns to a verb, or a rare pronoun: four words out of five would be such
// forms.
bool IsItalianAffix(Affixes::Flag flag, std::string_view added)
{
    // Flags of the dictionary: all rules of the first add pronouns, those of the second also add plain endings.
    static constexpr std::u32string_view pronouns = U"DKhl$£";
    static constexpr std::u32string_view endingsAndPronouns = U"EmaGH";
    const auto name = static_cast<char32_t>(flag);
    if (pronouns.find(name) != std::u32string_view::npos) return false;
    if (endingsAndPronouns.find(name) != std::u32string_view::npos)
        return added == "a" || added == "e" || added == "i" || added == "0";

    const auto endsWith = [](std::initializer_list<std::string_view> endings) {
        return [endings](std::string_view text) { return EndsWithOneOf(text, endings); };
    };
    return !AnyBefore(added, {"lo", "la", "le", "li", "ne"}, endsWith({"me", "te", "se", "ce", "ve", "glie"})) &&
           !AnyBefore(added, {"ci", "si"}, endsWith({"mi", "ti", "ci", "vi", "gli", "le"}));
}

// Returns names, all in lower case, as the spelling dictionary also has some of them: "nietzsche". A word is a name if
// people write it far more often with a capital.
std::unordered_set<std::string> FindItalianNames(const std::filesystem::path& packages)
{
    std::unordered_map<std::string, int> written; // how often, by word
    ForEachCountedWord(packages, "it_IT", [&](std::string_view word, int count) { written.emplace(word, count); });
    const auto countOf = [&](const std::string& word) {
        const auto found = written.find(word);
        return found == written.end() ? 0 : found->second;
    };
    std::unordered_set<std::string> names;
    for (const auto& [word, count] : written)
        if (IsCapitalised(word) && count >= 10 && count > 10 * (countOf(ToLowerCase(word)) + 1))
            names.insert(ToLowerCase(word));
    return names;
}

void ForEachItalianWord(const std::filesystem::path& packages, const TakeText& take)
{
    ForEachLine(ReadFile(packages / "usr/share/dict/italian"), take);

    const Affixes spelling(packages / SpellingFolder / "it_IT", IsItalianAffix);
    std::unordered_set<std::string> names = FindItalianNames(packages);
    spelling.ForEachForm([&](std::string_view form, const Affixes::Entry& entry) {
        if (form != entry.stem) names.erase(std::string(form)); // a word with an affix isn't a name
    });
    spelling.ForEachForm([&](std::string_view form, const auto&) {
        if (!names.contains(std::string(form))) take(form);
    });
}

// Returns whether an accent marks the stressed vowel.
bool HasStress(std::string_view text)
{
    static constexpr std::string_view vowels[] = {"á", "é", "í", "ó", "ú"};
    return std::any_of(std::begin(vowels), std::end(vowels),
                       [&](std::string_view vowel) { return text.find(vowel) != std::string_view::npos; });
}

bool IsGerundWithPronouns(std::string_view text)
{
    return AnyBefore(text, {"me", "te", "se", "nos", "os", "la", "le", "lo", "las", "les", "los"},
                     [](std::string_view verb) {
                         return verb.ends_with("ándo") || verb.ends_with("éndo") || IsGerundWithPronouns(verb);
                     });
}

// Returns whether the text is a verb with pronouns that is too unusual for the game, such as "dándoselo", "dadlos",
// "dímelo" or "denme". "dame" and "verlo" aren't.
bool IsRareVerbWithPronouns(std::string_view text)
{
    static constexpr std::string_view plurals[] = {"ad", "ed", "id", "íd"};
    const auto isPlural = [](std::string_view verb) { return EndsWithOneOf(verb, plurals); };
    const auto isStressedWithPronoun = [](std::string_view verb) {
        return AnyBefore(verb, {"me", "te", "se", "nos", "os", "n"}, HasStress);
    };
    return AnyBefore(text, {"me", "nos", "la", "le", "lo", "las", "les", "los"}, isPlural) ||
           AnyBefore(text, {"la", "le", "lo", "las", "les", "los"}, isStressedWithPronoun) ||
           AnyBefore(text, {"nme", "nse", "nnos"}, HasStress) || IsGerundWithPronouns(text);
}

// Calls `take` with the nouns and adjectives of a second list, and with those of its verbs that the first list
// (`known`) has, too: all other verbs are hardly ever used. The remaining entries are abbreviations or forms with
// pronouns.
void ForEachSpanishWordOfSecondList(const std::filesystem::path& packages, const std::unordered_set<std::string>& known,
                                    const TakeText& take)
{
    // All other affixes are prefixes, or add pronouns.
    const auto isPlain = [](Affixes::Flag flag, std::string_view) { return flag >= 'A' && flag <= 'Z'; };
    const Affixes spelling(packages / SpellingFolder / "es_ES", isPlain);
    const auto hasOneOf = [](const Affixes::Entry& entry, std::initializer_list<Affixes::Flag> flags) {
        return std::any_of(flags.begin(), flags.end(), [&](Affixes::Flag flag) { return entry.Has(flag); });
    };
    const auto isKnownVerb = [&](std::string_view stem) {
        static constexpr std::string_view infinitives[] = {"ar", "er", "ir", "ír"};
        return EndsWithOneOf(stem, infinitives) && known.contains(std::string(stem));
    };

    std::unordered_set<std::string> names; // in lower case, as the list also has some of them
    spelling.ForEachForm([&](std::string_view form, const auto&) {
        if (IsCapitalised(form)) names.insert(ToLowerCase(form));
    });
    spelling.ForEachForm([&](std::string_view form, const Affixes::Entry& entry) {
        if (names.contains(std::string(form))) return;
        if (hasOneOf(entry, {'R', 'E', 'I', 'X', 'D'})) { // verbs
            if (!isKnownVerb(entry.stem)) return;
            if (!form.ends_with("rse") && !form.ends_with("ndose")) take(form);
            if (form == entry.stem) { // later versions of the list lack the forms for "vos": "volvé", "querés"
                const std::string command(form.substr(0, form.size() - 1));
                take(command);
                take(command + "s");
            }
        } else if (hasOneOf(entry, {'S', 'G'})) { // nouns and adjectives
            take(form);
        }
    });
}

void ForEachSpanishWord(const std::filesystem::path& packages, const TakeText& take)
{
    std::unordered_set<std::string> known;
    Affixes(packages / SpellingFolder / "es").ForEachForm([&](std::string_view form, const auto&) {
        if (IsRareVerbWithPronouns(form)) return;
        known.emplace(form);
        take(form);
    });
    ForEachSpanishWordOfSecondList(packages, known, take);
}

void ForEachGermanWord(const std::filesystem::path& packages, const TakeText& take)
{
    const GermanTranslations translations = ReadGermanTranslations(packages);
    const GermanNames names(packages, translations);
    ForEachLine(ReadFile(packages / "usr/share/dict/ngerman"), [&](std::string_view word) {
        if (IsLowerCase(word) || (IsCapitalised(word) && !names.Contains(word))) take(word);
    });

    // All other nouns of this dictionary are names, or parts of compounds such as "Freiheits".
    Affixes(packages / SpellingFolder / "de_DE_frami")
        .ForEachForm([&](std::string_view form, const Affixes::Entry& entry) {
            const bool isNoun = IsCapitalised(form) && translations.nouns.contains(std::string(entry.stem));
            if (isNoun || IsLowerCase(form)) take(form);
        });
    for (const auto* words : {&translations.nouns, &translations.lowerCaseWords, &translations.terms})
        std::for_each(words->begin(), words->end(), take);
}

} // namespace

void ForEachWord(const std::string& language, const std::filesystem::path& packages, const TakeText& take)
{
    if (language == "de") return ForEachGermanWord(packages, take);

    // In the lists of these languages, only names have capitals.
    const TakeText takeLowerCase = [&](std::string_view text) {
        if (IsLowerCase(text)) take(text);
    };
    if (language == "en") {
        ForEachEnglishWord(packages, "words", LargestEnglishList, takeLowerCase);
        // Rare spellings, such as "gipsy".
        return ForEachEnglishWord(packages, "variant_2-words", LargestEnglishList, takeLowerCase);
    }
    if (language == "sv") return ForEachSwedishWord(packages, takeLowerCase);
    if (language == "fr") return ForEachFrenchWord(packages, takeLowerCase);
    if (language == "it") return ForEachItalianWord(packages, takeLowerCase);
    if (language == "es") return ForEachSpanishWord(packages, takeLowerCase);
    throw std::runtime_error("tools/words/Sources.cpp has no words for the language " + language);
}

void ForEachCommonWord(const std::string& language, const std::filesystem::path& packages, const TakeText& take)
{
    static const std::multimap<std::string, std::string> models = {{"en", "en_US"}, {"en", "en_GB"}, {"sv", "sv_SE"},
                                                                   {"fr", "fr_FR"}, {"de", "de_DE"}, {"it", "it_IT"},
                                                                   {"es", "es_ES"}};
    const auto [first, last] = models.equal_range(language);
    for (auto model = first; model != last; ++model)
        ForEachCountedWord(packages, model->second, [&](std::string_view word, int) {
            if (language == "de" || IsLowerCase(word)) take(word);
        });
}

void ForEachEnglishWord(const std::filesystem::path& packages, std::string_view kind, int largestSize,
                        const TakeText& take)
{
    for (const auto& file : std::filesystem::directory_iterator(packages / "usr/share/dict/scowl")) {
        const std::string list = file.path().stem(); // "british_variant_1-words"
        const bool isRareSpelling =
            list.find("variant_2") != std::string::npos || list.find("variant_3") != std::string::npos;
        if (list != kind && (isRareSpelling || !list.ends_with("-" + std::string(kind)))) continue;
        if (std::stoi(file.path().extension().string().substr(1)) > largestSize) continue;
        ForEachLine(ReadFile(file.path()), take);
    }
}
