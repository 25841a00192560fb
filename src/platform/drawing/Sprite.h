#pragma once

#include "platform/drawing/Renderer.h"
#include "platform/drawing/SpriteArt.h"

// A picture of the art at its design size, around its origin.
//
//     {"type": "Sprite", "m_sprite": "sprite:tile_own", "m_sortingOrder": 3}
class Sprite : public Renderer {
public:
    // "square_start". An unknown name shows a placeholder and is logged once.
    void SetSprite(std::string_view name);
    std::string_view GetSprite() const;
    static bool Exists(std::string_view name) { return SpriteArt::Find(name) != nullptr; }

    Bounds GetLocalBounds() const override;
    void Draw(DrawList& list) const override;

protected:
    const SpriteArt& Art() const;
    // The art stretched to that rectangle; its borders keep their width.
    void DrawStretched(DrawList& list, const Rect& rect) const;

private:
    std::shared_ptr<const SpriteArt> m_sprite;
    PUBLISH(Sprite, Renderer, m_sprite)
};
