#pragma once

#include "platform/objects/Math.h"
#include "services/boosters/BoosterEnums.h"

#include <string_view>

class Sprite;
class TextMesh;

// How a card's rarity is shown: by an icon and a colour.
struct RarityLook {
    std::string_view icon; // the name of its sprite
    Color color;

    // All but rare and epic cards look common.
    static RarityLook Of(RarityLevel rarity);
    // Shows the icon, and to its right `word`, the name of the rarity. The icon's left edge is at its parent's origin.
    static void Show(RarityLevel rarity, std::string_view word, Sprite& icon, TextMesh& text);
};
