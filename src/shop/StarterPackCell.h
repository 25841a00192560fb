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

// An offer for a short time: several things for one price. Once it is bought, they are handed over one by one, and the
// offer goes.
class StarterPackCell : public Component {
public:
    using Product = CommerceMethods::Product;

    // The player owns these things already; the handlers only show them.
    Event<const CommerceProduct&> OnGotUnlimitedEnergy;
    Event<BoosterMenuCard&> OnGotCardPack;
    // The offer is gone: handed over, or its time is up.
    Event<> OnClaimCompleted;

    void SetUpStarterPack(Product starterPackProduct);
    float GetHeight() const { return m_height; }
    // It stays while it is being paid or handed over, even if it couldn't be bought any more.
    bool IsBusy() const { return Purchases::IsPending(m_product->name) || m_claim.IsRunning(); }

    // Things that last come first, then money; what can't be shown is left out.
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
    void Leave();

    Ref<SceneObject> m_inventoryTemplate;
    Ref<FixedLayout> m_fixedLayout;
    std::string m_gemsSprite = "gem_icon_topbar";
    std::string m_coinsSprite = "coin_icon_topbar";
    std::string m_premiumPackSprite = "pack";
    std::string m_commonSpritePack = "pack";
    std::vector<ScaleHelper> m_scales;
    Ref<TextMesh> m_countdownText;
    float m_height = 254;
    Ref<TextMesh> m_percentOffText;
    Ref<ClickableItem> m_uiItem;
    Ref<ButtonStateDisplay> m_buyButton;
    Ref<TextMesh> m_price;
    Ref<Sprite> m_currencyIcon;

    Product m_product;
    std::vector<Ref<BundleInventoryCell>> m_cells;
    float m_updateTimer = 0;
    RunningSequence m_timeout, m_claim;
    PUBLISH(StarterPackCell, Component, m_inventoryTemplate, m_fixedLayout, m_gemsSprite, m_coinsSprite,
            m_premiumPackSprite, m_commonSpritePack, m_scales, m_countdownText, m_height, m_percentOffText, m_uiItem,
            m_buyButton, m_price, m_currencyIcon)
};
