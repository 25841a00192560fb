#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// A spelling dictionary: stems, and the rules that make all their forms.
class Affixes {
public:
    using Flag = uint64_t;
    struct Entry {
        std::string_view stem;
        std::vector<Flag> flags;
        std::string_view marks; // grammar: "po:nom is:mas"

        bool Has(Flag flag) const;
    };
    // Told the rule's flag and the text it adds.
    using IsWanted = std::function<bool(Flag flag, std::string_view added)>;
    using TakeForm = std::function<void(std::string_view form, const Entry& entry)>;

    // `path` without its endings, ".aff" and ".dic".
    explicit Affixes(const std::filesystem::path& path, const IsWanted& isWanted = nullptr);

    // Forms of different entries can be the same.
    void ForEachForm(const TakeForm& take) const;

    // The flag with this one-letter or two-letter name.
    static Flag NamedFlag(std::string_view name);

private:
    // A letter of a condition: one of these, or none of them.
    struct Letters {
        std::u32string letters;
        bool excluded = false;
    };
    struct Rule {
        std::string strip;
        std::string add;
        std::vector<Letters> condition;
        std::vector<Flag> flags;
        bool needsAffix = false;
        bool onlyInCompound = false; // or forbidden
        bool circumfix = false;

        bool IsWord() const { return !needsAffix && !onlyInCompound && !circumfix; }
    };
    struct Group {
        bool combines = false;
        std::vector<Rule> rules;
    };
    using Groups = std::unordered_map<Flag, Group>;

    void ReadRules(std::string_view text, const IsWanted& isWanted);
    void AddRule(const std::vector<std::string_view>& fields, const IsWanted& isWanted);
    std::vector<Flag> ReadFlags(std::string_view text) const;
    void ForEachFormOf(const Entry& entry, const TakeForm& take) const;

    template <class Take>
    static void ForEachRule(const Groups& groups, const std::vector<Flag>& flags, Take take);
    static bool Suffix(const Rule& rule, std::string_view word, std::string& form);
    static bool Prefix(const Rule& rule, std::string_view word, std::string& form);

    std::string m_entries;
    Groups m_prefixes;
    Groups m_suffixes;
    bool m_longFlags = false;
    Flag m_needAffix = 0;
    Flag m_onlyInCompound = 0;
    Flag m_forbidden = 0;
    Flag m_circumfix = 0;
};
