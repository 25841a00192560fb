/*
 * Offers the player a one-time gift in a popup and grants it through the ordinary purchase path.
 * `IsGiftAvailable` has to come before `ShowGift`, because it picks the gift that the popup, the
 * purchase and the claim mark all read from `m_oneTimeGift`. The texts and pictures are filled in
 * each time the view is about to show. A claim buys the gift's product, records the gift as
 * claimed if the answer allows it, and closes the popup whatever the answer was.
 */
#include "home/popups/GiftPopup.h"

#include "menus/TopBar.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/files/Preferences.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "profile/TilebackLoader.h"
#include "services/commerce/Purchases.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/LanguageSelection.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(GiftPopup)

// Also chooses the gift that `ShowGift` will offer.
bool GiftPopup::IsGiftAvailable()
{
    const auto gifts = OneTileGiftConfigMethods::GetAllValidGiftsForPlayer();
    if (gifts.empty()) return false;
    // Only the first valid gift is taken, and it stays selected until a later call finds another
    // one. If there is none, the previous choice is left as it was.
    m_oneTimeGift = gifts.front();
    return true;
}

void GiftPopup::ShowGift() { NavigationManager::Instance()->Push(*m_viewController); }

void GiftPopup::OnStart()
{
    m_viewController->OnWillShow.Add(this, &GiftPopup::OnWillShow);
    m_claimButton->OnClick.Add(this, &GiftPopup::Claim);
}

void GiftPopup::OnWillShow()
{
    // The popup is reused, and `Claim` leaves this set, so without the reset the button would
    // ignore clicks the next time.
    m_isClaiming = false;
    SetupLocalizedMessage();
    const bool isTileBack = m_oneTimeGift.giftType == OneTimeGiftType::Tileback;
    m_tilebackNode->SetActive(isTileBack);
    m_currency->GetObject().SetActive(!isTileBack);
    if (isTileBack) {
        const auto tileBack = m_tileback->LoadTileBack(m_oneTimeGift.giftProductKey.value_or(""));
        // `GetTileBackNameKey` returns the name itself.
        return m_tilebackTitle->SetText(tileBack ? ToUpperCase(tileBack->GetTileBackNameKey()) : "");
    }
    const bool isGems = m_oneTimeGift.giftType == OneTimeGiftType::Gems;
    m_currency->SetSprite(isGems ? "gem_icon_topbar" : "coin_icon_topbar");
    // Without a tile back, its title says how many gems or coins there are.
    m_tilebackTitle->SetText(ToUpperCase(
        Text(isGems ? "ui.store.gem.format" : "ui.store.coin.format", std::to_string(m_oneTimeGift.giftAmount))));
}

// Shows the message in the player's language, or else in English.
void GiftPopup::SetupLocalizedMessage()
{
    const auto& translations = m_oneTimeGift.translations;
    const auto find = [&](std::string_view language) {
        return std::ranges::find_if(translations,
                                    [&](const LocalizedMessage& text) { return text.language == language; });
    };
    // For example, a French player gets the "fr" text if the gift has one, otherwise the "en"
    // text. With neither, both labels are emptied, so no text of an earlier gift remains.
    auto message = find(NameOf(LanguageSelection::GetAppLanguage()));
    if (message == translations.end()) message = find("en");
    const bool hasMessage = message != translations.end();
    m_title->SetText(hasMessage ? ToUpperCase(message->title.value_or("")) : "");
    m_text->SetText(hasMessage ? message->message.value_or("") : "");
}

void GiftPopup::Claim()
{
    // Further clicks are ignored while the purchase is running.
    if (std::exchange(m_isClaiming, true)) return;
    const auto product = CommerceMethods::GetProductWithName(m_oneTimeGift.giftProductKey.value_or(""));
    // Without a product or a price there is nothing to buy: the popup closes and the gift isn't
    // marked as claimed.
    if (!product || product->prices.empty()) return NavigationManager::Instance()->PopWhenIdle(*m_viewController);
    Purchases::Buy(*product, product->prices.front(), /*count=*/1, WhileAlive(this, [this](Purchases::Answer answer) {
        // The player may have claimed the gift on another device, for example.
        const bool wasClaimedBefore = answer == Purchases::Answer::NotDue || answer == Purchases::Answer::AlreadyOwned;
        // After any other answer the gift stays unmarked. One that was claimed before is marked
        // too, but no icons fly for it, as nothing was granted now.
        if (wasClaimedBefore || answer == Purchases::Answer::Bought) MarkGiftAsClaimed();
        FinishClaim(answer == Purchases::Answer::Bought);
    }));
}

void GiftPopup::MarkGiftAsClaimed() const
{
    const std::string key = m_oneTimeGift.uniqueGiftKey.value_or("");
    if (key.empty()) return;
    Preferences::Current().Set(key, 1);
    Preferences::Current().Save();
}

// Closes the popup. Gems or coins that were granted fly to the top bar.
void GiftPopup::FinishClaim(bool isGranted)
{
    constexpr int MostIcons = 15; // that fly to the top bar

    // The answer can arrive when the popup is no longer on screen, and then there is no visible
    // icon to start from. 500 gems send 15 icons, 8 gems send 8.
    if (isGranted && m_oneTimeGift.giftType != OneTimeGiftType::Tileback && GetObject().IsActive())
        TopBar::Instance()->AnimateCurrencyToTopBar(
            m_currency->GetTransform().GetPosition(),
            m_oneTimeGift.giftType == OneTimeGiftType::Gems ? CommerceCurrencyTypes::Gem : CommerceCurrencyTypes::Coin,
            std::min(m_oneTimeGift.giftAmount, MostIcons));
    NavigationManager::Instance()->PopWhenIdle(*m_viewController);
}
