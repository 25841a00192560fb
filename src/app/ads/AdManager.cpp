/*
 * Answers a request for an interstitial with a warning and ends the fadeout, if there is one.
 */
#include "app/ads/AdManager.h"

#include "app/ads/AdFadeout.h"
#include "platform/log/Debug.h"

REGISTER_COMPONENT(AdManager)

void AdManager::ShowInterstitial()
{
    Debug::LogWarning("AdManager: ShowInterstitial() failed, there is no interstitial to show!");
    if (AdFadeout* cover = AdFadeout::Instance()) cover->EndFadeout();
}
