/*
 * Listens for the announcement of each turn and, if it is the local player's, shows a banner and
 * vibrates if the player allows it.
 */
#include "matchscreen/widgets/YourTurn.h"

#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/popups/PopupManager.h"
#include "platform/device/Device.h"
#include "platform/drawing/TextMesh.h"
#include "platform/text/Text.h"
#include "ui/texts/Text.h"
#include "ui/widgets/VibrationsToggle.h"

REGISTER_COMPONENT(YourTurn)

namespace {

constexpr float VibrationTime = 0.4f; // seconds

} // namespace

void YourTurn::OnWake() { GameFlow::Instance()->OnTurnWillBegin.Add(this, &YourTurn::OnTurnWillBegin); }

void YourTurn::OnTurnWillBegin(const Turn& turn)
{
    if (!turn.GetPlayer()->IsLocalPlayer()) return;
    const int round = turn.m_index / 2; // a round is one turn of each player
    const int rounds = GameFlow::Instance()->GetNumberOfTurns() / 2;
    // With 10 turns there are 5 rounds. Turns 6 and 7 give round 3, shown as 4 of 5; turns 8 and 9
    // give round 4, the final one.
    const bool isFinal = round >= rounds - 1;
    if (!isFinal) { // the banner of the last round doesn't show its number
        const auto text = [](std::string_view key) { return ToUpperCase(Text(key)); };
        // Has to be set before the banner appears, or it would come up with the text of an earlier
        // round.
        m_roundIndicator->SetText(text("ui.round") + " " + std::to_string(round + 1) + " " + text("ui.of") + " " +
                                  std::to_string(rounds));
    }
    PopupManager::Instance()->ShowBanner(isFinal ? *m_finalTurn : *m_yourTurn);
    if (VibrationsToggle::IsVibrationsTurnedOn()) Device::Current().Vibrate(VibrationTime);
}
