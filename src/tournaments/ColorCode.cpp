#include "tournaments/ColorCode.h"

#include "platform/drawing/Sprite.h"

#include <string>
#include <string_view>

void SetCupColor(const std::vector<Ref<Sprite>>& sprites, BackgroundColor color)
{
    constexpr std::string_view Names[] = {"blue", "yellow", "green"};

    for (const Ref<Sprite>& sprite : sprites) {
        std::string name(sprite->GetSprite());
        for (const std::string_view old : Names)
            for (size_t place = name.find(old); place != std::string::npos; place = name.find(old))
                name.erase(place, old.size());
        sprite->SetSprite(name + std::string(Names[static_cast<size_t>(color)]));
    }
}
