#include "services/tournaments/TournamentConfig.h"

#include "connector/Times.h"
#include "platform/log/Debug.h"
#include "platform/objects/WorldValue.h"
#include "platform/text/Dates.h"
#include "services/player/CommonHelper.h"

#include <map>

namespace {

constexpr int64_t Year1 = Times::UnixFromTicks(0);

// Screens ask in every frame: each text is read once.
const WorldValue<std::map<std::string, int64_t>> s_dates;

int64_t ReadTournamentDate(const std::string& text)
{
    if (text.empty()) return Year1;
    const auto [known, isNew] = s_dates->emplace(text, Year1);
    if (!isNew) return known->second;
    if (const auto date = ReadDate(text)) {
        known->second = *date;
        Debug::Log("Converted '" + text + "' to " + std::to_string(*date) + ".");
    } else {
        Debug::Log("Unable to convert '" + text + "' to a date.");
    }
    return known->second;
}

} // namespace

std::string TournamentTier::GetPersistenceId() const
{
    return id + "_" + std::to_string(YearOf(CommonHelper::GetCurrentServerTime()));
}

int64_t Tournament::GetStartDate() const { return ReadTournamentDate(startDate); }
int64_t Tournament::GetEndDate() const { return ReadTournamentDate(endDate); }
int64_t Tournament::GetLastDateToEnter() const { return ReadTournamentDate(lastDateToEnter); }

bool Tournament::HasTournamentStarted() const
{
    if (endDate.empty() || startDate.empty()) return true;
    const int64_t now = CommonHelper::GetCurrentServerTime();
    return now > GetStartDate() && now < GetEndDate();
}

bool Tournament::IsTournamentOpenForEntry() const
{
    if (lastDateToEnter.empty() || startDate.empty()) return true;
    const int64_t now = CommonHelper::GetCurrentServerTime();
    return now > GetStartDate() && now < GetLastDateToEnter();
}

bool Tournament::HasTournamentEnded() const
{
    return !endDate.empty() && CommonHelper::GetCurrentServerTime() > GetEndDate();
}
