#include "collection/SellAllDuplicates.h"

#include "collection/DustPrice.h"
#include "menus/MenuScroller.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/UserMethods.h"
#include "ui/alerts/Alert.h"
#include "ui/navigation/ViewController.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <algorithm>
#include <utility>

REGISTER_COMPONENT(SellAllDuplicates)

void SellAllDuplicates::OnStart()
{
    m_buttonUiItem->OnClick.Add(this, &SellAllDuplicates::SellDuplicates);
    CommerceMethods::OnRequestConsumeProduct().Add(this, &SellAllDuplicates::IndividualBoosterSold);
}

bool SellAllDuplicates::UpdateAllDuplicates()
{
    CountDuplicates();
    const char* key = m_duplicateCount == 1 ? "ui.sell_all_duplicates_title_singular" : "ui.sell_all_duplicates_title";
    m_sellBoostersText->SetText(Text(key, std::to_string(m_duplicateCount)));
    m_amount->SetText(std::to_string(m_dust));
    const bool canSell = m_dust > 0;
    if (canSell) {
        m_buttonState->SetInteractable(true);
        ShowAllSold(false);
    }
    m_content->SetActive(canSell);
    return canSell;
}

void SellAllDuplicates::CountDuplicates()
{
    m_duplicatedProducts.clear();
    m_duplicateCount = 0;
    m_dust = 0;
    const auto player = UserMethods::Player();
    if (!player || !player->inventory) return;
    for (const OstrelConnector::Item& item : *player->inventory)
        if (item.count > 1 && item.name.starts_with(CommerceMethods::CommerceConfig().BoosterPrefix))
            AddDuplicatesOf(item);
}

void SellAllDuplicates::AddDuplicatesOf(const OstrelConnector::Item& item)
{
    const auto product = CommerceMethods::GetBoosterProduct(item.name);
    if (!product) return;
    const CommercePrice* price = DustPriceOf(*product);
    if (!price) return;
    OstrelConnector::RequestConsumeProduct sale;
    sale.productName = product->name;
    sale.numberOfProducts = static_cast<int32_t>(item.count) - 1;
    sale.currency = price->currency;
    m_duplicateCount += sale.numberOfProducts;
    m_dust += price->amount * sale.numberOfProducts;
    m_duplicatedProducts.push_back(std::move(sale));
}

void SellAllDuplicates::SellDuplicates()
{
    // While the pages scroll, the button may move under a finger that was meant for something else.
    if (!m_buttonState->IsInteractable() || MenuScroller::Instance()->IsScolling()) return;
    if (GetComponentInParent<ViewController>()->IsDoubleClickPending()) return;
    m_buttonState->SetInteractable(false);
    CountDuplicates(); // some may have been sold since the panel showed their number
    if (m_duplicatedProducts.empty()) return ShowAllSold(true);
    CommerceMethods::ConsumeProductBatch(
        std::exchange(m_duplicatedProducts, {}), [panel = Ref(this)](const auto& reply, const auto&) {
            const bool allSold = reply && reply->unsuccessfulCommerceRequests.empty();
            if (!allSold)
                Alert::Instance()->ShowSimpleError(Text("alert.duplicates.error_title"),
                                                   Text("alert.duplicates.error_description"), /*shadeDismissal=*/true);
            if (panel) panel->ShowRemaining();
        });
    Audio::Post("CURRENCY_GEM_INCREASE"); // the balance rises before the backend answers
}

// Called when a single card is sold, such as in its popup: at once, and again after the backend's answer.
void SellAllDuplicates::IndividualBoosterSold()
{
    if (m_content->IsActiveSelf()) ShowRemaining();
}

// Keeps the panel visible even if nothing is left to sell: until the list of cards is filled again, it leaves room for
// the panel.
void SellAllDuplicates::ShowRemaining()
{
    if (UpdateAllDuplicates()) return;
    ShowAllSold(true);
    m_content->SetActive(true);
}

void SellAllDuplicates::ShowAllSold(bool allSold)
{
    m_allSold->SetActive(allSold);
    m_contentToSell->SetActive(!allSold);
}
