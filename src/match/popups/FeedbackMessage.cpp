/*
 * Shows one short error or info text at a time and hides it again after `m_visibleFor` seconds.
 * Both kinds share `m_errorMessageVisible` and `m_Anim`, so `Hide` turns off whichever object was
 * shown last. The turn events cut a message short and block new ones while the local player's turn
 * is being announced.
 */
#include "match/popups/FeedbackMessage.h"

#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/texts/Text.h"

#include <utility>

REGISTER_COMPONENT(FeedbackMessage)

using SceneObjectExtensions::CustomActivate;

void FeedbackMessage::OnStart()
{
    Singleton::OnStart();
    m_errorAnim->SetActive(false);
    m_infoAnim->SetActive(false);
    // A message such as "Wait for your turn" would contradict the banner "Your turn".
    GameFlow& match = *GameFlow::Instance();
    match.OnTurnWillBegin.Add(this, [this](const Turn& turn) {
        m_isTurnAnnounced = turn.GetPlayer()->IsLocalPlayer();
        if (m_isTurnAnnounced && m_errorMessageVisible) Hide();
    });
    match.OnTurnBegin.Add(this, [this](const Turn&) { m_isTurnAnnounced = false; });
}

void FeedbackMessage::ShowFeedbackMessage(std::string_view key, FeedbackType type, MessagePosition position)
{
    // The exchange tests the flag and sets it in one step. A call during the announcement returns
    // before the exchange and so leaves the flag alone.
    if (m_isTurnAnnounced || std::exchange(m_errorMessageVisible, true)) return; // set for messages of both types
    const bool isError = type == FeedbackType::Error;
    m_Anim = isError ? m_errorAnim : m_infoAnim;
    TextMesh& title = isError ? *m_titleError : *m_titleInfo;
    title.SetText(ToUpperCase(Text(key, "\n"))); // a {0} in the text becomes a line break
    m_Anim->GetTransform().SetLocalPosition(position == MessagePosition::Top ? m_upperInfoPosition
                                                                             : m_middleInfoPostion);
    constexpr float NoDelay = 0;
    CustomActivate(*m_Anim, true, NoDelay);
    m_hidingLater = CallLater(m_visibleFor, [this] { Hide(); });
}

void FeedbackMessage::Hide()
{
    // The turn event can call this early; a timer still running would then hide a later message
    // too soon.
    m_hidingLater.Stop();
    // New messages are refused until this callback clears the flag.
    CustomActivate(*m_Anim, false, /*delay=*/{}, [this] { m_errorMessageVisible = false; });
}
