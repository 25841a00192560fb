#include "app/startup/SaveTrouble.h"

#include "platform/objects/SceneObject.h"
#include "services/KestrinHost.h"
#include "ui/activators/SceneObjectExtensions.h"

REGISTER_COMPONENT(SaveTrouble)

void SaveTrouble::OnStart() { StartSequence(Watch()); }

Sequence SaveTrouble::Watch()
{
    for (bool isShown = false;; co_await Seconds(1)) {
        KestrinHost& host = *KestrinHost::Instance();
        if (!host.CanSave()) host.Persistence()->RetryWrites();
        if (host.CanSave() != isShown) continue;
        isShown = !isShown;
        SceneObjectExtensions::CustomActivate(*m_notice, isShown);
    }
}
