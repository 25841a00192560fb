#include "boosters/modifiers/LockCardModifier.h"

#include "boosters/cards/BoosterCard.h"
#include "match/state/ExecutableBooster.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"

REGISTER_COMPONENT(LockCardModifier)

void LockCardModifier::SetupTurnModifier(int turnIndex, BoosterCard& card)
{
    m_card = card;
    WaitForTurn(turnIndex);
}

// Called in the turn in which the card can be played again.
void LockCardModifier::Act()
{
    // The card may have been locked again meanwhile, for longer.
    if (m_card && m_card->IsLocked() && m_card->GetExecutableBooster()->m_lockedUntil <= GetTurn()) {
        Audio::Post("UNLOCK_BOOSTER_CARD");
        m_card->LockBooster(/*lock=*/false);
    }
    SceneObject::Destroy(*this);
}
