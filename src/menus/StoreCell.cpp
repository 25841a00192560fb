#include "menus/StoreCell.h"

#include "menus/BoosterMenuCard.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/touch/ClickableItem.h"
#include "ui/widgets/ButtonStateDisplay.h"

REGISTER_COMPONENT(StoreCell)

void StoreCell::OnStart()
{
    m_uiItem->OnClick.Add(this, [this] {
        if (!m_buyButton || m_buyButton->IsInteractable()) OnClick(*this);
    });
}

void StoreCell::SetupCell(ProductRef product, StoreCellType type)
{
    m_product = std::move(product);
    m_type = type;
}
