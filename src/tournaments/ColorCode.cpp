/*
 * Recolours sprites by swapping the colour word in their names, so it can be called again with
 * another colour.
 */
#include "tournaments/ColorCode.h"

#include "platform/drawing/Sprite.h"

#include <string>
#include <string_view>

void SetTournamentColor(const std::vector<Ref<Sprite>>& sprites, BackgroundColor color)
{
    constexpr std::string_view ColorNames[] = {"blue", "yellow", "green"}; // in the order of `BackgroundColor`

    for (const Ref<Sprite>& sprite : sprites) {
        // For green, "prize_band_blue" is cut to "prize_band_" and becomes "prize_band_green"; a
        // name without a colour just gains one.
        std::string name(sprite->GetSprite());
        // Removes the old colour from the name.
        for (const std::string_view colorName : ColorNames)
            for (size_t offset = name.find(colorName); offset != std::string::npos; offset = name.find(colorName))
                name.erase(offset, colorName.size());
        sprite->SetSprite(name + std::string(ColorNames[static_cast<size_t>(color)]));
    }
}
