#include "menus/OutOfCurrencyPopup.h"

#include "menus/ShopDoor.h"
#include "platform/drawing/TextMesh.h"
#include "platform/touch/ClickableItem.h"
#include "ui/navigation/ViewController.h"

REGISTER_COMPONENT(OutOfCurrencyPopup)

void OutOfCurrencyPopup::SetupView(int currency, bool navigateManually, OutOfCoinsCallback callback)
{
    m_missingCurency = currency;
    m_navigateManually = navigateManually;
    m_callback = std::move(callback);
}

void OutOfCurrencyPopup::SetupViewBlueGems(int currency, bool navigateManually, OutOfCoinsCallback callback)
{
    SetupView(currency, navigateManually, std::move(callback));
}

void OutOfCurrencyPopup::GoToStore() { ShopDoor::Open(m_missingCurency == 1 ? ShopSection::Coins : ShopSection::Gems); }
