#include "ui/shades/BlockerSpinnerView.h"

#include "ui/navigation/NavigationManager.h"

void BlockerSpinnerView::ShowBlocker()
{
    m_close.Stop();
    NavigationManager::Instance()->Push(*m_view);
}

void BlockerSpinnerView::CloseBlocker()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    m_close.Stop();
    m_close = navigation.WhenIdle([&navigation, view = m_view] {
        if (view && navigation.IsActiveView(view.Get())) navigation.Pop();
    });
}
