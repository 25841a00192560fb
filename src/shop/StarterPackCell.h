#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "services/commerce/Purchases.h"
#include "services/tournaments/TournamentReward.h"

#include <string>
#include <string_view>
#include <vector>

class BoosterMenuCard;
class BundleInventoryCell;
class ButtonStateDisplay;
class ClickableItem;
class FixedLayout;
class Sprite;
class TextMesh;

// The starter pack in the shop: several items for one price, on sale for a short time. After the purchase the items are
// shown one by one, and the cell disappears.
class StarterPackCell : public Component {
public:
    using Product = CommerceMethods::Product;

    // The player owns these items already; the handlers only show them.
    Event<const CommerceProduct&> OnGotUnlimitedEnergy;
    Event<BoosterMenuCard&> OnGotCardPack;
    // The cell has disappeared, because all items have been shown or the offer has ended.
    Event<> OnClaimCompleted;

    void SetUpStarterPack(Product starterPackProduct);
    float GetHeight() const { return m_height; }
    // Whether a purchase is pending, or its items are being shown. The cell has to stay visible for that, even if the
    // offer has ended.
    bool IsBusy() const { return Purchases::IsPending(m_product->name) || m_claim.IsRunning(); }

    // Moves unlimited energy to the front, and coins and gems to the second position. Leaves out what can't be shown.
    static std::vector<OstrelConnector::CommerceBundleConfigEntry>
    SortBundleEntries(const std::vector<OstrelConnector::CommerceBundleConfigEntry>& entries);

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void ShowItems();
    BundleInventoryCell& GetCell(size_t index);
    std::string_view GetSpriteName(RewardType type) const;
    static std::string_view GetCurrencySprite(RewardType type);
    float GetSpriteScale(RewardType type) const;
    void SetupPriceTag();

    void OnBuyClicked();
    void OnAnswer(Purchases::Answer answer, const std::vector<ItemWithProduct>& awarded);
    Sequence AnimateProductClaim(std::vector<ItemWithProduct> awarded);
    void EndOffer();

    Ref<SceneObject> m_inventoryTemplate;
    Ref<FixedLayout> m_fixedLayout;
    std::string m_gemsSprite = "gem_icon_topbar";
    std::string m_coinsSprite = "coin_icon_topbar";
    std::string m_premiumPackSprite = "pack";
    std::string m_commonSpritePack = "pack";
    std::vector<ScaleHelper> m_scales; // of the sprites, by kind of item; 1 for any other kind
    Ref<TextMesh> m_countdownText;
    float m_height = 254;
    Ref<TextMesh> m_percentOffText;
    Ref<ClickableItem> m_uiItem; // of the buy button
    Ref<ButtonStateDisplay> m_buyButton;
    Ref<TextMesh> m_price;
    Ref<Sprite> m_currencyIcon;

    Product m_product;
    std::vector<Ref<BundleInventoryCell>> m_cells;
    float m_updateTimer = 0;   // seconds until the countdown changes
    RunningSequence m_timeout; // ends the wait for an answer
    RunningSequence m_claim;   // shows the bought items
    PUBLISH(StarterPackCell, Component, m_inventoryTemplate, m_fixedLayout, m_gemsSprite, m_coinsSprite,
            m_premiumPackSprite, m_commonSpritePack, m_scales, m_countdownText, m_height, m_percentOffText, m_uiItem,
            m_buyButton, m_price, m_currencyIcon)
};
