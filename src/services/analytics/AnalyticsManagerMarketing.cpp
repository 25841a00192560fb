/*
 * Starts the attribution service and reports matches, milestones, clicks on advertisements and
 * purchases to it and to the social service. `OnStart` settles which tokens apply and sets the
 * level for the log. Attribution reports take their token from `Tokens` and are skipped if it is
 * empty, while the social service needs none. The day stored at the start of the tutorial is
 * compared later, when the tenth match is reported.
 */
#include "connector/Times.h"
#include "platform/files/Preferences.h"
#include "platform/objects/Time.h"
#include "realtime/schema/end_state_generated.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/player/UserMethods.h"
#include "services/settings/BuildEnvironment.h"
#include "services/settings/GameConfigMethods.h"

REGISTER_COMPONENT(AnalyticsManager)

namespace {

// Holds the number of a day, not a count of matches. Writing and reading must use the same key.
constexpr std::string_view DayOfFirstMatchKey = "played10GamesPlayerPrefsKey"; // a preference

std::string BoolText(bool value) { return value ? "True" : "False"; }

// The number of the day by the device's local time.
int64_t LocalDay() { return (Time::UtcNow() + Time::LocalOffset()) / Times::MillisecondsPerDay; }

} // namespace

void AnalyticsManager::OnWake()
{
    Singleton::OnWake();
    SocialKit::Current().ActivateApp();
}

void AnalyticsManager::OnPause(bool paused)
{
    // Coming back from a pause counts as an activation too, like the start in `OnWake`.
    if (!paused) SocialKit::Current().ActivateApp();
}

void AnalyticsManager::OnStart()
{
    Singleton::OnStart();
    if (BuildEnvironment::IsForAmazon()) { // Amazon's tokens replace the others, except for two events
        AttributionTokens tokens = m_amazonTokens;
        // Both tokens have to be copied before `m_tokens` is overwritten below.
        tokens.played10GamesFirstDayEventToken = m_tokens.played10GamesFirstDayEventToken;
        tokens.adClickedEventToken = m_tokens.adClickedEventToken;
        m_tokens = std::move(tokens);
    }
    const std::string& application =
        BuildEnvironment::IsForAmazon() ? m_attributionAppTokenAmazon : m_attributionAppTokenAndroid;
    if (!application.empty()) AttributionService::Current().Start(application, BuildEnvironment::Get_IsProduction());
    SetEventLevel(GameConfigMethods::GetGameConfig().analyticsEventLevel);
}

const AttributionTokens& AnalyticsManager::Tokens()
{
    // Static because a reference to it is returned. Without a manager all tokens are empty, so no
    // attribution is reported.
    static const AttributionTokens none;
    const AnalyticsManager* manager = Instance();
    return manager ? manager->m_tokens : none;
}

void AnalyticsManager::TrackAttribution(const std::string& token, const AttributionService::Parameters& parameters)
{
    if (!token.empty()) AttributionService::Current().Track(token, parameters);
}

// The social service counts a draw as a win, the attribution service doesn't.
void AnalyticsManager::ReportMatchToMarketingServices(PlayerEndGameStatusProto endStatus)
{
    const bool won = endStatus == PlayerEndGameStatusProto::Won;
    TrackAttribution(Tokens().matchCompleteEventToken, {{"didWin", BoolText(won)}});
    SocialKit::Current().LogEvent("CompleteGame",
                                  {{"didWin", BoolText(won || endStatus == PlayerEndGameStatusProto::Draw)}});

    const std::pair<int32_t, const std::string&> milestones[] = {{3, Tokens().played3GamesEventToken},
                                                                 {5, Tokens().played5GamesEventToken},
                                                                 {10, Tokens().played10GamesEventToken},
                                                                 {30, Tokens().played30GamesEventToken}};
    // Compares for equality, so that a milestone isn't repeated with later matches: 5 played
    // matches report "Played5Games", 6 report nothing.
    for (const auto& [count, token] : milestones)
        if (UserMethods::PlayerState().GamesPlayed == count) {
            TrackAttribution(token);
            SocialKit::Current().LogEvent("Played" + std::to_string(count) + "Games", {});
        }
    TrackPlay10GamesFirstDay();
}

void AnalyticsManager::StoreDayOfFirstMatch() { Preferences::Current().Set(DayOfFirstMatchKey, LocalDay()); }

void AnalyticsManager::TrackPlay10GamesFirstDay()
{
    // A missing preference reads as 0, which is no present day. A tenth match reported at 23:50 on
    // the first day counts, one at 00:10 doesn't.
    if (UserMethods::PlayerState().GamesPlayed == 10 &&
        Preferences::Current().Get(DayOfFirstMatchKey, int64_t{0}) == LocalDay())
        TrackAttribution(Tokens().played10GamesFirstDayEventToken);
}

void AnalyticsManager::TrackAdClickedAttribution(AdCategory category)
{
    TrackAttribution(Tokens().adClickedEventToken, {{"ad_class", EnumeratorName(category)}});
}

void AnalyticsManager::TrackRevenueEvent(const Revenue& price)
{
    // Checks the token itself, since revenue doesn't go through `TrackAttribution`. The social
    // service gets the purchase even without a token.
    if (const std::string& token = Tokens().revenueEventToken; !token.empty())
        AttributionService::Current().TrackRevenue(token, price);
    SocialKit::Current().LogPurchase(price);
}
