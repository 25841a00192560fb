#pragma once

#include "platform/objects/Component.h"

#include <string>
#include <vector>

class ClickableItem;
class CloseOverlay;
class Emote;
class EmoteDisplay;
class SelectableEmote;

// The emote button: opens a list of phrases, of which the player can send one. A press anywhere else closes the list.
// If that press hits a button in front of `m_closeOverlay`, the button works as usual, too.
class EmotePicker : public Component {
public:
    void OnClick();
    void SelectEmote(Emote& emote);

protected:
    void OnStart() override;

private:
    void OnPress(const ClickableItem* touched);
    void AddPhrase(size_t index);
    Sequence DisplayEmotes();
    void HideEmotes();
    static void SendEmoteToOpponent(const std::string& key);

    Ref<ClickableItem> m_uiItem; // the button
    Ref<SelectableEmote> m_emoteTemplate;
    std::vector<std::string> m_emoteKeys; // of the phrases' texts
    // The phrases stand in a column that bends along an arc.
    float m_emoteRadius = 500;
    float m_startAngle = 0;        // radians
    float m_emoteSpacing = 80;     // negative: the column grows upwards
    float m_emoteTimeDelay = 0.1f; // from one phrase to the next, when the list opens
    Ref<CloseOverlay> m_closeOverlay;
    Ref<EmoteDisplay> m_ownSpeech; // the player's bubble, which closes when the list opens; may be missing

    std::vector<Ref<Emote>> m_emoteObjects;
    bool m_visible = false;
    PUBLISH(EmotePicker, Component, m_uiItem, m_emoteTemplate, m_emoteKeys, m_emoteRadius, m_startAngle, m_emoteSpacing,
            m_emoteTimeDelay, m_closeOverlay, m_ownSpeech)
};
