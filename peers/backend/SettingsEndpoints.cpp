#include "peers/backend/SettingsEndpoints.h"

#include "connector/Settings.h"
#include "peers/backend/Backend.h"
#include "peers/backend/Configuration.h"
#include "peers/backend/UserEndpoints.h"

using namespace OstrelConnector;

void AddSettingsEndpoints(Backend& backend)
{
    backend.Answer<RequestSettings>([&backend](const RequestSettings&, BackendCall& call) {
        Settings settings;
        settings.properties = backend.GetConfiguration()->documents;
        settings.timestamp = call.now;
        if (call.players.ReadDocument(call.userId, AcceptedTermsDocument))
            settings.properties->push_back({"HasAcceptedTerms", "true"});
        return settings;
    });
}
