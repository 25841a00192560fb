#include "ui/widgets/CloseButton.h"

#include "platform/touch/ClickableItem.h"
#include "ui/navigation/NavigationManager.h"

REGISTER_COMPONENT(CloseButton)

void CloseButton::OnStart()
{
    GetComponent<ClickableItem>()->OnClick.Add(this, [this] {
        NavigationManager& navigation = *NavigationManager::Instance();
        const ViewController* view = GetComponentInParent<ViewController>();
        // A view that a tap beside it can't close mustn't be closed by this button either.
        if (view->m_shadeDismissal && navigation.CurrentView() == view) navigation.Pop();
    });
}
