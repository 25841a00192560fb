#pragma once

#include "platform/objects/Singleton.h"
#include "services/commerce/Purchases.h"

#include <cstdint>
#include <functional>
#include <string_view>

class ClickableItem;
class TextMesh;
class ViewController;

// Says what the player has too little of, and leads to the shop. Set it up, then push the view
// `ViewNames::OutOfCurrencyPopup`.
class OutOfCurrencyPopup : public Singleton<OutOfCurrencyPopup> {
public:
    using OutOfCoinsCallback = std::function<void()>;

    // `currency`: 1 coins, 10 gems, 11 dust. `navigateManually`: instead of opening the shop, the button
    // only closes the popup, then `callback` is called.
    void SetupView(int currency, bool navigateManually = false, OutOfCoinsCallback callback = {});
    // Like `SetupView`, but with the texts for dust, here called "blue gems". No shop sells it, so the button says
    // "OK".
    void SetupViewBlueGems(int currency, bool navigateManually = false, OutOfCoinsCallback callback = {});
    void GoToStore(); // to the section that sells the missing currency

    // Tells the player why nothing was bought: opens this popup if they have too little money, otherwise an alert. Does
    // nothing if the purchase has succeeded.
    void Explain(Purchases::Answer answer, int currency);

protected:
    void OnStart() override;

private:
    void SetupTexts(int currency, std::string_view descriptionKey, std::string_view buttonKey);
    void OnClick();

    Ref<TextMesh> m_title;
    Ref<TextMesh> m_description;
    Ref<ClickableItem> m_closeButton; // leads to the shop, unless `m_navigateManually`
    Ref<TextMesh> m_buttonText;
    Ref<ViewController> m_viewController;
    int m_missingCurency = 0;
    bool m_navigateManually = false;
    OutOfCoinsCallback m_callback;
    PUBLISH(OutOfCurrencyPopup, Singleton<OutOfCurrencyPopup>, m_title, m_description, m_closeButton, m_buttonText,
            m_viewController)
};
