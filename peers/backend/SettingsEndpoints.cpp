#include "peers/backend/SettingsEndpoints.h"

#include "connector/Settings.h"
#include "peers/backend/Backend.h"
#include "peers/backend/UserEndpoints.h"
#include "platform/files/Resources.h"

using namespace OstrelConnector;

void AddSettingsEndpoints(Backend& backend)
{
    std::vector<Settings::SettingProperty> documents;
    std::error_code none;
    for (const auto& file : std::filesystem::directory_iterator(Resources::Folder() / "backend", none))
        if (const auto resource = Resources::Load(file.path().string()))
            documents.push_back({file.path().stem(), std::string(resource->Text())});

    backend.Answer<RequestSettings>([documents](const RequestSettings&, BackendCall& call) {
        Settings settings;
        settings.properties = documents;
        settings.timestamp = call.now;
        if (call.players.ReadDocument(call.userId, AcceptedTermsDocument))
            settings.properties->push_back({"HasAcceptedTerms", "true"});
        return settings;
    });
}
