#pragma once

#include "platform/objects/Math.h"
#include "services/boosters/BoosterEnums.h"

#include <string_view>

class Sprite;
class TextMesh;

// How texts and signs tell a card's rarity: the name of its sign, and the colour that nothing else has.
struct RarityLook {
    std::string_view icon;
    Color color;

    // What has no rarity of its own looks common.
    static RarityLook Of(RarityLevel rarity);
    // The sign and behind it the word, from their parent's origin on.
    static void Show(RarityLevel rarity, std::string_view word, Sprite& sign, TextMesh& text);
};
