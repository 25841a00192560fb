#include "ui/shades/BlockerSpinnerView.h"

#include "ui/navigation/NavigationManager.h"

REGISTER_COMPONENT(BlockerSpinnerView)

// Waits until no view is being shown or hidden: `NavigationManager::Push` would ignore the blocker while it is still
// being hidden.
void BlockerSpinnerView::ShowBlocker()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    m_pendingChange.Stop();
    m_pendingChange = navigation.WhenIdle([&navigation, view = m_view] {
        if (view && !navigation.IsActiveView(view.Get())) navigation.Push(*view);
    });
}

void BlockerSpinnerView::CloseBlocker()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    m_pendingChange.Stop();
    m_pendingChange = navigation.WhenIdle([&navigation, view = m_view] {
        if (view && navigation.HasViewControllerInStack(*view)) navigation.Pop(*view);
    });
}
