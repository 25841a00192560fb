/*
 * Fills the box from one booster: texts and rarity colour first, then the rarity's icon and word,
 * which are centred as a pair.
 */
#include "collection/packs/BoosterInfoBox.h"

#include "menus/RarityLook.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "services/boosters/Booster.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(BoosterInfoBox)

void BoosterInfoBox::SetBooster(const Booster& booster)
{
    m_title->SetText(ToUpperCase(Text(booster.NameLocalisationKey())));
    m_title->SetColor(RarityLook::Of(booster.rariry).color);
    m_description->SetText(Text(booster.DescriptionLocalisationKey()));

    // Comes before the measuring, because the width depends on the word shown.
    RarityLook::Show(booster.rariry, Text(booster.RarityKey()), *m_rarityIcon, *m_rarity);
    // Centres the icon and the word.
    const float width = m_rarity->GetTransform().GetLocalPosition().x + m_rarity->GetEstimatedBounds().Width();
    Transform& iconAndWord = m_rarity->GetObject().GetParent()->GetTransform();
    // With the word at x 30 and 90 wide, the width is 120, so the parent moves to x -60.
    iconAndWord.SetLocalPosition({-width / 2, iconAndWord.GetLocalPosition().y, iconAndWord.GetLocalPosition().z});
}
