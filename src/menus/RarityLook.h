#pragma once

#include "platform/objects/Math.h"
#include "services/boosters/BoosterEnums.h"

#include <string_view>

class Sprite;
class TextMesh;

// How a card's rarity is shown: by an icon, of which this has the sprite's name, and by a colour.
struct RarityLook {
    std::string_view icon;
    Color color;

    // All but rare and epic cards look common.
    static RarityLook Of(RarityLevel rarity);
    // Shows the icon, followed by the word, from the origin of their parent to the right.
    static void Show(RarityLevel rarity, std::string_view word, Sprite& icon, TextMesh& text);
};
