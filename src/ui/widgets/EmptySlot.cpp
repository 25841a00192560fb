/*
 * Connects the item's click to `Click`, which raises `OnSlotClicked`.
 */
#include "ui/widgets/EmptySlot.h"

#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(EmptySlot)

void EmptySlot::OnStart() { m_uiItem->OnClick.Add(this, &EmptySlot::Click); }
