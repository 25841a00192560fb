#include "ui/shades/BlockerSpinnerView.h"

#include "ui/navigation/NavigationManager.h"

REGISTER_COMPONENT(BlockerSpinnerView)

// Waits by itself, since `NavigationManager::Push` ignores a view that is just being hidden.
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
