#include "menus/ShopDoor.h"

#include "menus/TabBar.h"
#include "platform/objects/WorldValue.h"
#include "services/commerce/CommerceCurrencyTypes.h"

namespace {

constexpr int ShopPage = 0;
const WorldValue<Event<ShopSection>> s_onOpen;

} // namespace

Event<ShopSection>& ShopDoor::OnOpen() { return *s_onOpen; }

ShopSection ShopDoor::SectionOf(int32_t currency)
{
    const bool isCoins = currency == static_cast<int32_t>(CommerceCurrencyTypes::Coin);
    return isCoins ? ShopSection::Coins : ShopSection::Gems;
}

void ShopDoor::Open(ShopSection section)
{
    OnOpen()(section);
    if (TabBar* tabs = TabBar::Instance()) tabs->ChangeTabScrolling(ShopPage, true);
}
