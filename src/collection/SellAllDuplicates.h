#pragma once

#include "connector/CommerceRequests.h"
#include "platform/objects/Component.h"

#include <cstdint>
#include <vector>

class ButtonStateDisplay;
class ClickableItem;
class SceneObject;
class TextMesh;

// Sells every copy of a card beyond the first at once, for dust.
class SellAllDuplicates : public Component {
public:
    // Whether there is anything to sell; it shows only then.
    bool UpdateAllDuplicates();

protected:
    void OnStart() override;

private:
    void CountDuplicates();
    void AddDuplicatesOf(const OstrelConnector::Item& item);
    void SellDuplicates();
    void IndividualBoosterSold();
    void ShowRest();
    void ShowAllSold(bool allSold);

    Ref<SceneObject> m_content;
    Ref<ClickableItem> m_buttonUiItem;
    Ref<ButtonStateDisplay> m_buttonState;
    Ref<TextMesh> m_amount;
    Ref<TextMesh> m_sellBoostersText;
    Ref<SceneObject> m_allSold;
    Ref<SceneObject> m_contentToSell;

    std::vector<OstrelConnector::RequestConsumeProduct> m_duplicatedProducts; // the sale
    int m_cards = 0;
    int64_t m_dust = 0;
    PUBLISH(SellAllDuplicates, Component, m_content, m_buttonUiItem, m_buttonState, m_amount, m_sellBoostersText,
            m_allSold, m_contentToSell)
};
