/*
 * Maps a rarity to a sprite and a colour, and lays out icon and word side by side.
 */
#include "menus/RarityLook.h"

#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/Transform.h"

RarityLook RarityLook::Of(RarityLevel rarity)
{
    if (rarity == RarityLevel::Rare) return {"card_rarity_icon_rare", Color::Hex(0xFFDD1E)};
    if (rarity == RarityLevel::Epic) return {"card_rarity_icon_epic", Color::Hex(0xEF69FF)};
    return {"card_rarity_icon_common", Color::Hex(0x33FFFF)};
}

void RarityLook::Show(RarityLevel rarity, std::string_view word, Sprite& icon, TextMesh& text)
{
    constexpr float Gap = 10;

    const RarityLook look = Of(rarity);
    icon.SetSprite(look.icon);
    text.SetText(word);
    text.SetColor(look.color);
    // The new sprite must be set by now, as its width counts. Bounds of 40 at a scale of 0.5 give
    // 20, so the icon's middle goes to 10 and the text to 30.
    const float width = icon.GetLocalBounds().GetSize().x * icon.GetTransform().GetLocalScale().x;
    icon.GetTransform().SetLocalPosition({width / 2, 0, 0});
    text.GetTransform().SetLocalPosition({width + Gap, 0, 0});
}
