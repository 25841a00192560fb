/*
 * Fills a card as owned and writes its translated name in capitals; `booster` mustn't be null, so
 * `LevelUpPopup` removes unknown ones first.
 */
#include "home/popups/LevelUpBoosterCard.h"

#include "platform/drawing/TextMesh.h"
#include "platform/text/Text.h"
#include "services/boosters/Booster.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(LevelUpBoosterCard)

void LevelUpBoosterCard::SetUp(const std::shared_ptr<const Booster>& booster, BoosterMenuCard::DisplayMode displayMode)
{
    m_card->SetUpAsOwned(booster, displayMode);
    m_name->SetText(ToUpperCase(Text(booster->NameLocalisationKey())));
}
