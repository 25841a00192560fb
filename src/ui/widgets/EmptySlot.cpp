#include "ui/widgets/EmptySlot.h"

#include "platform/touch/ClickableItem.h"

void EmptySlot::OnStart() { m_uiItem->OnClick.Add(this, &EmptySlot::Click); }
