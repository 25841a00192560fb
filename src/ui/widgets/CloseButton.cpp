#include "ui/widgets/CloseButton.h"

#include "platform/touch/ClickableItem.h"
#include "ui/navigation/NavigationManager.h"

REGISTER_COMPONENT(CloseButton)

void CloseButton::OnStart()
{
    GetComponent<ClickableItem>()->OnClick.Add(this, [this] {
        NavigationManager& navigation = *NavigationManager::Instance();
        if (navigation.CurrentView() == GetComponentInParent<ViewController>()) navigation.Pop();
    });
}
