#include "menus/RarityLook.h"

RarityLook RarityLook::Of(RarityLevel rarity)
{
    if (rarity == RarityLevel::Rare) return {"card_rarity_icon_rare", Color::Hex(0xFFDD1E)};
    if (rarity == RarityLevel::Epic) return {"card_rarity_icon_epic", Color::Hex(0xEF69FF)};
    return {"card_rarity_icon_common", Color::Hex(0x33FFFF)};
}
