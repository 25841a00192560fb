#include "boosters/modifiers/LockCardModifier.h"

#include "boosters/cards/BoosterCard.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"

REGISTER_COMPONENT(LockCardModifier)

void LockCardModifier::SetupTurnModifier(int turnIndex, BoosterCard& card)
{
    m_card = card;
    WaitForTurn(turnIndex);
}

void LockCardModifier::Act()
{
    Audio::Post("UNLOCK_BOOSTER_CARD");
    if (m_card) m_card->LockBooster(false);
    SceneObject::Destroy(*this);
}
