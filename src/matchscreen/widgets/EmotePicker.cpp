/*
 * Builds the list of phrases once at start, as inactive children of the button, and from then on
 * only activates and deactivates them. `m_visible` tells whether the list is open: `DisplayEmotes`
 * sets it and reveals the phrases one by one, and `HideEmotes` clears it, which also ends a reveal
 * at its next step. The button, a press elsewhere, the overlay and the choice of a phrase all
 * close the list through `HideEmotes`. A chosen phrase goes to the room as a broadcast and then to
 * the local player object.
 */
#include "matchscreen/widgets/EmotePicker.h"

#include "match/flow/GameFlow.h"
#include "match/players/LocalGamePlayer.h"
#include "match/state/MatchBroadcasts.h"
#include "matchscreen/widgets/Emote.h"
#include "matchscreen/widgets/EmoteDisplay.h"
#include "matchscreen/widgets/SelectableEmote.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"
#include "realtime/room/IRoomHandler.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/shades/CloseOverlay.h"

#include <cmath>
#include <utility>

REGISTER_COMPONENT(EmotePicker)

using SceneObjectExtensions::CustomActivate;

void EmotePicker::OnStart()
{
    m_uiItem->OnClick.Add(this, &EmotePicker::OnClick);
    m_closeOverlay->GetObject().SetActive(false);
    m_closeOverlay->OnDismiss.Add(this, &EmotePicker::HideEmotes);
    Touch::OnPress().Add(this, &EmotePicker::OnPress);
    for (size_t i = 0; i < m_emoteKeys.size(); ++i)
        AddPhrase(i);
}

void EmotePicker::AddPhrase(size_t index)
{
    auto& entry = SceneObject::Instantiate(*m_emoteTemplate, &GetObject());
    entry.SetPicker(*this);
    entry.GetObject().SetLayerOfTree(GetObject().GetLayer());
    Emote& emote = entry.GetEmote();
    emote.UpdateText(m_emoteKeys[index], Emote::EmoteDirection::Right);

    const float distance = static_cast<float>(index) * m_emoteSpacing;
    // Distance divided by radius gives the angle in radians. With the defaults, the phrase with
    // index 2 has a distance of 160 and an angle of 0.32, which puts it at about x = -25, y =
    // -160.
    const float angle = m_startAngle + distance / m_emoteRadius;
    const float y = -std::sin(m_startAngle) - distance; // the sine changes `y` by a unit at most
    entry.GetTransform().SetLocalPosition({std::cos(angle) * m_emoteRadius - m_emoteRadius, y, 0});
    // The same as asking whether `y` plus the button's own local y is above 0, so the height
    // counts from the origin of the button's parent.
    const bool isAboveParent = y > -GetTransform().GetLocalPosition().y;
    if (isAboveParent) emote.SetUpDirection(/*up=*/true); // the bubble then lies below its position
    entry.GetObject().SetActive(false);
    m_emoteObjects.emplace_back(emote);
}

void EmotePicker::OnClick()
{
    if (m_visible) return HideEmotes();
    // A disabled button can still close an open list, but doesn't open one.
    if (IsActiveAndEnabled()) StartSequence(DisplayEmotes());
}

void EmotePicker::OnPress(const ClickableItem* touched)
{
    // The phrases are children of this object. Without the exception for its own tree, the list
    // would close on the press, before the click on a phrase arrives.
    if (touched && !touched->GetObject().IsWithin(GetObject())) HideEmotes();
}

Sequence EmotePicker::DisplayEmotes()
{
    if (std::exchange(m_visible, true)) co_return;
    Audio::Post("EMOTE_OPEN_ALL");
    if (m_ownSpeech) m_ownSpeech->RemoveCurrentEmote();
    m_closeOverlay->GetObject().SetActive(true);
    for (const Ref<Emote>& emote : m_emoteObjects) {
        if (!m_visible) co_return; // closed meanwhile
        CustomActivate(emote->GetObject(), true);
        co_await Seconds(m_emoteTimeDelay);
    }
}

void EmotePicker::HideEmotes()
{
    // Several handlers can react to the same press. Only the first call finds the flag set, so the
    // sound is posted once.
    if (!std::exchange(m_visible, false)) return;
    Audio::Post("EMOTE_CLOSE_ALL");
    m_closeOverlay->GetObject().SetActive(false);
    for (const Ref<Emote>& emote : m_emoteObjects)
        CustomActivate(emote->GetObject(), false);
}

void EmotePicker::SelectEmote(Emote& emote)
{
    Debug::Log("Send emote: " + emote.GetKey());
    HideEmotes();
    SendEmoteToOpponent(emote.GetKey());
    if (auto* player = dynamic_cast<LocalGamePlayer*>(&GameFlow::Instance()->GetLocalPlayer()))
        player->DidSendEmote(emote.GetKey()); // a bot may react
}

// The room sends the emote to both players. This device, too, shows the emote only when it comes back from the room.
void EmotePicker::SendEmoteToOpponent(const std::string& key)
{
    const GameFlow& match = *GameFlow::Instance();
    SendEmoteBroadcast broadcast;
    broadcast.m_key = key;
    broadcast.m_sentFromId = match.GetLocalPlayer().GetUserId();
    match.GetRoomConnection().Broadcast(SendEmoteBroadcast::GetSendEmoteBroadcastId(), broadcast,
                                        /*excludeMyself=*/false);
}
