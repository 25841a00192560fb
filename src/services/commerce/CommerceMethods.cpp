/*
 * Starts the shop in two steps: `Init` loads what is stored, and `InitOnLogin` asks the backend
 * for current data.
 */
#include "services/commerce/CommerceMethods.h"

#include "services/commerce/CommerceStore.h"
#include "services/settings/ConfigDocument.h"

namespace {

const ConfigDocument<CommerceConfig> s_config("CommerceConfig1");

} // namespace

const CommerceConfig& CommerceMethods::CommerceConfig() { return s_config.Get(); }
::CommerceConfig CommerceMethods::GetConfig() { return s_config.Read(); }

void CommerceMethods::Init()
{
    // Has to come first, because sorting the stored catalogue's products needs the prefixes in the
    // configuration.
    s_config.Init();
    CommerceStore::LoadWallets();
    CommerceStore::LoadCatalogue();
    CommerceStore::ListenToStoredPurchases();
}

void CommerceMethods::InitOnLogin()
{
    UpdateAvailableCoins();
    UpdateAvailableGems();
    UpdateAvailableDust();
    PullCachedCommerceDetails();
    CommerceStore::RequestCatalogue();
}
