/*
 * Fills one cell with a card, an unlimited energy item or a counted amount. SetUpCell picks the
 * form from the product and the reward type; the card and energy forms can both put a title where
 * the amount would stand. The note about ads is set afterwards in every case, as it depends on the
 * product alone.
 */
#include "shop/BundleInventoryCell.h"

#include "menus/BoosterMenuCard.h"
#include "menus/ProductLook.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "services/boosters/Booster.h"
#include "services/commerce/CommerceHelper.h"
#include "services/tournaments/TournamentHelper.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(BundleInventoryCell)

using OstrelConnector::CommerceProduct;

void BundleInventoryCell::SetUpCell(RewardType type, const CommerceProduct& product, int multiplier,
                                    std::string_view spriteName, float scale, std::string_view currencySprite)
{
    m_productName = product.name;
    // The product is tested before the type, so a card is shown as one whatever `type` says.
    // ShowCard relies on this test, because it uses the booster without a null check.
    if (ProductLook::CardOf(product)) {
        ShowCard(product);
    } else if (type == RewardType::UnlimitedEnergyBig || type == RewardType::UnlimitedEnergySmall) {
        ShowImage(spriteName, scale);
        m_image->GetTransform().SetLocalPosition(m_unlimitedEnergyPos);
        if (const auto title = ProductLook::UnlimitedEnergyTitle(product)) ShowTitleWithoutIcon(*title);
    } else {
        ShowImage(spriteName, scale);
        m_amount->SetText(std::to_string(TournamentHelper::GetAmountFromProduct(product, multiplier)));
        m_currencyIcon->GetObject().SetActive(!currencySprite.empty());
        if (!currencySprite.empty()) m_currencyIcon->SetSprite(currencySprite);
    }
    SetUpRemoveAds(product);
}

void BundleInventoryCell::ShowCard(const CommerceProduct& product)
{
    const auto booster = ProductLook::CardOf(product);
    m_image->GetObject().SetActive(false);
    // The card is created once as a child of this cell and kept, so a later call only changes its
    // look.
    if (!m_cardObject) {
        m_cardObject = SceneObject::Instantiate(*m_boosterTemplate, &GetObject());
        m_cardObject->GetTransform().SetLocalPosition(m_cardPosition);
        m_cardObject->GetTransform().SetLocalScale({m_scaleCard, m_scaleCard, 1});
    }
    ProductLook::ShowCard(*m_cardObject->GetComponent<BoosterMenuCard>(), booster);
    ShowTitleWithoutIcon(ToUpperCase(Text(booster->NameLocalisationKey())));
}

void BundleInventoryCell::ShowImage(std::string_view spriteName, float scale)
{
    m_image->GetObject().SetActive(true);
    // An empty name keeps the sprite that the image already has, but the scale still applies.
    if (!spriteName.empty()) m_image->SetSprite(spriteName);
    m_image->GetTransform().SetLocalScale({scale, scale, 1});
}

// Shows the title in the middle, in place of an amount and its icon.
void BundleInventoryCell::ShowTitleWithoutIcon(std::string_view title)
{
    Transform& text = m_amount->GetTransform();
    m_currencyIcon->GetObject().SetActive(false);
    // Only x changes; y and z keep the text's height and depth in the layout.
    text.SetLocalPosition({0, text.GetLocalPosition().y, text.GetLocalPosition().z});
    m_amount->SetText(title);
}

// If the product also removes ads, says for how long.
void BundleInventoryCell::SetUpRemoveAds(const CommerceProduct& product)
{
    // Leaving here also keeps `m_adsFreeText` from being used in cells without the note.
    if (!m_adsFree) return;
    const bool isShown = CommerceHelper::IsProductGivingAdsFree(product);
    m_adsFree->SetActive(isShown);
    if (isShown) m_adsFreeText->SetText(ProductLook::TimeWithoutAds(product));
}
