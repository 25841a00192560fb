#pragma once

#include "matchscreen/widgets/Emote.h"
#include "platform/objects/Component.h"

#include <deque>
#include <functional>
#include <string>

class SendEmoteBroadcast;

// Shows what its player says, one bubble after the other.
class EmoteDisplay : public Component {
public:
    struct EmoteDetails {
        std::string m_emoteString; // the text's key
        float m_duration = 0;
        std::function<void()> m_emoteDismissedCallback; // after the bubble has gone; may be empty
    };

    void QueueEmote(std::string key, float duration, std::function<void()> callback = {});

    // Also drops the phrases that still wait, since they would be out of place, too.
    void RemoveCurrentEmote();

    bool IsLocalPlayer() const { return m_isLocalPlayer; }
    void OnSendAIEmote(const EmoteDetails& emote) { m_displayQueue.push_back(emote); } // a bot's

protected:
    void OnStart() override;

private:
    void RecivedSendEmoteBroadcast(const SendEmoteBroadcast& broadcast);
    Sequence ShowEmotes();
    Emote& MakeBubble();

    float m_emoteDelayTime = 0.5f; // from one bubble to the next
    float m_emoteDurationTime = 3; // of a player's phrases
    Ref<Emote> m_emoteTemplate;
    Ref<Emote> m_tutorialEmote; // beside the guide; may be missing
    bool m_isLocalPlayer = false;
    Emote::EmoteDirection m_direction = Emote::EmoteDirection::Right;

    Ref<Emote> m_emoteInstance;
    std::deque<EmoteDetails> m_displayQueue;
    PUBLISH(EmoteDisplay, Component, m_emoteDelayTime, m_emoteDurationTime, m_emoteTemplate, m_tutorialEmote,
            m_isLocalPlayer, m_direction)
};
