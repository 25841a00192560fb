#include "home/popups/LevelUpBoosterCard.h"

#include "platform/drawing/TextMesh.h"
#include "platform/text/Text.h"
#include "services/boosters/Booster.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(LevelUpBoosterCard)

void LevelUpBoosterCard::SetUp(const std::shared_ptr<const Booster>& booster, BoosterMenuCard::DisplayMode displayMode)
{
    m_card->SetUp(booster, true, displayMode, -1, false, false);
    m_name->SetText(ToUpperCase(Text(booster->NameLocalisationKey())));
}
