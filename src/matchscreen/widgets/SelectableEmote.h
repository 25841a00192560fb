/*
 * Ties a phrase's bubble and its clickable area to the picker that lists it.
 */
#pragma once

#include "platform/objects/Component.h"

class ClickableItem;
class Emote;
class EmotePicker;

// A phrase in the list of an `EmotePicker`.
class SelectableEmote : public Component {
public:
    Emote& GetEmote() const { return *m_emote; }
    void SetPicker(EmotePicker& picker) { m_picker = picker; }

protected:
    void OnStart() override;

private:
    void OnClick();

    Ref<Emote> m_emote;
    Ref<ClickableItem> m_uiItem;
    // Set in code through `SetPicker`, hence not in `PUBLISH`; null until then.
    Ref<EmotePicker> m_picker;
    PUBLISH(SelectableEmote, Component, m_emote, m_uiItem)
};
