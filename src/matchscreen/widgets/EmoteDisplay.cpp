/*
 * Shows the phrases of one player, one after another, in a speech bubble. Broadcasts from the room
 * are filtered by text key and sender and then queued, and an endless sequence started in OnStart
 * takes them from the front. A phrase stays until its time is up or the bubble is dismissed; after
 * a pause its callback runs and the next one follows. Other code steers the sequence only through
 * the queue and the bubble's dismissed flag.
 */
#include "matchscreen/widgets/EmoteDisplay.h"

#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/state/MatchBroadcasts.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/sound/Audio.h"
#include "realtime/room/IRoomHandler.h"
#include "services/player/CommonHelper.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/texts/LanguageProvider.h"

#include <utility>

REGISTER_COMPONENT(EmoteDisplay)

using SceneObjectExtensions::CustomActivate;

namespace {

constexpr Vector3 GuideBubblePosition(70, 0, 0);
constexpr size_t MostWaiting = 5; // further phrases that are received are dropped

} // namespace

void EmoteDisplay::OnStart()
{
    const GameFlow& match = *GameFlow::Instance();
    StartSequence(ShowEmotes());
    match.GetRoomConnection().AddBroadcastListener(SendEmoteBroadcast::GetSendEmoteBroadcastId(), this,
                                                   &EmoteDisplay::RecivedSendEmoteBroadcast);
}

void EmoteDisplay::RecivedSendEmoteBroadcast(const SendEmoteBroadcast& broadcast)
{
    // Ignores texts that aren't phrases of the game: a tampered device may send anything.
    if (!LanguageProvider::NamedTextKeyExists(broadcast.m_key)) return;
    const bool isOwn = broadcast.m_sentFromId == GameFlow::Instance()->GetLocalPlayer().GetUserId();
    // Each display takes one side: the local player's shows own phrases, the other one the rest.
    // The phrase on view has already left the queue, so up to five more can wait behind it.
    if (isOwn == m_isLocalPlayer && m_displayQueue.size() < MostWaiting)
        QueueEmote(broadcast.m_key, m_emoteDurationTime);
}

// The limit on waiting phrases isn't applied here, only to those received by broadcast. The
// callback may be empty.
void EmoteDisplay::QueueEmote(std::string key, float duration, std::function<void()> callback)
{
    m_displayQueue.push_back({std::move(key), duration, std::move(callback)});
}

void EmoteDisplay::RemoveCurrentEmote()
{
    // This only sets a flag: ShowEmotes then closes the bubble and runs that phrase's callback
    // after the pause. The callbacks of waiting phrases run right here, although those were never
    // shown.
    if (m_emoteInstance) m_emoteInstance->SetDismissed();
    // The queue is emptied before the callbacks run, so one of them may queue a new phrase without
    // disturbing this loop.
    for (const EmoteDetails& waiting : std::exchange(m_displayQueue, {}))
        if (waiting.m_emoteDismissedCallback) waiting.m_emoteDismissedCallback();
}

Sequence EmoteDisplay::ShowEmotes()
{
    while (true) {
        while (m_displayQueue.empty())
            co_await NextFrame();
        // Taken out of the queue before the first wait, so RemoveCurrentEmote can't run this
        // phrase's callback a second time.
        const EmoteDetails emote = std::move(m_displayQueue.front());
        m_displayQueue.pop_front();

        if (!m_emoteInstance) m_emoteInstance = MakeBubble();
        // This also clears the dismissed flag; otherwise a bubble closed early would end the next
        // phrase at once.
        m_emoteInstance->UpdateText(emote.m_emoteString, m_direction);
        Audio::Post("EMOTE_SELECTED");
        CustomActivate(m_emoteInstance->GetObject(), true, /*delay=*/0);
        // Since 0 still passes the test, even a phrase with a duration of 0 stays for at least one
        // frame.
        for (float timeLeft = emote.m_duration; timeLeft >= 0 && !m_emoteInstance->IsDismissed();
             timeLeft -= Time::Delta())
            co_await NextFrame();

        Audio::Post("EMOTE_CLOSE");
        CustomActivate(m_emoteInstance->GetObject(), false);
        co_await Seconds(m_emoteDelayTime);
        if (emote.m_emoteDismissedCallback) emote.m_emoteDismissedCallback();
        co_await NextFrame();
    }
}

// The same bubble is used for all phrases.
Emote& EmoteDisplay::MakeBubble()
{
    // In the tutorial and the introductory matches, the guide speaks for the bot.
    const bool withGuide = m_tutorialEmote && !m_isLocalPlayer && GameFlow::Instance()->IsGameAgainstAI() &&
                           (CommonHelper::IsTutorial() || CommonHelper::IntroMatchCount() >= 1);
    Emote& bubble = SceneObject::Instantiate(withGuide ? *m_tutorialEmote : *m_emoteTemplate, &GetObject());
    bubble.GetObject().SetLayerOfTree(GetObject().GetLayer());
    bubble.GetTransform().SetLocalPosition(withGuide ? GuideBubblePosition : Vector3(0, 0, 0));
    return bubble;
}
