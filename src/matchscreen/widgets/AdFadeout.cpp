#include "matchscreen/widgets/AdFadeout.h"

#include "services/ads/AdManager.h"

REGISTER_COMPONENT(AdFadeout)

void AdFadeout::OnStart()
{
    Singleton::OnStart();
    if (AdManager* ads = AdManager::Instance()) ads->OnInterstitialEnded.Add(this, &AdFadeout::EndFadeout);
}
