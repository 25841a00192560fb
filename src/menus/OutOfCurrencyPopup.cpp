/*
 * Fills the popup that names the currency the player lacks, and handles its button. A setup call
 * writes the texts and stores the currency, the mode and the callback in the singleton. The later
 * click reads those fields, so the latest setup decides what the button does. `Explain` turns the
 * answer to a purchase into this popup, an alert or nothing.
 */
#include "menus/OutOfCurrencyPopup.h"

#include "menus/ShopNavigation.h"
#include "platform/drawing/TextMesh.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/player/CommonHelper.h"
#include "ui/alerts/Alert.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(OutOfCurrencyPopup)

void OutOfCurrencyPopup::OnStart()
{
    Singleton::OnStart();
    // The button leads to the shop, or only closes the popup: see `OnClick`.
    m_closeButton->OnClick.Add(this, &OutOfCurrencyPopup::OnClick);
}

// `currency` is the number of a `CommerceCurrencyTypes`.
void OutOfCurrencyPopup::SetupView(int currency, bool navigateManually, OutOfCoinsCallback callback)
{
    SetupTexts(currency, "ui.out_of", "ui.card_detail.shop.button");
    m_missingCurency = currency;
    m_navigateManually = navigateManually;
    m_callback = std::move(callback);
}

// "Blue gems" are dust, which no shop sells.
void OutOfCurrencyPopup::SetupViewBlueGems(int currency, bool navigateManually, OutOfCoinsCallback callback)
{
    SetupView(currency, navigateManually, std::move(callback));
    SetupTexts(currency, "ui.out_of_blue_gems", "alert.ok"); // replaces the texts of `SetupView`
}

void OutOfCurrencyPopup::SetupTexts(int currency, std::string_view descriptionKey, std::string_view buttonKey)
{
    // The name is looked up by the number as text, so 10 is passed as "10". It fills the
    // placeholder of both the title and the description.
    const std::string name = CommonHelper::GetCurrencyString(std::to_string(currency));
    m_title->SetText(ToUpperCase(Text("ui.out_of_currency", name)));
    m_description->SetText(Text(descriptionKey, name));
    m_buttonText->SetText(ToUpperCase(Text(buttonKey)));
}

void OutOfCurrencyPopup::Explain(Purchases::Answer answer, int currency)
{
    if (answer == Purchases::Answer::TooLittleMoney) {
        // The default arguments also clear a manual mode and callback left by an earlier setup, so
        // here the button leads to the shop.
        SetupView(currency);
        NavigationManager::Instance()->Push(*m_viewController);
    } else if (answer != Purchases::Answer::Bought) {
        Alert::Instance()->ShowSimpleError(Text("alert.purchase_failed.title"), Text("alert.shop_failed.description"));
    }
}

void OutOfCurrencyPopup::OnClick()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    // A click during a view action is dropped, not queued.
    if (navigation.IsRunningViewAction()) return;
    if (!m_navigateManually) return GoToStore();
    // Whoever set `m_navigateManually` decides in `m_callback` what comes next.
    navigation.Pop(*m_viewController);
    // The lambda holds its own copy, so a new setup before the navigation is idle doesn't change
    // which callback runs. Calling an empty `std::function` would throw, hence the check.
    navigation.WhenIdle([callback = m_callback] {
        if (callback) callback();
    });
}

void OutOfCurrencyPopup::GoToStore() { ShopNavigation::Open(ShopNavigation::SectionFor(m_missingCurency)); }
