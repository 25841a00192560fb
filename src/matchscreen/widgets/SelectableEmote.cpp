/*
 * Passes a click on a phrase to its picker, which sends it; without a picker, nothing happens.
 */
#include "matchscreen/widgets/SelectableEmote.h"

#include "matchscreen/widgets/EmotePicker.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(SelectableEmote)

void SelectableEmote::OnStart() { m_uiItem->OnClick.Add(this, &SelectableEmote::OnClick); }

void SelectableEmote::OnClick()
{
    if (m_picker) m_picker->SelectEmote(*m_emote);
}
