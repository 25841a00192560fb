#pragma once

#include "platform/objects/Math.h"
#include "services/boosters/BoosterEnums.h"

#include <string_view>

class Sprite;
class TextMesh;

// How a card's rarity is shown: the name of its sign's sprite, and a colour that is used for nothing else.
struct RarityLook {
    std::string_view icon;
    Color color;

    // What has no rarity of its own looks common.
    static RarityLook Of(RarityLevel rarity);
    // Shows the sign, followed by the word, starting at their parent's origin.
    static void Show(RarityLevel rarity, std::string_view word, Sprite& sign, TextMesh& text);
};
