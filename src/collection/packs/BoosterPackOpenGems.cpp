#include "collection/packs/BoosterPackOpen.h"
#include "menus/TopBar.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/player/CommonHelper.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/ViewController.h"
#include "ui/texts/Text.h"

#include <algorithm>
#include <utility>

using SceneObjectExtensions::CustomActivate;

namespace {

constexpr float RefillScaleTime = 0.3f;

} // namespace

// If the player has too few gems for another pick, gems are offered above the bar with the buttons.

void BoosterPackOpen::SetupGemRefill()
{
    for (const Ref<StoreCell>& cell : m_buyGemsStoreCells)
        cell->OnClick.Add(this, &BoosterPackOpen::BuyGems);
    m_buyGemsBackgroundUIItem->OnClick.Add(this, &BoosterPackOpen::GemsClosed);
}

void BoosterPackOpen::OpenGemRefill()
{
    const CommerceMethods::Products products = CommerceMethods::GetGemRefillProducts();
    m_activeGemCells = std::min(products.size(), m_buyGemsStoreCells.size());
    for (size_t i = 0; i < m_buyGemsStoreCells.size(); ++i) {
        m_buyGemsStoreCells[i]->GetObject().SetActive(i < m_activeGemCells);
        if (i < m_activeGemCells) m_buyGemsStoreCells[i]->SetupCell(products[i], StoreCellType::GemRefill);
    }
    const std::string gems = CommonHelper::GetCurrencyString(CommerceMethods::GemsCurrencyID);
    m_buyGemsTitle->SetText(ToUpperCase(Text("ui.out_of_currency", gems)));
    // If there are fewer products than cells, the title takes the place of the first hidden cell.
    const bool isFull = m_activeGemCells == m_buyGemsStoreCells.size();
    m_buyGemsTitle->GetTransform().SetPosition(
        isFull ? m_buyGemsTitleDefaultPosition->GetPosition()
               : m_buyGemsStoreCells[m_activeGemCells]->GetTransform().GetPosition());
    CustomActivate(*m_buyGems, true);
    m_viewController->m_showTopBar = true; // lifts the top bar again after another popup has closed
    TopBar::Instance()->ChangeObjectsToPopupLayer();
    StartSequence(ShowGemRefillAnimation());
}

// Closes the offer of gems.
void BoosterPackOpen::GemsClosed()
{
    if (!std::exchange(m_refillGemsVisible, false)) return;
    StartSequence(HideGemRefillAnimation());
}

Sequence BoosterPackOpen::ShowGemRefillAnimation()
{
    for (size_t i = 0; i < m_activeGemCells; ++i)
        m_buyGemsStoreCells[i]->GetTransform().SetLocalScale(0);
    m_buyGemsTitle->GetTransform().SetLocalScale(0);
    co_await ScaleGemRefill(1, Ease::OutCubic);
    m_refillGemsVisible = true; // from now on, taps buy gems or close the offer
}

Sequence BoosterPackOpen::HideGemRefillAnimation()
{
    co_await ScaleGemRefill(0, Ease::InCubic);
    co_await Seconds(RefillScaleTime); // until the last cell has shrunk, too
    EndGemRefill();
}

void BoosterPackOpen::EndGemRefill()
{
    m_viewController->m_showTopBar = false;
    TopBar::Instance()->ChangeObjectsToDefaultLayer();
    CustomActivate(*m_buyGems, false);
}

// Scales the title first, then the cells from the last to the first.
Sequence BoosterPackOpen::ScaleGemRefill(float scale, Ease ease)
{
    ScaleTo(m_buyGemsTitle->GetTransform(), scale, RefillScaleTime, ease);
    for (size_t left = m_activeGemCells; left > 0; --left) {
        co_await Seconds(0.1);
        ScaleTo(m_buyGemsStoreCells[left - 1]->GetTransform(), scale, RefillScaleTime, ease);
    }
}

void BoosterPackOpen::BuyGems(StoreCell& cell)
{
    if (!m_refillGemsVisible || m_viewController->IsDoubleClickPending()) return;
    const Product product = cell.GetProduct();
    if (!product || Purchases::IsPending(product->name)) return;
    if (!Purchases::CanAfford(PriceOf(*product), /*count=*/1))
        return Explain(Purchases::Answer::TooLittleMoney, *product);
    Purchases::Buy(*product, PriceOf(*product), /*count=*/1,
                   WhileAlive(this, [this, product](Purchases::Answer answer) {
                       if (answer == Purchases::Answer::Bought)
                           GemsClosed();
                       else
                           Explain(answer, *product);
                   }));
}
