#include "services/ads/AdManager.h"

#include "platform/log/Debug.h"

REGISTER_COMPONENT(AdManager)

void AdManager::ShowInterstitial()
{
    Debug::LogWarning("AdManager: ShowInterstitial() failed, there is no interstitial to show!");
    OnInterstitialEnded();
}
