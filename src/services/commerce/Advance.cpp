#include "services/commerce/Advance.h"

#include "platform/log/Debug.h"

#include <map>

namespace {

// For each kind, by its name: the function that takes back what was given.
std::map<std::string, Advance::TakeBack, std::less<>>& Kinds()
{
    static std::map<std::string, Advance::TakeBack, std::less<>> kinds;
    return kinds;
}

} // namespace

Advance::Advance(std::string kind, Retries retries, TakeBack takeBack) : m_kind(std::move(kind)), m_retries(retries)
{
    Kinds()[m_kind] = takeBack;
}

OstrelConnector::Memo Advance::MakeMemo(std::string_view given) const
{
    return {.text = m_kind + " " + std::string(given), .retryUntilAnswered = m_retries == Retries::UntilAnswered};
}

void Advance::Revoke(const std::string& memo, const Refusal& refusal)
{
    if (memo.empty()) return;
    const size_t end = memo.find(' '); // between the kind and what was given
    const auto kind = Kinds().find(memo.substr(0, end));
    if (kind == Kinds().end())
        return Debug::LogWarning("Nothing is taken back after a refused purchase: unknown kind of advance in \"" +
                                 memo + "\"");
    kind->second(memo.substr(end + 1), refusal);
}
