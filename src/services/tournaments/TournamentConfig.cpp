#include "services/tournaments/TournamentConfig.h"

#include "connector/Times.h"
#include "platform/log/Debug.h"
#include "platform/text/Dates.h"
#include "services/player/CommonHelper.h"

namespace {

constexpr int64_t Year1 = Times::UnixFromTicks(0); // stands for a date that is missing or can't be read

int64_t ReadTournamentDate(const std::string& text)
{
    if (text.empty()) return Year1;
    const auto date = ReadDate(text);
    if (date)
        Debug::Log("Converted '" + text + "' to " + std::to_string(*date) + ".");
    else
        Debug::Log("Unable to convert '" + text + "' to a date.");
    return date.value_or(Year1);
}

} // namespace

TournamentDate::TournamentDate(std::string written) : text(std::move(written)), time(ReadTournamentDate(text)) {}

void ReadValue(const JsonValue& json, TournamentDate& date)
{
    std::string text;
    ReadValue(json, text);
    date = TournamentDate(std::move(text));
}

void WriteValue(JsonWriter& json, const TournamentDate& date) { WriteValue(json, date.text); }

TournamentSeason Tournament::GetSeason(int64_t now) const
{
    const int64_t start = GetStartDate(), end = GetEndDate();
    TournamentSeason season;
    season.isUnderWay = startDate.IsEmpty() || endDate.IsEmpty() || (now > start && now < end);
    season.isOpenForEntry =
        startDate.IsEmpty() || lastDateToEnter.IsEmpty() || (now > start && now < GetLastDateToEnter());
    season.hasEnded = !endDate.IsEmpty() && now > end;
    // A run's prize can be claimed long after its tournament has ended. So the year stays that of the last tournament
    // until the next one begins.
    const bool isUpcoming = !season.isUnderWay && now <= start;
    season.year = isUpcoming ? YearOf(start) - 1 : YearOf(season.hasEnded ? end : now);
    return season;
}

// False again after the end.
bool Tournament::HasTournamentStarted() const { return GetSeason(CommonHelper::GetCurrentServerTime()).isUnderWay; }

bool Tournament::IsTournamentOpenForEntry() const
{
    return GetSeason(CommonHelper::GetCurrentServerTime()).isOpenForEntry;
}

bool Tournament::HasTournamentEnded() const { return GetSeason(CommonHelper::GetCurrentServerTime()).hasEnded; }
