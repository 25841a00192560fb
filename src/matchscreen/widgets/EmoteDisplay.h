#pragma once

#include "matchscreen/widgets/Emote.h"
#include "platform/objects/Component.h"

#include <deque>
#include <functional>
#include <string>

class SendEmoteBroadcast;

// Shows the phrases of one player, one speech bubble after the other.
class EmoteDisplay : public Component {
public:
    struct EmoteDetails {
        std::string m_emoteString; // the phrase's text key
        float m_duration = 0;
        std::function<void()> m_emoteDismissedCallback; // called after the bubble has gone; may be empty
    };

    void QueueEmote(std::string key, float duration, std::function<void()> callback = {});

    // Also drops the phrases that still wait. Their callbacks are called at once.
    void RemoveCurrentEmote();

    bool IsLocalPlayer() const { return m_isLocalPlayer; }
    // Queues the phrase of a bot.
    void OnSendAIEmote(const EmoteDetails& emote) { m_displayQueue.push_back(emote); }

protected:
    void OnStart() override;

private:
    void RecivedSendEmoteBroadcast(const SendEmoteBroadcast& broadcast);
    Sequence ShowEmotes();
    Emote& MakeBubble();

    float m_emoteDelayTime = 0.5f; // seconds between two bubbles
    float m_emoteDurationTime = 3; // seconds that a phrase from a person is shown
    Ref<Emote> m_emoteTemplate;
    Ref<Emote> m_tutorialEmote; // a template for the guide's phrases; may be missing
    bool m_isLocalPlayer = false;
    Emote::EmoteDirection m_direction = Emote::EmoteDirection::Right;

    Ref<Emote> m_emoteInstance;
    std::deque<EmoteDetails> m_displayQueue;
    PUBLISH(EmoteDisplay, Component, m_emoteDelayTime, m_emoteDurationTime, m_emoteTemplate, m_tutorialEmote,
            m_isLocalPlayer, m_direction)
};
