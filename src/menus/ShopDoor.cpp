#include "menus/ShopDoor.h"

#include "menus/TabBar.h"
#include "platform/objects/WorldValue.h"

namespace {

constexpr int ShopPage = 0;
const WorldValue<Event<ShopSection>> s_onOpen;

} // namespace

Event<ShopSection>& ShopDoor::OnOpen() { return *s_onOpen; }

void ShopDoor::Open(ShopSection section)
{
    OnOpen()(section);
    if (TabBar* tabs = TabBar::Instance()) tabs->ChangeTabScrolling(ShopPage, true);
}
