#pragma once

#include "connector/CommerceRequests.h"
#include "platform/objects/Component.h"

#include <cstdint>
#include <vector>

class ButtonStateDisplay;
class ClickableItem;
class SceneObject;
class TextMesh;

// The panel that sells all duplicates at once for dust: every copy of a card beyond the first.
class SellAllDuplicates : public Component {
public:
    // Counts the duplicates, and shows the panel if there are any. Returns whether there are.
    bool UpdateAllDuplicates();

protected:
    void OnStart() override;

private:
    void CountDuplicates();
    void AddDuplicatesOf(const OstrelConnector::Item& item);
    void SellDuplicates();
    void IndividualBoosterSold();
    void ShowRemaining();
    void ShowAllSold(bool allSold);

    Ref<SceneObject> m_content; // all that the panel shows
    Ref<ClickableItem> m_buttonUiItem;
    Ref<ButtonStateDisplay> m_buttonState;
    Ref<TextMesh> m_amount;
    Ref<TextMesh> m_sellBoostersText;
    Ref<SceneObject> m_allSold; // shown instead of `m_contentToSell` once nothing is left to sell
    Ref<SceneObject> m_contentToSell;

    std::vector<OstrelConnector::RequestConsumeProduct> m_duplicatedProducts; // one sale for each card with duplicates
    int m_duplicateCount = 0;                                                 // copies beyond the first, of all cards
    int64_t m_dust = 0;                                                       // what the player gets for them
    PUBLISH(SellAllDuplicates, Component, m_content, m_buttonUiItem, m_buttonState, m_amount, m_sellBoostersText,
            m_allSold, m_contentToSell)
};
