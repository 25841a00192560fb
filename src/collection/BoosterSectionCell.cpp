/*
 * Builds one section of the card list from pooled objects and works out its height. SetUpCell
 * gives back the old cards and cells, adds a new pair for each booster, then places the grid and
 * sizes the background by its rows. Clicks on a card are passed on through OnClickCell.
 */
#include "collection/BoosterSectionCell.h"

#include "collection/BoosterListNode.h"
#include "menus/BoosterCooldown.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "services/boosters/BoosterHelper.h"
#include "ui/layout/FixedLayout.h"
#include "ui/pools/PoolManager.h"

#include <algorithm>

REGISTER_COMPONENT(BoosterSectionCell)

void BoosterSectionCell::SetUpCell(const Boosters& boosters, std::string_view headerTitle, bool duplicatesVisible)
{
    ReturnCards();
    m_headerTitle->SetText(ToUpperCase(headerTitle));
    for (const auto& booster : boosters)
        AddCard(booster);

    // Below the heading of the owned cards lies the panel that sells duplicates.
    const float duplicatesHeight = m_boostersUserOwnsSection && duplicatesVisible ? m_heightOfDuplicates : 0;
    m_fixedLayout->GetTransform().SetLocalPosition(m_boosterLayoutPosition - Vector3(0, duplicatesHeight, 0));
    m_fixedLayout->RepositionChildren();
    // `GetSize` is the distance from one cell to the next.
    m_height = m_bottomPadding + m_header +
               m_fixedLayout->GetSize().y * static_cast<float>(m_fixedLayout->GetNumberOfRows()) + duplicatesHeight;
    // With three rows 200 apart and the default sizes, the section is 10 + 90 + 600 = 700 high, or
    // 850 with duplicates. The background leaves out the heading: 700 - 90 + 10 = 620.
    m_background->SetDimensions(
        {m_background->GetDimensions().x, std::max(0.0f, m_height - m_header + m_backgroundExtraPadding)});
}

void BoosterSectionCell::ReturnCards()
{
    PoolManager& pools = *PoolManager::Instance();
    // Cards go back before the cells that are their parents. Both lists are then cleared, so that
    // the next call can't return the same objects twice.
    for (const Ref<BoosterMenuCard>& card : m_boosters)
        if (card) pools.ReturnToPool(card->GetObject());
    for (const Ref<BoosterListNode>& cell : m_cells)
        if (cell) pools.ReturnToPool(cell->GetObject());
    m_boosters.clear();
    m_cells.clear();
}

void BoosterSectionCell::AddCard(const std::shared_ptr<const Booster>& booster)
{
    PoolManager& pools = *PoolManager::Instance();
    auto& card = *pools.GetFromPool(*m_cardTemplate).GetComponent<BoosterMenuCard>();
    auto& cell = *pools.GetFromPool(*m_rowTemplate).GetComponent<BoosterListNode>();
    cell.GetObject().SetParent(&m_fixedLayout->GetObject(), KeptTransform::Local);
    cell.AttachCard(card);
    card.UpdateOriginalScale(m_cardScale);
    constexpr int NotInHand = -1;
    // Must come before the cell's Setup, which reads the id and rarity from the card's booster.
    card.SetUp(booster, BoosterHelper::IsUserOwningBooster(booster->boosterInternalName),
               BoosterMenuCard::DisplayMode::List, NotInHand, /*showPowerLevel=*/true, /*showNewBadge=*/true);
    // A card from the pool may still have the listeners of its last use.
    card.RemoveListeners();
    card.OnClickBooster.Add(this, &BoosterSectionCell::OnCellClicked);
    // `Classic` hides what a cell shows only in tournaments.
    cell.Setup(BoosterSelectType::Classic, card, m_boostersUserOwnsSection ? m_greenSpriteName : m_graySpriteName,
               /*hideInfoButton=*/true);
    cell.SetTitle(booster->NameLocalisationKey());
    if (!m_boostersUserOwnsSection) {
        cell.HideRecharge();
        // Expects a BoosterCooldown somewhere below the card, as the result isn't checked.
        card.GetComponentInChildren<BoosterCooldown>()->HideCooldown();
    }
    m_boosters.emplace_back(card);
    m_cells.emplace_back(cell);
}
