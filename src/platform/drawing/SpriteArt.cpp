#include "platform/drawing/SpriteArt.h"

#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "platform/objects/WorldValue.h"

#include <algorithm>
#include <map>
#include <sstream>
#include <vector>

namespace {

constexpr std::string_view Placeholder = "missing";

std::istream& operator>>(std::istream& text, Rect& rect)
{
    return text >> rect.left >> rect.bottom >> rect.right >> rect.top;
}

// Written by tools/art, sorted by name.
std::vector<SpriteArt> ReadIndex()
{
    std::vector<SpriteArt> sprites;
    const auto file = Resources::Load("art/atlas.txt");
    if (!file) {
        Debug::LogError("The art atlas is missing");
        return sprites;
    }
    std::istringstream text{std::string(file->Text())};
    float pageSize = 1;
    size_t pages = 0, count = 0;
    text >> pageSize >> pages >> count;
    sprites.reserve(count);
    SpriteArt sprite;
    for (float x, y, width, height; text >> sprite.name >> sprite.page >> x >> y >> width >> height >> sprite.covered >>
                                    sprite.bounds >> sprite.borders;) {
        sprite.texture = {x / pageSize, (y + height) / pageSize, (x + width) / pageSize, y / pageSize};
        sprites.push_back(sprite);
    }
    std::ranges::sort(sprites, {}, &SpriteArt::name);
    return sprites;
}

// What the current world asked for in vain: each name is logged once.
const WorldValue<std::map<std::string, std::shared_ptr<const SpriteArt>, std::less<>>> s_missing;

} // namespace

std::span<const SpriteArt> SpriteArt::All()
{
    static const std::vector<SpriteArt> sprites = ReadIndex();
    return sprites;
}

const SpriteArt* SpriteArt::Find(std::string_view name)
{
    const auto sprites = All();
    const auto found =
        std::ranges::lower_bound(sprites, name, {}, [](const SpriteArt& s) { return std::string_view(s.name); });
    return found != sprites.end() && found->name == name ? &*found : nullptr;
}

std::shared_ptr<const SpriteArt> SpriteArt::Load(std::string_view name)
{
    // The atlas stays for the life of the program, so nobody needs to own its entries.
    return {std::shared_ptr<const SpriteArt>(), Find(name)};
}

std::shared_ptr<const SpriteArt> SpriteArt::FindOrPlaceholder(std::string_view name)
{
    if (auto found = Load(name)) return found;
    if (const auto known = s_missing->find(name); known != s_missing->end()) return known->second;

    Debug::LogWarning("There is no sprite \"" + std::string(name) + "\"");
    const SpriteArt* placeholder = Find(Placeholder);
    auto art = std::make_shared<SpriteArt>(placeholder ? *placeholder : SpriteArt{});
    art->name = name;
    return s_missing->emplace(name, std::move(art)).first->second;
}
