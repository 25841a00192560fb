/*
 * Leads to the shop's page by a sequence that waits for running view actions, pops what lies above
 * the root view, raises the event with the section, and changes the tab once the pages are idle.
 * The event and the running sequence are shared by all callers.
 */
#include "menus/ShopDoor.h"

#include "menus/MenuScroller.h"
#include "menus/TabBar.h"
#include "platform/objects/WorldValue.h"
#include "services/commerce/CommerceCurrencyTypes.h"
#include "ui/navigation/NavigationManager.h"

namespace {

constexpr int ShopPage = 0;
const WorldValue<Event<ShopSection>> s_onOpen;
const WorldValue<RunningSequence> s_way;

// The tab bar refuses to change the page while anything lies above it.
Sequence Go(ShopSection section)
{
    NavigationManager& navigation = *NavigationManager::Instance();
    const auto isUncovered = [&] { return navigation.StackSize() == 1 && !navigation.IsRunningViewAction(); };
    co_await Until([&] { return !navigation.IsRunningViewAction(); });
    if (navigation.StackSize() > 1) navigation.PopToViewController(*navigation.GetRootViewController());
    co_await Until(isUncovered);
    ShopDoor::OnOpen()(section);
    // Checks the views again, since one may open while the pages are still scrolling or disabled.
    co_await Until([&] {
        const MenuScroller& pages = *MenuScroller::Instance();
        return isUncovered() && pages.IsInteractionEnabled() && !pages.IsScolling();
    });
    TabBar::Instance()->ChangeTabScrolling(ShopPage, true);
}

} // namespace

Event<ShopSection>& ShopDoor::OnOpen() { return *s_onOpen; }

ShopSection ShopDoor::SectionOf(int32_t currency)
{
    // All currencies but coins lead to the gems, never to the cards.
    const bool isCoins = currency == static_cast<int32_t>(CommerceCurrencyTypes::Coin);
    return isCoins ? ShopSection::Coins : ShopSection::Gems;
}

void ShopDoor::Open(ShopSection section)
{
    // Only the latest call may go on to raise the event and change the tab.
    s_way->Stop(); // a second tap
    *s_way = NavigationManager::Instance()->StartSequence(Go(section));
}
