#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"
#include "services/tournaments/TournamentReward.h"

#include <string>
#include <string_view>

class Sprite;
class TextMesh;
namespace OstrelConnector {
struct CommerceProduct;
}

// Shows one item of a bundle: an amount of coins or gems, a card, or hours of unlimited energy.
class BundleInventoryCell : public Component {
public:
    // `multiplier`: how many times the bundle contains the product. `currencySprite`: the icon beside the amount; empty
    // if there is none.
    void SetUpCell(RewardType type, const OstrelConnector::CommerceProduct& product, int multiplier,
                   std::string_view spriteName, float scale, std::string_view currencySprite);
    const std::string& GetProductName() const { return m_productName; }
    Sprite& GetImage() const { return *m_image; }
    SceneObject* GetCard() const { return m_cardObject.Get(); } // null unless the item is a card

private:
    void ShowCard(const OstrelConnector::CommerceProduct& product);
    void ShowImage(std::string_view spriteName, float scale);
    void ShowTitleWithoutIcon(std::string_view title);
    void SetUpRemoveAds(const OstrelConnector::CommerceProduct& product);

    Ref<Sprite> m_image;
    Ref<TextMesh> m_amount; // or the title; another component of its object shrinks long titles to fit two lines
    Ref<Sprite> m_currencyIcon;
    Ref<SceneObject> m_boosterTemplate;
    Ref<SceneObject> m_adsFree; // shown if the product also removes ads; may be missing, with its text
    Ref<TextMesh> m_adsFreeText;
    float m_scaleCard = 0.8f;
    Vector3 m_cardPosition{0, -20, -1};
    Vector3 m_unlimitedEnergyPos{0, -20, -1};

    std::string m_productName;
    Ref<SceneObject> m_cardObject;
    PUBLISH(BundleInventoryCell, Component, m_image, m_amount, m_currencyIcon, m_boosterTemplate, m_adsFree,
            m_adsFreeText, m_scaleCard, m_cardPosition, m_unlimitedEnergyPos)
};
