/*
 * Keeps a row of slots cloned from a template and works out their common spacing and scale from a
 * tile count. Adding or removing a slot moves nothing by itself: the row closes up or makes room
 * only when `RefreshGridAlignment` runs.
 */
#include "match/tiles/PlayerHandGrid.h"

#include "match/tiles/HandSlot.h"
#include "match/tiles/PlayerHand.h"
#include "platform/objects/SceneObject.h"

#include <algorithm>

REGISTER_COMPONENT(PlayerHandGrid)

void PlayerHandGrid::AddSlot()
{
    m_createdSlotObjects.emplace_back(SceneObject::Instantiate(*m_slotTemplate, &GetObject()));
}

void PlayerHandGrid::RemoveSlotAtIndex(int index)
{
    if (index < 0 || index >= static_cast<int>(m_createdSlotObjects.size())) return;
    m_createdSlotObjects[index]->GetObject().Destroy();
    m_createdSlotObjects.erase(m_createdSlotObjects.begin() + index);
}

void PlayerHandGrid::RefreshGridAlignment(int count, PlayerHand& hand)
{
    const auto n = static_cast<float>(count);
    // With the default fields, 5 tiles get the spacing min(102, 140) = 102 and the scale min(1.4,
    // 1.2) = 1.2, while 10 tiles get 70 and 0.7.
    const float spacing = std::min(m_maxSpacing, m_maxWidth / n);
    const float scale = std::min(m_maxWidth / m_tileWidthAtScale / n, m_maxTileScale);
    const float firstX = spacing * (n - 1) * m_alignment;
    const float y = (scale * m_tileWidthAtScale - m_tileWidthAtScale) / 2; // the lower edge doesn't depend on the scale
    for (int i = 0; i < static_cast<int>(m_createdSlotObjects.size()); ++i)
        m_createdSlotObjects[i]->SetUp(hand, i, {firstX + spacing * static_cast<float>(i), y, 0}, scale);
}

Transform& PlayerHandGrid::GetSlotTransform(int index) const { return m_createdSlotObjects[index]->GetLocationNode(); }
