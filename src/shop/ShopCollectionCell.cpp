#include "shop/ShopCollectionCell.h"

#include "connector/Times.h"
#include "menus/Countdown.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "services/player/UserMethods.h"
#include "shop/DailyCards.h"
#include "ui/layout/FixedLayout.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(ShopCollectionCell)

void ShopCollectionCell::SetUpCell(const Products& products, const SceneObject& storeCell, std::string_view title,
                                   StoreCellType type)
{
    m_title->SetText(ToUpperCase(title));
    float height = 385; // of a row; the default for a section without products
    for (size_t i = 0; i < products.size(); ++i) {
        if (!products[i]) continue; // the catalogue lacks this product
        StoreCell& cell = GetCell(i, storeCell);
        cell.SetupCell(products[i], type);
        height = cell.GetHeight();
    }
    for (size_t i = 0; i < m_cells.size(); ++i)
        m_cells[i]->GetObject().SetActive(i < products.size()); // there may be fewer daily cards than yesterday
    m_fixedLayout->SetCellDimensions(m_fixedLayout->GetCellDimensions().x, height);
    m_fixedLayout->RepositionChildren();
    m_height = m_bottomPadding + m_header + height * static_cast<float>(m_fixedLayout->GetNumberOfRows());
    m_background->SetDimensions(
        {m_background->GetDimensions().x, std::max(0.0f, m_height - m_header + m_backgroundExtraPadding)});
}

// Returns the cell at the index. If there is none yet, adds a copy of `storeCell` at the end.
StoreCell& ShopCollectionCell::GetCell(size_t index, const SceneObject& storeCell)
{
    if (index < m_cells.size()) return *m_cells[index];
    SceneObject& object = SceneObject::Instantiate(storeCell, &m_fixedLayout->GetObject());
    m_cells.emplace_back(object.GetComponent<StoreCell>());
    m_cells.back()->OnClick.Add(this, &ShopCollectionCell::OnStoreCellClicked);
    return *m_cells.back();
}

void ShopCollectionCell::OnEnable()
{
    if (m_dailyCards) StartSequence(UpdateCountdown()); // no other section has a countdown
}

// Updates the countdown once a minute, and in the second in which it ends.
Sequence ShopCollectionCell::UpdateCountdown()
{
    using namespace Times;

    while (true) {
        const int64_t left = DailyCards::TimeLeft();
        m_dailyCardCountdown->SetText(
            Text("ui.shop.daily_cards.new_cards_in", HoursAndMinutes(left + MillisecondsPerMinute))); // rounded up
        const int64_t pause = std::clamp(left + 1, MillisecondsPerSecond, MillisecondsPerMinute);
        co_await Seconds(static_cast<double>(pause) / MillisecondsPerSecond);
        if (DailyCards::TimeLeft() <= 0) OnDailyCardsEnded();
    }
}
