#include "platform/drawing/SpriteArt.h"

#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "platform/objects/WorldValue.h"

#include <algorithm>
#include <map>
#include <sstream>

namespace {

constexpr std::string_view Placeholder = "missing";

std::istream& operator>>(std::istream& text, Rect& rect)
{
    return text >> rect.left >> rect.bottom >> rect.right >> rect.top;
}

// Reads the list of sprites that tools/art has written.
std::vector<SpriteArt> ReadIndex()
{
    std::vector<SpriteArt> sprites;
    const auto file = Resources::Load("art/sprites.txt");
    if (!file) {
        Debug::LogError("art/sprites.txt is missing: no sprite can be shown");
        return sprites;
    }
    std::istringstream text{std::string(file->Text())};
    size_t count = 0;
    text >> count;
    sprites.reserve(count);
    for (SpriteArt sprite; text >> sprite.name >> sprite.start >> sprite.width >> sprite.height >> sprite.texels >>
                           sprite.covered >> sprite.bounds >> sprite.borders >> count;) {
        sprite.solid.resize(count); // here `count` is the number of the sprite's solid parts
        for (Rect& part : sprite.solid)
            text >> part;
        sprites.push_back(sprite);
    }
    std::ranges::sort(sprites, {}, &SpriteArt::name);
    for (size_t i = 0; i < sprites.size(); ++i)
        sprites[i].number = static_cast<float>(i);
    return sprites;
}

// The placeholders for unknown names that the current world has asked for. Each name is logged once.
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
    // The index stays for the life of the program, so nobody needs to own its entries.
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
