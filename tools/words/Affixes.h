#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// A spelling dictionary of Hunspell: stems, and the rules that make their forms by adding affixes. Each entry has
// flags, which name the rules that apply to it.
class Affixes {
public:
    using Flag = uint64_t;
    struct Entry {
        std::string_view stem;
        std::vector<Flag> flags;
        std::string_view grammar; // what the dictionary says about the word, such as "po:nom is:mas"

        bool Has(Flag flag) const;
    };
    // Returns whether to use the rule that has this flag and adds this text.
    using IsWanted = std::function<bool(Flag flag, std::string_view added)>;
    using TakeForm = std::function<void(std::string_view form, const Entry& entry)>;

    // Reads the files `path`.aff and `path`.dic.
    explicit Affixes(const std::filesystem::path& path, const IsWanted& isWanted = nullptr);

    // Calls `take` with each form of each entry. Different entries may have the same form.
    void ForEachForm(const TakeForm& take) const;

    // Returns the flag with this name of one or two letters.
    static Flag ToFlag(std::string_view name);

private:
    // What a condition says of one letter of the word: it must be one of these, or none of them if `excluded`.
    struct Letters {
        std::u32string letters;
        bool excluded = false;
    };
    struct Rule {
        std::string strip; // what the rule takes off the word before it adds its text
        std::string add;
        std::vector<Letters> condition;
        std::vector<Flag> flags;     // further rules that apply to the new form
        bool needsAffix = false;     // the new form is a word only with a further affix
        bool onlyInCompound = false; // the new form is only a part of words, or forbidden
        bool circumfix = false;      // applies only together with a prefix or suffix that is marked so, too

        bool IsWord() const { return !needsAffix && !onlyInCompound && !circumfix; }
    };
    struct Group {
        bool combines = false; // a prefix or suffix of this group may be added to a word that also gets the other kind
        std::vector<Rule> rules;
    };
    using Groups = std::unordered_map<Flag, Group>;

    void ReadRules(std::string_view text, const IsWanted& isWanted);
    void AddRule(const std::vector<std::string_view>& fields, const IsWanted& isWanted);
    std::vector<Flag> ReadFlags(std::string_view text) const;
    void ForEachFormOf(const Entry& entry, const TakeForm& take) const;

    template <class Take>
    static void ForEachRule(const Groups& groups, const std::vector<Flag>& flags, Take take);
    // Both functions return false if the rule doesn't fit the word. Otherwise they set `form` to the word with the
    // affix.
    static bool AddSuffix(const Rule& rule, std::string_view word, std::string& form);
    static bool AddPrefix(const Rule& rule, std::string_view word, std::string& form);

    std::string m_entries;
    Groups m_prefixes;
    Groups m_suffixes;
    bool m_longFlags = false; // a flag has two letters, not one
    // Flags with a meaning of their own; 0 if the dictionary doesn't use them.
    Flag m_needAffix = 0;
    Flag m_onlyInCompound = 0;
    Flag m_forbidden = 0;
    Flag m_circumfix = 0;
};
