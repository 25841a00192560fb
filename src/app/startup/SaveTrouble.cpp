/*
 * A sequence begun at start polls the host every second, and touches the notice only when the need
 * for it changes.
 */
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
        // Asked again, because the retry may just have succeeded.
        const bool isNeeded = !host.CanSave();
        // `continue` still runs the `co_await` in the loop's header.
        if (isNeeded == isShown) continue;
        isShown = isNeeded;
        SceneObjectExtensions::CustomActivate(*m_notice, isShown);
    }
}
