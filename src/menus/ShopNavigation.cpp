#include "menus/ShopNavigation.h"

#include "menus/MenuScroller.h"
#include "menus/TabBar.h"
#include "platform/objects/WorldValue.h"
#include "services/commerce/CommerceCurrencyTypes.h"
#include "ui/navigation/NavigationManager.h"

namespace {

constexpr int ShopPage = 0;
const WorldValue<Event<ShopSection>> s_onOpen;
const WorldValue<RunningSequence> s_opening;

// Closes all views above the pages first, as the tab bar doesn't change the page while a popup is open.
Sequence CloseViewsAndOpen(ShopSection section)
{
    NavigationManager& navigation = *NavigationManager::Instance();
    // Whether no view lies above the pages.
    const auto isUncovered = [&] { return navigation.StackSize() == 1 && !navigation.IsRunningViewAction(); };
    co_await Until([&] { return !navigation.IsRunningViewAction(); });
    if (navigation.StackSize() > 1) navigation.PopToViewController(*navigation.GetRootViewController());
    co_await Until(isUncovered);
    ShopNavigation::OnOpen()(section);
    co_await Until([&] {
        const MenuScroller& pages = *MenuScroller::Instance();
        return isUncovered() && pages.IsInteractionEnabled() && !pages.IsScolling();
    });
    TabBar::Instance()->ChangeTabScrolling(ShopPage);
}

} // namespace

Event<ShopSection>& ShopNavigation::OnOpen() { return *s_onOpen; }

ShopSection ShopNavigation::SectionFor(int32_t currency)
{
    const bool isCoins = currency == static_cast<int32_t>(CommerceCurrencyTypes::Coin);
    return isCoins ? ShopSection::Coins : ShopSection::Gems;
}

void ShopNavigation::Open(ShopSection section)
{
    s_opening->Stop(); // the sequence of an earlier tap
    *s_opening = NavigationManager::Instance()->StartSequence(CloseViewsAndOpen(section));
}
