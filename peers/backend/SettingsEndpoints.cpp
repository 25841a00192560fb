#include "peers/backend/SettingsEndpoints.h"

#include "connector/Settings.h"
#include "peers/backend/Backend.h"
#include "peers/backend/Configuration.h"
#include "peers/backend/UserEndpoints.h"

using namespace OstrelConnector;

namespace {

// Where nobody else can come.
void HideInvitations(std::vector<Settings::SettingProperty>& documents, GameConfig game)
{
    game.inviteFriendsVisible = false;
    for (Settings::SettingProperty& document : documents)
        if (document.key == "GameConfig1") document.value = WriteJson(game);
}

} // namespace

void AddSettingsEndpoints(Backend& backend)
{
    backend.Answer<RequestSettings>([&backend](const RequestSettings&, BackendCall& call) {
        Settings settings;
        settings.properties = backend.GetConfiguration()->documents;
        settings.timestamp = call.now;
        if (backend.GetPublicAddress().empty()) HideInvitations(*settings.properties, backend.GetConfiguration()->game);
        // Without an answer, the device's own stays.
        if (const auto accepted = call.players.ReadDocument(call.userId, AcceptedTermsDocument)) {
            const bool isCurrent = ReadJson<int32_t>(*accepted).value_or(1) >= backend.GetConfiguration()->terms;
            settings.properties->push_back({"HasAcceptedTerms", isCurrent ? "true" : "false"});
        }
        return settings;
    });
}
