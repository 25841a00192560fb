#pragma once

#include "platform/drawing/Renderer.h"
#include "platform/drawing/SpriteArt.h"

// Shows a picture of the game's art, in the size for which it was drawn.
//
//     {"type": "Sprite", "m_sprite": "sprite:tile_own", "m_sortingOrder": 3}
class Sprite : public Renderer {
public:
    // `name` is that of a file in assets/art, such as "square_start". If there is none, a placeholder is shown.
    void SetSprite(std::string_view name);
    std::string_view GetSprite() const;
    static bool Exists(std::string_view name) { return SpriteArt::Find(name) != nullptr; }

    Bounds GetLocalBounds() const override;
    void Draw(DrawList& list) const override;

protected:
    const SpriteArt& Art() const; // an empty picture if none is set
    // Draws the art stretched to the rectangle. The borders of a nine-slice keep their width.
    void DrawStretched(DrawList& list, const Rect& rect) const;

private:
    std::shared_ptr<const SpriteArt> m_sprite;
    PUBLISH(Sprite, Renderer, m_sprite)
};
