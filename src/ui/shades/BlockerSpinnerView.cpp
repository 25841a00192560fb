#include "ui/shades/BlockerSpinnerView.h"

#include "ui/navigation/NavigationManager.h"

REGISTER_COMPONENT(BlockerSpinnerView)

// Not through the navigation's own queue: it refuses a view that is hiding just now.
void BlockerSpinnerView::ShowBlocker()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    m_change.Stop();
    m_change = navigation.WhenIdle([&navigation, view = m_view] {
        if (view && !navigation.IsActiveView(view.Get())) navigation.Push(*view);
    });
}

void BlockerSpinnerView::CloseBlocker()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    m_change.Stop();
    m_change = navigation.WhenIdle([&navigation, view = m_view] {
        if (view && navigation.HasViewControllerInStack(*view)) navigation.Pop(*view);
    });
}
