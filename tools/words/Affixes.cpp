/*
 * Expands a Hunspell dictionary into the forms of its words. The constructor loads both files and
 * sorts the rules into prefix and suffix groups, keyed by flag. The entries stay plain text, which
 * ForEachForm parses anew at each call. For each usable entry, ForEachFormOf looks up the groups
 * that its flags name, and AddPrefix and AddSuffix build the forms. The rules have to be read
 * before any entry, because they say how wide a flag is and which flags exclude a form.
 */
#include "tools/words/Affixes.h"

#include "tools/words/Text.h"

#include <algorithm>
#include <utility>

bool Affixes::Entry::Has(Flag flag) const { return std::find(flags.begin(), flags.end(), flag) != flags.end(); }

Affixes::Affixes(const std::filesystem::path& path, const IsWanted& isWanted)
{
    std::string rules = ReadFile(path.string() + ".aff");
    m_entries = ReadFile(path.string() + ".dic");
    // The rules file names the encoding of both files. The conversion comes before ReadRules,
    // since flags and conditions are compared as whole characters.
    if (rules.find("SET ISO8859-1") != std::string::npos) {
        rules = FromLatin1(rules);
        m_entries = FromLatin1(m_entries);
    }
    ReadRules(rules, isWanted);
}

void Affixes::ReadRules(std::string_view text, const IsWanted& isWanted)
{
    // First the lines that tell how flags are written, and which flags have a meaning of their own.
    ForEachLine(text, [&](std::string_view line) {
        // This needs a pass of its own: AddRule uses all five settings, and the file may give one
        // of them after a rule that depends on it.
        const auto fields = Fields(line);
        if (fields.size() < 2) return;
        if (fields[0] == "FLAG") m_longFlags = fields[1] == "long";
        if (fields[0] == "NEEDAFFIX") m_needAffix = ToFlag(fields[1]);
        if (fields[0] == "ONLYINCOMPOUND") m_onlyInCompound = ToFlag(fields[1]);
        if (fields[0] == "FORBIDDENWORD") m_forbidden = ToFlag(fields[1]);
        if (fields[0] == "CIRCUMFIX") m_circumfix = ToFlag(fields[1]);
    });

    // A group is a line "SFX flag Y|N count" and then as many rules.
    int rulesLeft = 0;
    ForEachLine(text, [&](std::string_view line) {
        const auto fields = Fields(line);
        if (fields.size() < 4 || (fields[0] != "SFX" && fields[0] != "PFX")) return;
        // A group's first line and its rules begin with the same two fields, so only this
        // countdown tells them apart. After "SFX S Y 2", the next two SFX or PFX lines are rules,
        // and the one after them opens a new group.
        if (rulesLeft == 0) {
            auto& groups = fields[0] == "SFX" ? m_suffixes : m_prefixes;
            groups[ToFlag(fields[1])].combines = fields[2] == "Y";
            rulesLeft = std::stoi(std::string(fields[3]));
        } else {
            AddRule(fields, isWanted);
            // Counts rules that AddRule drops, too. Otherwise the next group's first line would be
            // taken for a rule.
            --rulesLeft;
        }
    });
}

void Affixes::AddRule(const std::vector<std::string_view>& fields, const IsWanted& isWanted)
{
    const Flag flag = ToFlag(fields[1]);
    // The field may carry flags after a slash: "ung/Nn" adds "ung" and has the flags "Nn". Without
    // a slash, `added` is the whole field.
    const std::string_view added = fields[3].substr(0, fields[3].find('/'));
    // No word of the game has these characters.
    if (added.find_first_of("'-.") != std::string_view::npos || added.find("’") != std::string_view::npos) return;
    if (isWanted && !isWanted(flag, added)) return;

    Rule rule;
    // "0" stands for an empty text, both here and in the added part.
    if (fields[2] != "0") rule.strip = fields[2];
    if (added != "0") rule.add = added;
    if (added.size() < fields[3].size()) rule.flags = ReadFlags(fields[3].substr(added.size() + 1));
    const auto has = [&](Flag wanted) {
        return wanted != 0 && std::find(rule.flags.begin(), rule.flags.end(), wanted) != rule.flags.end();
    };
    rule.needsAffix = has(m_needAffix);
    // A forbidden form is treated like a mere part of compounds, as neither may be reported as a
    // word.
    rule.onlyInCompound = has(m_onlyInCompound) || has(m_forbidden);
    rule.circumfix = has(m_circumfix);

    // The condition is a letter, "[abc]", "[^abc]" or "." for each letter at the word's end or beginning.
    std::string_view condition = fields.size() > 4 && fields[4] != "." ? fields[4] : "";
    // "[^aeiou]y" becomes two elements: none of the five vowels, then "y". They keep the order of
    // the letters in the word.
    while (!condition.empty()) {
        Letters letters;
        char32_t letter = TakeCharacter(condition);
        if (letter == '[') {
            while (!condition.empty() && (letter = TakeCharacter(condition)) != ']') {
                if (letter == '^' && letters.letters.empty())
                    letters.excluded = true;
                else
                    letters.letters += letter;
            }
        } else if (letter == '.') {
            letters.excluded = true; // excludes nothing: any letter fits
        } else {
            letters.letters = letter;
        }
        rule.condition.push_back(std::move(letters));
    }
    (fields[0] == "SFX" ? m_suffixes : m_prefixes)[flag].rules.push_back(std::move(rule));
}

Affixes::Flag Affixes::ToFlag(std::string_view name)
{
    // Each character takes 32 bits, so two fit: "S" gives 83, and "ab" gives 97 << 32 | 98.
    // ReadFlags must pack characters in the same way, or lookups in the groups would fail.
    Flag flag = 0;
    while (!name.empty())
        flag = flag << 32 | TakeCharacter(name);
    return flag;
}

std::vector<Affixes::Flag> Affixes::ReadFlags(std::string_view text) const
{
    std::vector<Flag> flags;
    while (!text.empty()) {
        Flag flag = TakeCharacter(text);
        // With long flags, "AaBb" holds two flags, otherwise four.
        if (m_longFlags && !text.empty()) flag = flag << 32 | TakeCharacter(text);
        flags.push_back(flag);
    }
    return flags;
}

void Affixes::ForEachForm(const TakeForm& take) const
{
    bool isFirst = true; // the first line is the number of entries
    ForEachLine(m_entries, [&](std::string_view line) {
        if (std::exchange(isFirst, false)) return;
        // Stems may contain spaces. The grammar begins at a tab, or with two letters and a colon.
        size_t end = 0;
        // In "ice cream/S po:noun", the first space has an "e" three places on, so the stem
        // continues. The second has a colon there and ends it.
        while (end < line.size() && line[end] != '\t' &&
               !(line[end] == ' ' && end + 3 < line.size() && line[end + 3] == ':'))
            ++end;
        Entry entry;
        entry.grammar = line.substr(end);
        const std::string_view word = Trim(line.substr(0, end));
        const size_t slash = word.find('/');
        entry.stem = word.substr(0, slash);
        if (slash != std::string_view::npos) entry.flags = ReadFlags(word.substr(slash + 1));
        if (!entry.stem.empty() && !entry.Has(m_forbidden) && !entry.Has(m_onlyInCompound)) ForEachFormOf(entry, take);
    });
}

void Affixes::ForEachFormOf(const Entry& entry, const TakeForm& take) const
{
    // This buffer and `suffixed` are overwritten by later forms, so `take` must copy any text that
    // it keeps.
    std::string form;
    if (!entry.Has(m_needAffix)) take(entry.stem, entry);
    ForEachRule(m_prefixes, entry.flags, [&](const Group&, const Rule& prefix) {
        if (prefix.IsWord() && AddPrefix(prefix, entry.stem, form)) take(form, entry);
    });

    std::string suffixed;
    ForEachRule(m_suffixes, entry.flags, [&](const Group& group, const Rule& suffix) {
        if (!AddSuffix(suffix, entry.stem, suffixed)) return;
        // Even if the suffixed form is no word by itself, the steps below may still build words
        // from it.
        if (suffix.IsWord()) take(suffixed, entry);

        // A suffix may allow a second one.
        ForEachRule(m_suffixes, suffix.flags, [&](const Group&, const Rule& second) {
            if (second.IsWord() && AddSuffix(second, suffixed, form)) take(form, entry);
        });
        // A circumfix has two parts, which are only added together.
        const auto addPrefix = [&](const Group& prefixes, const Rule& prefix) {
            // IsWord would reject circumfixes here. Comparing the marks lets through two marked
            // parts or two unmarked ones: marked "ge" and "t" turn "kauf" into "gekauft", but
            // neither is added alone. The suffix may need a further affix, because the prefix is
            // one.
            if (prefixes.combines && prefix.circumfix == suffix.circumfix && !prefix.needsAffix &&
                !prefix.onlyInCompound && !suffix.onlyInCompound && AddPrefix(prefix, suffixed, form))
                take(form, entry);
        };
        ForEachRule(m_prefixes, suffix.flags, addPrefix);
        // The entry's own prefixes need the consent of both groups, while those named by the
        // suffix need only that of the prefix group. A prefix named by both can give the same form
        // twice.
        if (group.combines) ForEachRule(m_prefixes, entry.flags, addPrefix);
    });
}

template <class Take>
void Affixes::ForEachRule(const Groups& groups, const std::vector<Flag>& flags, Take take)
{
    for (const Flag flag : flags) {
        const auto group = groups.find(flag);
        // Normal for an entry's flags, which name prefixes and suffixes alike: each search finds
        // only its own kind.
        if (group == groups.end()) continue;
        for (const Rule& rule : group->second.rules)
            take(group->second, rule);
    }
}

bool Affixes::AddSuffix(const Rule& rule, std::string_view word, std::string& form)
{
    if (!word.ends_with(rule.strip)) return false;
    std::string_view rest = word;
    // The condition is checked from the last letter backwards, on the word before anything is
    // stripped. With strip "y", add "ies" and condition "[^aeiou]y", "city" becomes "cities", but
    // "day" fails at the "a".
    for (size_t i = rule.condition.size(); i-- > 0;) {
        if (rest.empty()) return false;
        const auto& [letters, excluded] = rule.condition[i];
        if ((letters.find(TakeLastCharacter(rest)) != std::u32string::npos) == excluded) return false;
    }
    form.assign(word.substr(0, word.size() - rule.strip.size())).append(rule.add);
    return !form.empty();
}

bool Affixes::AddPrefix(const Rule& rule, std::string_view word, std::string& form)
{
    if (!word.starts_with(rule.strip)) return false;
    std::string_view rest = word;
    for (const auto& [letters, excluded] : rule.condition) {
        if (rest.empty()) return false;
        if ((letters.find(TakeCharacter(rest)) != std::u32string::npos) == excluded) return false;
    }
    // `word` must not be a view of `form`, which is overwritten before `word` is read. That is why
    // ForEachFormOf keeps two buffers.
    form.assign(rule.add).append(word.substr(rule.strip.size()));
    return !form.empty();
}
