/*
 * Picks the server's address, the command line before the settings, and drops one slash at its end
 * so that paths can be appended.
 */
#include "services/OwnBackend.h"

#include "connector/ConnectorSettings.h"
#include "platform/objects/World.h"
#include "services/KestrinHost.h"

std::string OwnBackend::GetConfiguredServer()
{
    const auto& settings = OstrelConnector::ConnectorSettings::Current();
    std::string address = World::Current().Options().serverAddress;
    if (address.empty()) address = KestrinHost::IsProductionBuild() ? settings.productionUrl : settings.stagingUrl;
    if (address.ends_with('/')) address.pop_back();
    return address;
}
