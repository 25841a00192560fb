#include "peers/backend/SettingsEndpoints.h"

#include "connector/Settings.h"
#include "connector/Times.h"
#include "peers/backend/Backend.h"
#include "peers/backend/Configuration.h"
#include "peers/backend/UserEndpoints.h"
#include "platform/text/Dates.h"

using namespace OstrelConnector;

namespace {

void ReplaceDocument(std::vector<Settings::SettingProperty>& documents, std::string_view key, const std::string& text)
{
    for (Settings::SettingProperty& document : documents)
        if (document.key == key) document.value = text;
}

// Used if other machines can't reach this backend, as invited friends couldn't play on it.
void HideInvitations(std::vector<Settings::SettingProperty>& documents, GameConfig game)
{
    game.inviteFriendsVisible = false;
    ReplaceDocument(documents, "GameConfig1", WriteJson(game));
}

// The shop's offers name their weekday in English. Devices look for the weekday in their own language.
void TranslateDays(std::vector<Settings::SettingProperty>& documents, ShopConfig shop, const std::string& locale)
{
    for (DailyCardConfig& offer : shop.days)
        // Any seven days in a row have all the weekdays.
        for (int64_t date = 0; date < 7 * Times::MillisecondsPerDay; date += Times::MillisecondsPerDay)
            if (offer.day == ShortWeekday(date, "en")) {
                offer.day = ShortWeekday(date, locale);
                break;
            }
    ReplaceDocument(documents, "ShopConfig1", WriteJson(shop));
}

} // namespace

void AddSettingsEndpoints(Backend& backend)
{
    backend.Answer<RequestSettings>([&backend](const RequestSettings& request, BackendCall& call) {
        Settings settings;
        settings.properties = backend.GetConfiguration()->documents;
        TranslateDays(*settings.properties, backend.GetConfiguration()->shop, request.locale.value_or("en"));
        settings.timestamp = call.now;
        if (backend.GetPublicAddress().empty()) HideInvitations(*settings.properties, backend.GetConfiguration()->game);
        // Tells whether the player has accepted the current terms. If the backend has never been told, the device uses
        // what it has stored itself. Earlier versions stored "true", which isn't a number, for the terms 1.
        if (const auto accepted = call.players.ReadDocument(call.userId, AcceptedTermsDocument)) {
            const bool isCurrent = ReadJson<int32_t>(*accepted).value_or(1) >= backend.GetConfiguration()->terms;
            settings.properties->push_back({"HasAcceptedTerms", isCurrent ? "true" : "false"});
        }
        return settings;
    });
}
