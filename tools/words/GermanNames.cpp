/*
 * Judges whether a German word is a name by lookups in the translations, the spelling dictionary
 * and English word lists. The constructor gathers the last two into sets, and Contains then asks
 * the sources in a fixed order, where an earlier answer overrules the later ones.
 */
#include "tools/words/GermanNames.h"

#include "tools/words/Affixes.h"
#include "tools/words/GermanTranslations.h"
#include "tools/words/LetterRules.h"
#include "tools/words/Sources.h"
#include "tools/words/Text.h"

#include <algorithm>

GermanNames::GermanNames(const std::filesystem::path& packages, const GermanTranslations& translations)
    : m_translations(translations)
{
    ReadSpelling(packages);
    ReadEnglishNames(packages);
}

bool GermanNames::Contains(std::string_view word) const
{
    const std::string whole(word);
    // The "s" may be the ending of the genitive.
    const auto wholeOrWithoutS = [&](auto test) {
        return test(whole) || (whole.ends_with('s') && test(whole.substr(0, whole.size() - 1)));
    };
    // Comes first, so that a known common noun is rejected whatever the other sources say.
    if (wholeOrWithoutS([&](const std::string& text) { return m_translations.nouns.contains(text); })) return false;

    // The spelling dictionary marks almost all common nouns as parts of compounds.
    const auto origin = m_origins.find(whole);
    if (origin != m_origins.end() && !origin->second.isCompoundPart) return true;
    // Reached by words that the spelling dictionary lacks or marks as compound parts. Each variant
    // must pass on its own: the tests for one name can't be met partly with the "s" and partly
    // without it.
    return wholeOrWithoutS([&](const std::string& text) {
        if (m_translations.places.contains(text)) return true;
        const auto entry = m_origins.find(text);
        return entry != m_origins.end() && entry->second.isPlain && m_englishNames.contains(text) &&
               !m_englishWords.contains(ToLowerCase(text));
    });
}

void GermanNames::ReadSpelling(const std::filesystem::path& packages)
{
    const auto genitive = Affixes::ToFlag("S");
    const auto compoundPart = Affixes::ToFlag("m");
    Affixes(packages / "usr/share/hunspell/de_DE").ForEachForm([&](std::string_view form, const Affixes::Entry& entry) {
        if (!IsCapitalised(form)) return;
        // Several entries can give the same form. A new origin starts as plain and no compound
        // part; then one marked entry makes it a compound part, and one entry with any other flag
        // ends its being plain. An entry without flags changes nothing.
        Origin& origin = m_origins[std::string(form)];
        origin.isCompoundPart |= entry.Has(compoundPart);
        origin.isPlain &= std::all_of(entry.flags.begin(), entry.flags.end(),
                                      [&](Affixes::Flag flag) { return flag == genitive || flag == compoundPart; });
    });
}

void GermanNames::ReadEnglishNames(const std::filesystem::path& packages)
{
    // The larger the size of a list, the rarer are its words.
    constexpr int AllNames = 95, UsualWords = 70;
    const auto takeName = [&](std::string_view word) { m_englishNames.emplace(word); };
    ForEachEnglishWord(packages, "upper", AllNames, takeName);
    ForEachEnglishWord(packages, "proper-names", AllNames, takeName);
    // These words veto names in Contains, so a higher limit here would let fewer names through.
    ForEachEnglishWord(packages, "words", UsualWords, [&](std::string_view word) { m_englishWords.emplace(word); });
}
