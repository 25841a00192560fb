#include "menus/BoosterMenuCard.h"

#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "services/boosters/Booster.h"

REGISTER_COMPONENT(BoosterMenuCard)

void BoosterMenuCard::OnStart()
{
    m_uiItem->OnClick.Add(this, [this] { OnClickBooster(*this); });
}

void BoosterMenuCard::SetUp(std::shared_ptr<const Booster> booster, bool isOwningBooster, DisplayMode displayMode,
                            int indexInHand, bool showPowerLevel, bool showNewBadge)
{
    m_booster = std::move(booster);
    m_indexInHand = indexInHand;
    if (m_booster) m_image->SetSprite(m_booster->image);
    m_power->SetActive(showPowerLevel);
}

void BoosterMenuCard::SetSelected(bool selected) { m_selectedCheckmark->SetActive(selected); }
